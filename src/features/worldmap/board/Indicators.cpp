#include "features/worldmap/board/Indicators.h"

#include "account/ConditionsChecker.h"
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

}  // namespace corvane
