#include "realm/game/WarTimetable.h"

#include "realm/answers/Timespans.h"

namespace corvane::realm {
namespace {

constexpr TimeSpan Minutes(std::int32_t minutes) { return TimeSpan::FromMinutes(minutes); }

}  // namespace

WarTimetable::WarTimetable(DateTime firstWar) : first_(firstWar - TimeSpan{firstWar.ticks % Minutes(1).ticks}) {}

DateTime WarTimetable::EndOf(DateTime start) { return start + Minutes(prepMinutes + battleMinutes + postMinutes); }

DateTime WarTimetable::StartAt(DateTime time) const {
  const std::int64_t period = Minutes(prepMinutes + battleMinutes + postMinutes + pauseMinutes).ticks;
  return first_ + TimeSpan{(time - first_).ticks / period * period};
}

std::vector<QxGuildWarScheduleData> WarTimetable::Ahead() const {
  std::vector<QxGuildWarScheduleData> wars;
  DateTime start = StartAt(Now());
  for (int i = 0; i < 24; ++i) {
    QxGuildWarScheduleData& war = wars.emplace_back();
    war.scheduleID = "war_" + std::to_string(i + 1);
    war.startTime = BoundaryText(start);
    war.endTime = BoundaryText(EndOf(start));
    start = EndOf(start) + Minutes(pauseMinutes);
  }
  return wars;
}

}  // namespace corvane::realm
