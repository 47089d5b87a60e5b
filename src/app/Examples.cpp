#include "app/Examples.h"

#include "account/ClientAccountData.h"
#include "engine/ui/Text.h"
#include "features/heroes/HeroRescueDialogController.h"
#include "features/launch/ItemDropsDialogController.h"
#include "features/launch/TipsAndSplashLoadScreenController.h"
#include "features/teams/TeamSaveConfirmDialogController.h"
#include "ui/BasicDialogPresenter.h"
#include "ui/CurrencyAmountDialogController.h"
#include "ui/HeroDialogs.h"
#include "ui/ScreenDirector.h"

namespace corvane {
namespace {

/// Each is called with the screens of its class, those of a base class first.
const OnScreenControllerLoaded examples[] = {
    [](BasicDialogController& dialog) {
      if (!dialog.DialogTitleText->GetText().empty()) return;  // it has words of its own
      BasicDialogContent{.title = "default_dialog_quit_game_confirm_title",
                         .message = "default_dialog_quit_game_confirm_message",
                         .showsCancelButton = true}
          .FillIn(dialog);
    },
    [](TeamSaveConfirmDialogController& dialog) { dialog.Init("Dawn", nullptr); },
    [](CurrencyAmountDialogController& dialog) { dialog.Init(100, "soft_currency", 2, "hard_currency", nullptr); },
    [](HeroRescueDialogController& dialog) { dialog.Init("lost_crew"); },
    [](ItemDropsDialogController& dialog) { dialog.SetRowKey("story_1"); },
    [](IHeroSummary& dialog) { dialog.SetCharacter(LocalPlayer().getAllHeroes().front()); },
    [](TipsAndSplashLoadScreenController& screen) {
      screen.SetIsReadyToLoad(false);
      screen.SetTitleText("Corvane");
      screen.Init(LoadingDestination::Mission);
      screen.SetLoadingTipText();
    },
};

}  // namespace

void ShowExample(ScreenController& screen) {
  for (const OnScreenControllerLoaded& example : examples) example(&screen);
}

}  // namespace corvane
