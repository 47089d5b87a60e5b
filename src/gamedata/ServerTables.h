#pragma once

#include <span>
#include <string_view>

namespace corvane {

class QxCopyCSVResponse;
class QxGuildWarScheduleData;

// Tables that come from the server instead of the downloaded game data. Main thread only.

/// Replaces entries with the same key and keeps the others.
void TakeServerTables(const QxCopyCSVResponse& tables);

/// Returns the dates of both kinds of guild wars in the order received. Valid until the next tables arrive.
std::span<const QxGuildWarScheduleData> GuildWarSchedules();
std::span<const QxGuildWarScheduleData> GuildWar2Schedules();

}  // namespace corvane
