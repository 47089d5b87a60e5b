#include "engine/Templates.h"
#include "engine/device/Device.h"
#include "features/festivals/EventActions.h"
#include "features/festivals/EventDialog.h"
#include "features/hud/EventButtonController.h"
#include "foundation/TextTools.h"
#include "session/GameLaunchData.h"
#include "session/Session.h"
#include "ui/screens/Examples.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

using Action = EventActions::Action;

/// A view inside one of the main screens, which becomes the only one unless it is in front already.
std::function<void(const Action&)> InsideOf(const char* screenKey) {
  return [screenKey](const Action& action) {
    ScreenDirector& director = ScreenDirector::Director();
    if (director.CurrentScreen() && director.CurrentScreen()->ScreenKey() == screenKey) {
      if (director.CurrentDialog()) director.PopDialog();
      return director.CurrentScreen()->NavigateToSubscene(action.subData, action.extraData, action.onDone);
    }
    director.ReplaceRootScreenWithKey(screenKey, [action](ScreenController& screen) {
      screen.NavigateToSubscene(action.subData, action.extraData, action.onDone);
    });
  };
}

std::function<void(const Action&)> PageOf(std::string GameLaunchData::*address) {
  return [address](const Action&) {
    const std::string& page = Session::Current().LaunchData().*address;
    if (!page.empty()) engine::Device::OpenURL(page);
  };
}

}  // namespace

void RegisterFestivals() {
  for (const char* screenKey : {"WorldMap", "Outpost"})
    EventActions::Add(LowerCase(screenKey), InsideOf(screenKey), screenKey);
  EventActions::Add("facebook", PageOf(&GameLaunchData::FacebookURL));
  EventActions::Add("gofundme", PageOf(&GameLaunchData::GoFundMeURL));
  EventActions::Add("twitch", PageOf(&GameLaunchData::TwitchURL));
  engine::Templates::Register<EventDialogScreenDialogController>("EventDialog_Standard");
  engine::Templates::Components<EventDialog>();
  EventButtonController::openEventDialog = EventDialog::SpawnFromData;
  Examples::Add([](EventDialogScreenDialogController& dialog) { dialog.dialog->InitFromData("hero_event_1", true); });
}

}  // namespace corvane
