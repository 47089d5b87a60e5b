#pragma once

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
  void Init(const QxAccount_AccountLevelUpMessage& levelUp);

 private:
  engine::Ref<engine::Text> TitleText_, NewLevelText_, BonusesText_, airshipRewardText_, rewardItemText_;
  engine::Ref<engine::SceneObject> airshipRewardItem_, otherRewardItem_;
  engine::Ref<engine::Image> rewardedItemImage_;
};

}  // namespace corvane
