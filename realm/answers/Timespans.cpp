#include "realm/answers/Timespans.h"

#include <algorithm>

#include "gamedata/Timespans.h"
#include "protocol/copy.h"

namespace corvane::realm {
namespace {

constexpr std::int64_t week = 7 * 86400 * TimeSpan::TicksPerSecond;

/// Weeks are counted from a Monday.
bool IsItsTurn(const Timespan& span, DateTime time) { return time.ticks / week % span.turns == span.turn; }

}  // namespace

std::string BoundaryText(DateTime time) {
  const auto two = [](int number) { return (number < 10 ? "0" : "") + std::to_string(number); };
  return std::to_string(time.Year()) + two(time.Month()) + two(time.Day()) + '-' + two(time.Hour()) + '-' +
         two(time.Minute());
}

DateTime LastStart(std::string_view timespan, DateTime time) {
  const auto span = std::ranges::find(timespans, timespan, &Timespan::key);
  return span == std::end(timespans) ? DateTime() : TimeSpanBoundary(std::string(span->start)).Last(time);
}

bool IsOpen(std::string_view timespan, DateTime time) {
  const auto span = std::ranges::find(timespans, timespan, &Timespan::key);
  if (span == std::end(timespans) || !IsItsTurn(*span, time)) return false;
  const DateTime start = LastStart(timespan, time);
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
    told.startTime = BoundaryText(monday);
    told.endTime = BoundaryText({monday.ticks + week});
  }
  return all;
}

}  // namespace corvane::realm
