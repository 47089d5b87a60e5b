/*
 * Keeps a table from action keys to functions and performs texts of the form
 * "key|subData|extraData" with it. RegisterEvents enters the main screens and web pages, and other
 * features can enter theirs through Add. LeadsOn asks the same table whether an action has a
 * target, without performing it.
 */
#include "features/events/EventActions.h"

#include <map>

#include "engine/Templates.h"
#include "engine/device/Device.h"
#include "features/events/EventDialog.h"
#include "features/hud/EventButtonController.h"
#include "foundation/Logger.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "session/GameLaunchData.h"
#include "session/Session.h"
#include "ui/PopUpManager.h"
#include "ui/ScreenController.h"
#include "ui/ScreenDirector.h"

namespace corvane {
namespace {

using Action = EventActions::Action;
struct Way {
  std::function<void(const Action&)> perform;
  std::string screenKey;
  bool IsOpen() const { return screenKey.empty() || engine::Templates::Has(screenKey); }
};
using Actions = std::map<std::string, Way, std::less<>>;

// A local static is built on first use, so Add works however early it is called.
Actions& All() {
  static Actions actions;
  return actions;
}

/// A view inside one of the main screens, which becomes the only one unless it is in front already.
std::function<void(const Action&)> InsideOf(const char* screenKey) {
  // Only the pointer is captured, so the key must outlive the table entry, as a string literal
  // does.
  return [screenKey](const Action& action) {
    ScreenDirector& director = ScreenDirector::Director();
    if (director.CurrentScreen() && director.CurrentScreen()->ScreenKey() == screenKey) {
      if (director.CurrentDialog()) director.PopDialog();
      return director.CurrentScreen()->NavigateToSubscene(action.subData, action.extraData, action.onDone);
    }
    // The callback holds its own copy of the action, since it may run after the caller's has gone.
    director.ReplaceRootScreenWithKey(screenKey, [action](ScreenController& screen) {
      screen.NavigateToSubscene(action.subData, action.extraData, action.onDone);
    });
  };
}

std::function<void(const Action&)> PageOf(std::string GameLaunchData::*address) {
  return [address](const Action&) {
    // Read when the action is performed, not when it is registered, so the launch data need not
    // exist at registration.
    const std::string& page = Session::Current().LaunchData().*address;
    if (!page.empty()) engine::Device::OpenURL(page);
  };
}

}  // namespace

// Adding a key again replaces its earlier entry.
void EventActions::Add(std::string key, std::function<void(const Action&)> perform, std::string screenKey) {
  All()[std::move(key)] = {std::move(perform), std::move(screenKey)};
}

bool LeadsOn(const std::string& action) {
  const std::string key = action.substr(0, action.find('|'));
  const auto found = All().find(key);
  // Keys outside the table count if gameDefs has them, which covers the "dynamicurl" entries that
  // PerformAction opens from there.
  return found == All().end() ? GameData::Current().gameDefs.Has(key) : found->second.IsOpen();
}

void PerformAction(const std::string& text, std::function<void()> onDone) {
  Logger::Log("PerformAction called with " + text);
  const auto parts = SplitAll(text, '|');
  std::vector<std::string> words(parts.begin(), parts.end());
  // Guarantees three words: "profile|rename" becomes "profile", "rename" and "", while a fourth
  // word is dropped.
  words.resize(3);
  if (words[0].find("dynamicurl") != std::string::npos) {
    const std::string page = GameData::Current().gameDefs.GetOr(words[0], "");
    if (!page.empty()) engine::Device::OpenURL(page);
    return;
  }
  const auto found = All().find(words[0]);
  if (found == All().end() || !found->second.IsOpen()) return;
  PopUpManager::AllowPopups = false;
  // A missing onDone becomes an empty lambda, which keeps the rule that Action::onDone is never
  // null.
  Logger::Guard([&] { found->second.perform({words[1], words[2], onDone ? std::move(onDone) : [] {}}); });
  PopUpManager::AllowPopups = true;
}

void RegisterEvents() {
  for (const char* screenKey : {"WorldMap", "Outpost"})
    EventActions::Add(LowerCase(screenKey), InsideOf(screenKey), screenKey);
  EventActions::Add("facebook", PageOf(&GameLaunchData::FacebookURL));
  EventActions::Add("gofundme", PageOf(&GameLaunchData::GoFundMeURL));
  EventActions::Add("twitch", PageOf(&GameLaunchData::TwitchURL));
  engine::Templates::Register<EventDialogScreenDialogController>("EventDialog_Standard");
  engine::Templates::Component<EventDialog>("EventDialog");
  EventButtonController::openEventDialog = EventDialog::SpawnFromData;
}

}  // namespace corvane
