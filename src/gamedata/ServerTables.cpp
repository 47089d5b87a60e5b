/*
 * Distributes the tables sent by the server: timespans go to SetTimeSpan, and guild war schedules
 * are merged into two lists that live as long as the program and are handed out as views.
 */
#include "gamedata/ServerTables.h"

#include <algorithm>
#include <vector>

#include "gamedata/Timespans.h"
#include "protocol/copy.h"

namespace corvane {
namespace {

using Schedules = std::vector<QxGuildWarScheduleData>;

Schedules guildWars, guildWars2;

// A known scheduleID is overwritten where it stands and keeps its position, new ones go to the
// end. If an ID occurs twice in one delivery, the later entry wins.
void Take(const Schedules& from, Schedules& into) {
  for (const QxGuildWarScheduleData& schedule : from) {
    const auto old = std::ranges::find(into, schedule.scheduleID, &QxGuildWarScheduleData::scheduleID);
    if (old == into.end())
      into.push_back(schedule);
    else
      *old = schedule;
  }
}

}  // namespace

void TakeServerTables(const QxCopyCSVResponse& tables) {
  for (const QxTimeSpanData& span : tables.timeSpan) SetTimeSpan(span);
  Take(tables.guildwarScheduleData, guildWars);
  Take(tables.guildwar2ScheduleData, guildWars2);
}

std::span<const QxGuildWarScheduleData> GuildWarSchedules() { return guildWars; }
std::span<const QxGuildWarScheduleData> GuildWar2Schedules() { return guildWars2; }

}  // namespace corvane
