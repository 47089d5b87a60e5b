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

/// "Defeat": the player's team has fallen. It offers to go on for a price, and says what would help next time.
class GameOverWindow : public ScreenDialogController, public DefeatDialog {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  bool OnBackButtonClicked() override;

  void Show(std::shared_ptr<MissionInfo> info, bool allowContinue,
            std::function<void(bool continueRequested)> onResult) override;

  /// Of going on; null while nobody sells it.
  static const QxCurrency_Pair* Price();
  /// One of the tips that the player is ready for; no row when there is none.
  static Row RandomTip();
  /// The player's own heroes in the team who could wear more.
  static std::shared_ptr<Character> HeroWithoutEquipment(const MissionInfo& mission);

 private:
  void InitContinueButton();
  void ShowAdvice(const MissionInfo& mission);
  void OnUndeadContinueButtonClicked();
  void EquipNow();
  void Answer(bool continueRequested);

  engine::Ref<engine::Button> continueButton_, undeadContinueButton_;  // the second: it costs too much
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
