#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Binding.h"
#include "features/hud/HudIcon.h"
#include "ui/texts/ToolTipXController.h"

namespace engine {
class Image;
}  // namespace engine

namespace corvane {

struct QuestInstance;

/// A quest of the story beside the map; a tap tells all about it.
class QuestHudIcon final : public HudIcon, public IToolTipXInjectable {
 public:
  /// There is room for one of the main story and one beside it, each the first by its rank.
  static std::vector<std::string> QuestsToShow();

  void Bind(engine::Binding& bind) override;
  void Init(const std::string& questKey) override;
  void Refresh() override;
  Rank GetRank() const override;
  void InjectTTX(ToolTipXController& controller) override { toolTip_ = &controller; }

 private:
  engine::Ref<engine::Image> mainIcon_;
  engine::Ref<ToolTipXController> toolTip_;
  engine::Ref<engine::SceneObject> completedStateImage_;
  std::shared_ptr<QuestInstance> questInstance_;
};

}  // namespace corvane
