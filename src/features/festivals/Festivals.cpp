/*
 * Reads the festivals table anew for the current currencies and keeps no state. The last running
 * row that names currencies and meets its conditions supplies the whole list, and the filter keeps
 * the given keys found in it, in their given order.
 */
#include "features/festivals/Festivals.h"

#include <algorithm>

#include "account/ConditionsChecker.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"

namespace corvane {

std::vector<std::string> CurrentFestivalCurrencies() {
  std::string ofFestival;
  for (const Row festival : GameData::Current().festivalsData) {
    const std::string currencies = festival.GetOr("currencies", "");
    if (!currencies.empty() && IsTimeWithinTimespan(ClientTime::CurrentTime(), festival.GetOr("timespan", "")) &&
        ConditionsChecker::HasMetAllConditions(festival.GetOr("conditions", "")))
      ofFestival = currencies;
  }
  std::erase(ofFestival, ' ');
  const auto keys = Split(ofFestival, ',');
  return {keys.begin(), keys.end()};
}

std::vector<std::string> FestivalCurrenciesAmong(std::span<const std::string> currencyKeys) {
  std::vector<std::string> found;
  // Without keys nothing can match, so the scan of the table is skipped.
  if (currencyKeys.empty()) return found;
  const auto current = CurrentFestivalCurrencies();
  std::ranges::copy_if(currencyKeys, std::back_inserter(found),
                       [&](const std::string& key) { return std::ranges::count(current, key) > 0; });
  return found;
}

}  // namespace corvane
