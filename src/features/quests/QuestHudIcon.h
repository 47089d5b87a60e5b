#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Binding.h"
#include "features/hud/HudIcon.h"
#include "ui/texts/ToolTipXController.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

struct QuestInstance;

/// A story quest beside the map. Its title is shown for some time, and a tap opens the details.
class QuestHudIcon final : public HudIcon, public IToolTipXInjectable {
 public:
  /// Returns active story quests, and those with rewards to claim.
  static std::vector<std::string> QuestsToShow();

  void Bind(engine::Binding& bind) override;
  void Init(const std::string& questKey) override;
  void Refresh() override;
  Rank GetRank() const override;
  void InjectTTX(ToolTipXController& controller) override { toolTip_ = &controller; }

 private:
  void ShowInfoForAWhile();
  void CloseInfo();

  engine::Ref<engine::Image> mainIcon_;
  engine::Ref<ToolTipXController> toolTip_;
  engine::Ref<engine::SceneObject> completedStateImage_, infoTextBox_;
  engine::Ref<engine::Text> caption_, infoText_;
  double closeAfterTime_ = 0;
  std::shared_ptr<QuestInstance> questInstance_;
};

}  // namespace corvane
