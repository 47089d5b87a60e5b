/*
 * Shows the currency entries that the player's story progress has opened, and carries the scroll
 * position over between instances. Two entries also need a condition that is registered by name
 * through ShowOnlyWhile. Conditions are evaluated only in Refresh, so a change in one becomes
 * visible at the next call or when the object is enabled again.
 */
#include "ui/currency/CurrencyHudController.h"

#include <map>

#include "engine/ui/ScrollView.h"
#include "gamedata/GameData.h"
#include "ui/StoryProgress.h"
#include "ui/currency/CurrencyTimer.h"

namespace corvane {
namespace {

// The map is created at first use, so conditions can be registered at any point during startup.
std::map<std::string, std::function<bool()>>& Features() {
  static std::map<std::string, std::function<bool()>> features;
  return features;
}

// An entry without a registered condition counts as closed and stays hidden.
bool IsOpen(const std::string& entry) {
  const auto feature = Features().find(entry);
  return feature != Features().end() && feature->second();
}

// Shared by all instances, so it outlives each of them. This value applies until a position is
// saved.
engine::Vec2 previousScrollviewPosition{0, 1};

}  // namespace

void CurrencyHudController::ShowOnlyWhile(std::string entry, std::function<bool()> isOpen) {
  // Registering an entry again replaces its condition.
  Features().insert_or_assign(std::move(entry), std::move(isOpen));
}

void CurrencyHudController::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("TutorialLockedCurrencies", tutorialLockedCurrencies_, Optional);
  bind("Scrollrect", scrollrect_, Optional);
  bind("TempleKeys", templeKeys_, Optional);
  bind("LostDungeonKeys", lostDungeonKeys_, Optional);
  bind("ArenaTokens", arenaTokens_, Optional);
  bind("HeroVault", heroVault_, Optional);
  bind("GuildWar", guildWar_, Optional);
}

void CurrencyHudController::OnEnabled() {
  Refresh();
  Object().ForEachInChildren<CurrencyTimerToggle>([](CurrencyTimerToggle& toggle) { toggle.OnInitState(); });
}

void CurrencyHudController::Refresh() {
  // Until the game data is loaded, the entries keep their present visibility.
  if (!GameData::IsLoaded()) return;
  const auto show = [](const Entry& entry, bool shown) {
    if (entry) entry->SetActive(shown);
  };
  show(templeKeys_, StoryProgress::OpenedBy("main_hud_keys_unlock"));
  show(lostDungeonKeys_, StoryProgress::Reached("story_5", 1));
  const bool knowsCombat = StoryProgress::Reached("story_3", 1);
  show(arenaTokens_, knowsCombat);
  for (const Entry& entry : tutorialLockedCurrencies_) show(entry, knowsCombat);
  // The registered condition is called only once the story step is reached.
  show(heroVault_, knowsCombat && IsOpen("HeroVault"));
  show(guildWar_, knowsCombat && IsOpen("GuildWar"));
}

void CurrencyHudController::SaveScrollPosition() const {
  if (scrollrect_) previousScrollviewPosition = scrollrect_->NormalizedPosition();
}

void CurrencyHudController::LoadScrollPosition() {
  if (scrollrect_) scrollrect_->SetNormalizedPosition(previousScrollviewPosition);
}

}  // namespace corvane
