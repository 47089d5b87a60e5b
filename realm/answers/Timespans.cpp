#include "realm/answers/Timespans.h"

#include <algorithm>

#include "gamedata/Timespans.h"
#include "protocol/copy.h"

namespace corvane::realm {
namespace {

constexpr std::int64_t week = 7 * 86400 * TimeSpan::TicksPerSecond;

/// Counted from a Monday.
bool IsItsTurn(const Timespan& span, DateTime time) { return time.ticks / week % span.turns == span.turn; }

std::string DateOf(DateTime day) {
  char text[24];
  std::snprintf(text, sizeof text, "%04d%02d%02d-0-0", day.Year(), day.Month(), day.Day());
  return text;
}

}  // namespace

bool IsOpen(std::string_view timespan, DateTime time) {
  const auto span = std::ranges::find(timespans, timespan, &Timespan::key);
  if (span == std::end(timespans) || !IsItsTurn(*span, time)) return false;
  const DateTime start = TimeSpanBoundary(std::string(span->start)).Last(time);
  return start <= time && time < TimeSpanBoundary(std::string(span->end)).Next(start);
}

std::vector<QxTimeSpanData> TimespansAt(DateTime time) {
  std::vector<QxTimeSpanData> all;
  for (const Timespan& span : timespans) {
    QxTimeSpanData& told = all.emplace_back();
    told.key = span.key;
    told.startTime = span.start;
    told.endTime = span.end;
    if (span.turns == 1) continue;
    DateTime monday{time.ticks / week * week};
    while (!IsItsTurn(span, monday)) monday.ticks += week;
    told.startTime = DateOf(monday);
    told.endTime = DateOf({monday.ticks + week});
  }
  return all;
}

}  // namespace corvane::realm
