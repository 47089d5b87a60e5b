#pragma once

#include <string>

#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

class QxAccount_AccountLevelUpMessage;

/// "AccountLevelUp": the player has reached a new level, and what that brings.
class AccountLevelUpDialogController : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void DialogDidConfirm() override;
  void Init(const QxAccount_AccountLevelUpMessage& levelUp);
  /// A talk that begins when the dialog has closed.
  void SetConvoToPlayAfterScreen(std::string key) { postScreenQuestConvoKey_ = std::move(key); }

 private:
  std::string postScreenQuestConvoKey_;
  engine::Ref<engine::Text> TitleText_, NewLevelText_, BonusesText_, airshipRewardText_, rewardItemText_;
  engine::Ref<engine::SceneObject> airshipRewardItem_, otherRewardItem_;
  engine::Ref<engine::Image> rewardedItemImage_;
};

}  // namespace corvane
