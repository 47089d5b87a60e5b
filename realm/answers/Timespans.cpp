#include "realm/answers/Timespans.h"

#include <algorithm>

#include "gamedata/Timespans.h"

namespace corvane::realm {

bool IsOpen(std::string_view timespan, DateTime time) {
  const auto span = std::ranges::find(timespans, timespan, &Timespan::key);
  if (span == std::end(timespans)) return false;
  const DateTime start = TimeSpanBoundary(std::string(span->start)).Last(time);
  return start <= time && time < TimeSpanBoundary(std::string(span->end)).Next(start);
}

}  // namespace corvane::realm
