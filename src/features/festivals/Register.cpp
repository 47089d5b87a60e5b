/*
 * Connects the festival features to the rest of the game through RegisterFestivals. It adds named
 * event actions that open a screen or a web page, the event dialogs and their components, the two
 * managers, and the button rows on both sides. The rows and the listener at the end look up the
 * managers through the local player when they run, not at registration.
 */
#include "account/ClientAccountData.h"
#include "engine/Templates.h"
#include "engine/device/Device.h"
#include "features/festivals/EventActions.h"
#include "features/festivals/EventDialogKinds.h"
#include "features/festivals/FestivalEventButtonController.h"
#include "features/festivals/FestivalManager.h"
#include "features/festivals/TimedDialogManager.h"
#include "features/hud/HudRows.h"
#include "features/worldmap/board/events.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "session/GameLaunchData.h"
#include "session/Session.h"
#include "ui/screens/Examples.h"
#include "ui/screens/PopUpManager.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

using Action = EventActions::Action;

/// Returns an action that opens a part of a main screen. Replaces all other screens unless it is already on top.
std::function<void(const Action&)> InsideOf(const char* screenKey) {
  // The action keeps the pointer, not a copy of the text, so screenKey must outlive it. The string
  // literals passed below do.
  return [screenKey](const Action& action) {
    ScreenDirector& director = ScreenDirector::Director();
    if (director.CurrentScreen() && director.CurrentScreen()->ScreenKey() == screenKey) {
      // The right screen is already there, so it navigates in place, after one open dialog, if
      // any, is popped.
      if (director.CurrentDialog()) director.PopDialog();
      return director.CurrentScreen()->NavigateToSubscene(action.subData, action.extraData, action.onDone);
    }
    // Both callbacks hold the value from Forbid(), so it lives at least as long as the done
    // callback given to the navigation.
    director.ReplaceRootScreenWithKey(screenKey, [action, quiet = PopUpManager::Forbid()](ScreenController& screen) {
      screen.NavigateToSubscene(action.subData, action.extraData, [done = action.onDone, quiet] { done(); });
    });
  };
}

std::function<void(const Action&)> PageOf(std::string GameLaunchData::*address) {
  return [address](const Action&) {
    // Only the choice of the member is fixed at registration. The page is read from the launch
    // data when the action runs, and an empty one opens nothing.
    const std::string& page = Session::Current().LaunchData().*address;
    if (!page.empty()) engine::Device::OpenURL(page);
  };
}

}  // namespace

void RegisterFestivals() {
  // The action is added in lower case, "worldmap" for "WorldMap", while the screen is opened with
  // the original spelling.
  for (const char* screenKey : {"WorldMap", "Outpost"})
    EventActions::Add(LowerCase(screenKey), InsideOf(screenKey), screenKey);
  EventActions::Add("facebook", PageOf(&GameLaunchData::FacebookURL));
  EventActions::Add("gofundme", PageOf(&GameLaunchData::GoFundMeURL));
  EventActions::Add("twitch", PageOf(&GameLaunchData::TwitchURL));
  for (const char* key : {"EventDialog_Standard", "EventDialog_FestivalEvent", "EventDialog_HeroEvent1"})
    engine::Templates::Register<EventDialogScreenDialogController>(key);
  engine::Templates::Components<EventDialog, EventDialog_FestivalEvent_Base, EventDialog_HeroEvent_Base,
                                FestivalEventButtonController>();
  EventButtonController::openEventDialog = EventDialog::SpawnFromData;
  Examples::Add([](EventDialogScreenDialogController& dialog) {
    for (const Row event : GameData::Current().dynamicEventDialogData)
      if (event.GetOr("template_key", "") == dialog.ScreenKey())
        return dialog.dialog->InitFromData(std::string(event.Key()), true);
  });

  FeatureManager::Add<FestivalManager>();
  FeatureManager::Add<TimedDialogManager>();
  HudRows::Add({.order = 1, .unlockedBy = "main_hud_events_unlock", .icon = "LeftFestivalButton", .keys = [] {
                  return LocalPlayer().Get<FestivalManager>().ButtonsOn(false);
                }});
  HudRows::Add({.column = HudRow::Column::Right,
                .order = 10,
                .unlockedBy = "main_hud_events_unlock",
                .icon = "FestivalEventButtonController",
                .keys = [] { return LocalPlayer().Get<FestivalManager>().ButtonsOn(true); }});
  // Being static, the subscription outlives this function, and a second call would not add another
  // listener.
  static const Subscription mapShows = EventManager::Listen<ShowPanelTimesEvent>(
      [](const auto&) { LocalPlayer().Get<TimedDialogManager>().TriggerNextDialog("worldmap"); });
}

}  // namespace corvane
