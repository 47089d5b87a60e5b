#pragma once

#include <span>
#include <string_view>

namespace corvane {

class QxCopyCSVResponse;
class QxGuildWarScheduleData;

// The tables that the server decides, not the downloaded game data. Main thread only.

/// Each entry takes the place of the one with its key; those that the server does not name stay.
void TakeServerTables(const QxCopyCSVResponse& tables);

/// When guild wars run, of the first and the second kind, in the order received. Valid until the next tables.
std::span<const QxGuildWarScheduleData> GuildWarSchedules();
std::span<const QxGuildWarScheduleData> GuildWar2Schedules();

}  // namespace corvane
