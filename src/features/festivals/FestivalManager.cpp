/*
 * Keeps lists of the running and upcoming festivals, rebuilt from the festivals table. Login does
 * the first rebuild and starts a routine that checks once a second whether the earliest known
 * start or end has passed, then rebuilds. A rebuild replaces keys, sides, currencies and that
 * moment together, and fires an event if either key list changed. ButtonsOn and
 * FestivalCurrenciesAmong only read the result, so they are as fresh as the last rebuild.
 */
#include "features/festivals/FestivalManager.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/ConditionsChecker.h"
#include "account/events.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"

namespace corvane {

void FestivalManager::LocalPlayerDidLogin() {
  ReloadFestivals();
  // A later login reloads the lists but keeps a routine that is still running, so a second loop
  // does not start beside it.
  if (!reloading_.Running()) reloading_ = engine::Run(ReloadWhenDue(), this);
}

engine::Routine FestivalManager::ReloadWhenDue() {
  for (;;) {
    co_await engine::RealSeconds(1);
    if (IsReloadDue()) ReloadFestivals();
  }
}

void FestivalManager::ReloadFestivals() {
  const DateTime now = ClientTime::CurrentTime();
  const auto before = std::tuple(std::exchange(currentFestivalKeys_, {}), std::exchange(nextFestivalKeys_, {}));
  currentPersistentCurrency_.clear();
  festivalSidedness_.clear();
  nextReload_ = Never;

  struct Next {
    std::string category;
    Row festival;
    DateTime start;
  };
  std::vector<Next> nexts;
  for (const Row festival : GameData::Current().festivalsData) {
    const std::string name = festival.GetOr("festivalName", ""), timespan = festival.GetOr("timespan", "");
    if (name.empty() || timespan.empty() || !ConditionsChecker::HasMetAllConditions(festival.GetOr("conditions", "")))
      continue;
    const std::string side = festival.GetOr("sidedness", "");
    festivalSidedness_[name] = side.empty() ? "right" : side;

    const bool runs = IsTimeWithinTimespan(now, timespan);
    // For a running festival the next change is its end, for another its next start, or Never if
    // there is none. The smallest of these is the moment when the lists become outdated.
    const DateTime change = runs ? GetCurrentTimespanEnd(now, timespan) : GetNextTimespanStart(now, timespan);
    nextReload_ = std::min(nextReload_, change);
    if (runs) {
      currentFestivalKeys_.push_back(name);
      std::string currencies = festival.GetOr("currencies", "");
      std::erase(currencies, ' ');
      if (const auto keys = Split(currencies, ','); !keys.empty())
        currentPersistentCurrency_.assign(keys.begin(), keys.end());
    } else if (change != Never) {
      const std::string category = LowerCase(festival.GetOr("category", ""));
      // Categories are compared in lower case. If a start on 5 May is known and a row starts on 3
      // May, that row replaces it; on equal starts the earlier row stays.
      const auto known = std::ranges::find(nexts, category, &Next::category);
      if (known == nexts.end())
        nexts.push_back({category, festival, change});
      else if (change < known->start)
        *known = {category, festival, change};
    }
  }

  for (const Next& next : nexts)
    if (IsEventWithinEventDisplayLimitTimespan(next.festival.GetOr("timespan", ""), next.festival))
      nextFestivalKeys_.push_back(next.festival.GetOr("festivalName", ""));
  if (std::tie(currentFestivalKeys_, nextFestivalKeys_) != before) EventManager::Fire(EventsUpdatedEvent());
}

bool FestivalManager::IsReloadDue() const { return ClientTime::CurrentTime() > nextReload_; }

std::vector<std::string> FestivalManager::ButtonsOn(bool rightSide) const {
  std::vector<std::string> names;
  for (const auto& keys : {currentFestivalKeys_, nextFestivalKeys_})
    std::ranges::copy_if(keys, std::back_inserter(names), [&](const std::string& name) {
      // at() throws for an unknown name, but a rebuild stores the side of a festival before its
      // name can enter either list.
      return EqualsIgnoringCase(festivalSidedness_.at(name), "right") == rightSide;
    });
  return names;
}

std::vector<std::string> FestivalCurrenciesAmong(std::span<const std::string> currencyKeys) {
  std::vector<std::string> found;
  const auto& current = LocalPlayer().Get<FestivalManager>().currentPersistentCurrency();
  std::ranges::copy_if(currencyKeys, std::back_inserter(found),
                       [&](const std::string& key) { return std::ranges::count(current, key) > 0; });
  return found;
}

}  // namespace corvane
