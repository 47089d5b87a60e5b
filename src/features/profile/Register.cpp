#include "account/ClientAccountData.h"
#include "engine/Templates.h"
#include "features/festivals/EventActions.h"
#include "features/notifications/NotificationsHandler.h"
#include "features/profile/AccountLevelUpDialogController.h"
#include "features/profile/ChooseEmblemDialogController.h"
#include "features/profile/DevNotesDialogController.h"
#include "features/profile/ProfileScreenDialogController.h"
#include "features/profile/VIPDialogController.h"
#include "protocol/account.h"
#include "ui/screens/Examples.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

void RegisterProfile() {
  using engine::Templates;
  Templates::Register<ProfileScreenDialogController>("Profile");
  Templates::Register<ChooseEmblemDialogController>("ChooseEmblemDialog");
  Templates::Register<VIPDialogController>("VIPDialog");
  Templates::Register<VIPDialogController>("CorvaneRaidVIPDialog");
  Templates::Register<DevNotesDialogController>("DevNotes");
  Templates::Register<AccountLevelUpDialogController>("AccountLevelUp");
  NotificationsHandler::On<QxAccount_AccountLevelUpMessage>([](const auto& message) {
    ScreenDirector::Director().PushDialogWithKey(
        "AccountLevelUp", [message](AccountLevelUpDialogController& dialog) { dialog.Init(*message); });
  });
  EventActions::Add("profile", [](const EventActions::Action& action) {
    ScreenDirector::Director().PushDialogWithKey("Profile", [action] {
      if (action.subData == "rename") ProfileScreenDialogController::OnEditPlayerNameSelected();
      if (action.subData == "email") ProfileScreenDialogController::OnRegisterEmailSelected();
      action.onDone();
    });
  });
  Examples::Add([](AccountLevelUpDialogController& dialog) {
    QxAccount_AccountLevelUpMessage levelUp;
    levelUp.newLevel = 12;
    levelUp.addedAirships = 1;
    levelUp.addedItems.currencyKey = "hard_currency";
    levelUp.addedItems.quantity = 20;
    dialog.Init(levelUp);
  });
  Examples::Add([](ChooseEmblemDialogController& dialog) {
    dialog.setFilter(ChooseEmblemDialogController::DisplayType::PlayerBaseAvatars);
    dialog.setDefault(LocalPlayer().AccountEmblemID);
  });
}

}  // namespace corvane
