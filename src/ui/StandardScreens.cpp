#include "ui/StandardScreens.h"

#include "account/ConditionsChecker.h"
#include "engine/Templates.h"
#include "foundation/EnumTable.h"
#include "ui/CorvaneDialogPresenter.h"
#include "ui/CorvaneScreenDirector.h"
#include "ui/CurrencyAmountDialogController.h"
#include "ui/LoadScreenController.h"
#include "ui/ScreenNavigator.h"
#include "ui/SystemDialogController.h"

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
  Templates::Register<BasicDialogController>("BasicDialog02");
  Templates::Register<CurrencyAmountDialogController>("CurrencyFusionAmount");
  Templates::Register<SystemDialogController>(CorvaneDialogPresenter::DEFAULT_SYSTEM_DIALOG_SCREEN_KEY);
  Templates::Register<LoadScreenController>("LoadScreen");

  Templates::Component<BasicDialogPresenter>("BasicDialogPresenter");
  Templates::Component<DialogPopper>("DialogPopper");
  Templates::Component<ScreenDialogPresenter>("ScreenDialogPresenter");
  Templates::Component<ScreenNavigator>("ScreenNavigator");
  ConditionsChecker::Add(loadingConditions);
}

}  // namespace corvane
