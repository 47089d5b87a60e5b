#include "gamedata/ServerTables.h"

#include <map>

#include "gamedata/Timespans.h"
#include "protocol/copy.h"

namespace corvane {
namespace {

using Schedules = std::map<std::string, QxGuildWarScheduleData, std::less<>>;

Schedules guildWars, guildWars2;

void Take(const std::vector<QxGuildWarScheduleData>& from, Schedules& into) {
  for (const QxGuildWarScheduleData& schedule : from) into.insert_or_assign(schedule.scheduleID, schedule);
}

const QxGuildWarScheduleData* Find(const Schedules& schedules, std::string_view id) {
  const auto found = schedules.find(id);
  return found == schedules.end() ? nullptr : &found->second;
}

}  // namespace

void TakeServerTables(const QxCopyCSVResponse& tables) {
  for (const QxTimeSpanData& span : tables.timeSpan) SetTimeSpan(span);
  Take(tables.guildwarScheduleData, guildWars);
  Take(tables.guildwar2ScheduleData, guildWars2);
}

const QxGuildWarScheduleData* FindGuildWarSchedule(std::string_view id) { return Find(guildWars, id); }
const QxGuildWarScheduleData* FindGuildWar2Schedule(std::string_view id) { return Find(guildWars2, id); }

}  // namespace corvane
