#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Prototype.h"
#include "features/rewards/RewardItemPanel.h"
#include "ui/heroes/RewardWindowCharacterPanel.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class QxReward_RewardDefinition;

/// "TreasureDialog": all items of a large reward. Marked items are sold when the dialog closes. Nothing
/// opens it yet.
class TreasureDialogController : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void DialogDidConfirm() override;

  void show(const QxReward_RewardDefinition& rewards, const std::string& title);
  void addReward(std::shared_ptr<InventoryItem> item);

 private:
  engine::Ref<engine::Button> okButton_;
  engine::Ref<engine::Text> titleText_, softCurrencyText_;
  engine::Ref<engine::SceneObject> softCurrencyIconImage_, itemRewardPanelsContainer_, characterRewardPanelsContainer_;
  engine::Prototype<RewardItemPanel> rewardItemPanel_;
  engine::Prototype<RewardWindowCharacterPanel> characterRewardPanel_;
  std::vector<engine::Ref<RewardItemPanel>> rewardItemPanels_;
};

}  // namespace corvane
