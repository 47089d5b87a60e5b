#pragma once

#include <string>

#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

class QxAccount_AccountLevelUpMessage;

/// "AccountLevelUp": congratulates the player on a new level and shows its rewards.
class AccountLevelUpDialogController : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void DialogDidConfirm() override;
  void Init(const QxAccount_AccountLevelUpMessage& levelUp);
  /// Sets the conversation that starts when the dialog has closed.
  void SetConvoToPlayAfterScreen(std::string key) { postScreenQuestConvoKey_ = std::move(key); }

 private:
  std::string postScreenQuestConvoKey_;
  engine::Ref<engine::Text> TitleText_, NewLevelText_, BonusesText_, airshipRewardText_, rewardItemText_;
  engine::Ref<engine::SceneObject> airshipRewardItem_, otherRewardItem_;
  engine::Ref<engine::Image> rewardedItemImage_;
};

}  // namespace corvane
