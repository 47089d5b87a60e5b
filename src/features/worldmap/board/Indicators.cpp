#include "features/worldmap/board/Indicators.h"

#include "account/ConditionsChecker.h"
#include "features/festivals/FestivalManager.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"

namespace corvane {

Row FindIndicator(std::string_view locationID) {
  if (locationID.empty()) return {};
  for (const Row row : GameData::Current().indicatableData)
    if (row.GetOr("locationID", "") == locationID &&
        ConditionsChecker::HasMetAllConditions(row.GetOr("conditions", "")) &&
        AreAnyTimesWithinTimespan(row.GetOr("timespan", ""), true))
      return row;
  return {};
}

std::vector<MapIcon> FindIcons(std::string_view locationID, std::span<const std::string> festivalCurrencies) {
  std::vector<MapIcon> icons;
  for (const std::string& key : FestivalCurrenciesAmong(festivalCurrencies))
    if (const CurrencyData* currency = GameData::Current().currencyData.Find(key))
      icons.push_back({"atlas-items", currency->Icon});
  if (const Row row = FindIndicator(locationID)) {
    const std::int32_t priority = row.GetOr("priority", 0);
    if (priority > 0) icons.clear();
    if (priority >= 0 || icons.empty()) icons.push_back({row.GetOr("iconBundle", ""), row.GetOr("icon", "")});
  }
  return icons;
}

}  // namespace corvane
