#pragma once

#include <memory>

#include "battleview/results/ResultDialogs.h"
#include "foundation/QxGukey.h"
#include "foundation/Table.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

namespace corvane {

class Character;
class MissionInfo;
class QxCurrency_Pair;

/// "Defeat": offers to continue for a price and gives advice for the next attempt.
class GameOverWindow : public ScreenDialogController, public DefeatDialog {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  bool OnBackButtonClicked() override;

  void Show(std::shared_ptr<MissionInfo> info, bool allowContinue,
            std::function<void(bool continueRequested)> onResult) override;

  /// The price of continuing, or null if it is not for sale.
  static const QxCurrency_Pair* Price();
  /// Returns a tip suitable for the player's progress, or an empty row.
  static Row RandomTip();
  /// Returns one of the player's heroes in the team with an empty slot for an unused piece of equipment, or null.
  static std::shared_ptr<Character> HeroWhoCouldWearMore(const MissionInfo& mission);

 private:
  void InitContinueButton();
  void ShowAdvice(const MissionInfo& mission);
  void OnUndeadContinueButtonClicked();
  void EquipNow();
  void Answer(bool continueRequested);

  // The second one is shown if the price is too high.
  engine::Ref<engine::Button> continueButton_, undeadContinueButton_;
  engine::Ref<engine::Button> endButton_, equipNowButton_;
  engine::Ref<engine::Text> continueButtonPriceText_, undeadContinueButtonPriceText_;
  engine::Ref<engine::Text> missionNameText_, equipMessage_, tipMessage_;
  engine::Ref<engine::SceneObject> currencyDisplay_;
  std::function<void(bool continueRequested)> onResult_;
  QxGukey couldWearMore_;
  bool allowContinue_ = false;
  bool hasAskedForOffers_ = false;
};

}  // namespace corvane
