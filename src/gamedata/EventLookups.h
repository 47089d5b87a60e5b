#pragma once

#include <string>
#include <vector>

#include "foundation/DateTime.h"
#include "foundation/Table.h"

namespace corvane {

/// The row of the hero event that runs, if one does.
Row GetCurrentHeroEventData();

struct EventDataRecord {
  std::string eventID;
  DateTime startTime;  ///< Never for one that runs already
  std::string notifTextID;
};
/// The events that run or are to come.
std::vector<EventDataRecord> GetEventsDataSortedByStartTime();

}  // namespace corvane
