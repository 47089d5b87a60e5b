#include "app/Examples.h"

#include "app/HeroDialog.h"
#include "app/LoginManager.h"
#include "gamedata/GameData.h"
#include "ui/BasicDialogPresenter.h"
#include "ui/ScreenDirector.h"

namespace corvane {
namespace {

/// Each is called with the screens of its class, those of a base class first.
const OnScreenControllerLoaded examples[] = {
    [](BasicDialogController& dialog) {
      BasicDialogContent{.title = "default_dialog_quit_game_confirm_title",
                         .message = "default_dialog_quit_game_confirm_message",
                         .showsCancelButton = true}
          .FillIn(dialog);
    },
    [](HeroDialog& dialog) {
      const QxItem_HeroItem& hero = Services::Get<LoginManager>().Heroes().front();
      dialog.Show({hero, GameData::Current().heroData.Find(hero.heroKey)});
    },
};

}  // namespace

void ShowExample(ScreenController& screen) {
  for (const OnScreenControllerLoaded& example : examples) example(&screen);
}

}  // namespace corvane
