#pragma once

#include <string>
#include <vector>

#include "foundation/DateTime.h"
#include "foundation/Table.h"

namespace corvane {

/// Returns the row of the current hero event, or an empty row.
Row GetCurrentHeroEventData();

struct EventDataRecord {
  std::string eventID;
  DateTime startTime;  ///< the next start; `Never` if there is none, for example because the event is running
  std::string notifTextID;
};
/// Returns current and future events.
std::vector<EventDataRecord> GetEventsDataSortedByStartTime();

}  // namespace corvane
