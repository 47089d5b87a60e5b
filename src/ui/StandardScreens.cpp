#include "ui/StandardScreens.h"

#include "account/ConditionsChecker.h"
#include "engine/Templates.h"
#include "engine/ui/Text.h"
#include "foundation/EnumTable.h"
#include "ui/currency/CurrencyAmountDialogController.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/CorvaneScreenDirector.h"
#include "ui/screens/Examples.h"
#include "ui/screens/LoadScreenController.h"
#include "ui/screens/ScreenNavigator.h"
#include "ui/screens/SystemDialogController.h"

namespace corvane {
namespace {

constexpr ConditionsChecker::Condition loadingConditions[] = {
    {"loading_destination", "ValidateLoadDestination", 1, [](const ConditionsChecker::Arguments& args) {
       return EqualsIgnoringCase(args[0],
                                 convertToString(LoadScreenController::LoadingDestination, loadingDestinationNames));
     }}};

}  // namespace

void RegisterStandardScreens() {
  using engine::Templates;
  Templates::Register<CorvaneScreenDirector>("ScreenDirector");
  Templates::Register<BasicDialogController>(BasicDialogPresenter::DEFAULT_BASIC_DIALOG_SCREEN_KEY);
  Templates::Register<BasicDialogController>(BasicDialogPresenter::DEFAULT_BASIC_DIALOG_CLOSE_SCREEN_KEY);
  Templates::Register<BasicDialogController>("WarningDialog");  // the golden button cancels
  Templates::Register<BasicDialogController>("BasicDialog02");
  Templates::Register<CurrencyAmountDialogController>("CurrencyFusionAmount");
  Templates::Register<SystemDialogController>(CorvaneDialogPresenter::DEFAULT_SYSTEM_DIALOG_SCREEN_KEY);
  Templates::Components<BasicDialogPresenter, DialogPopper, ScreenDialogPresenter, ScreenNavigator>();
  ConditionsChecker::Add(loadingConditions);

  Examples::Add([](BasicDialogController& dialog) {
    if (!dialog.DialogTitleText->GetText().empty()) return;  // the dialog already has a text
    BasicDialogContent{.title = "default_dialog_quit_game_confirm_title",
                       .message = "default_dialog_quit_game_confirm_message",
                       .showsCancelButton = true}
        .FillIn(dialog);
  });
  Examples::Add(
      [](CurrencyAmountDialogController& dialog) { dialog.Init(100, "soft_currency", 2, "hard_currency", nullptr); });
}

}  // namespace corvane
