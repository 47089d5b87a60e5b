#include "gamedata/EventLookups.h"

#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"

namespace corvane {

Row GetCurrentHeroEventData() {
  const DateTime now = ClientTime::CurrentTime();
  for (const Row row : GameData::Current().heroEventsData)
    if (IsTimeWithinTimespan(now, row.GetOr("activeTimespan", ""))) return row;
  return {};
}

std::vector<EventDataRecord> GetEventsDataSortedByStartTime() {
  const DateTime now = ClientTime::CurrentTime();
  std::vector<EventDataRecord> events;
  for (const Row row : GameData::Current().eventsData) {
    const std::string timespan = row.GetOr("activeTimespan", "");
    if (GetNextTimespanEnd(now, timespan) != Never)
      events.push_back({std::string(row.Key()), GetNextTimespanStart(now, timespan), row.GetOr("notifTextID", "")});
  }
  std::ranges::stable_sort(events, {}, &EventDataRecord::startTime);
  return events;
}

}  // namespace corvane
