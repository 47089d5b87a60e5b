#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/DateTime.h"

namespace corvane {
class QxTimeSpanData;
}

namespace corvane::realm {

/// Times in UTC at which limited features are open: a single period or one that repeats weekly.
struct Timespan {
  std::string_view key, start, end;
  std::int64_t turn = 0, turns = 1;  ///< of several that alternate weekly: its position and their number
};

constexpr Timespan timespans[] = {
    {"always", "20200101-0-0", "20991231-0-0"},
    {"ascension_sale", "Sunday-0", "Monday-0"},
    {"coop_week", "Monday-0", "Sunday-23-59"},
    {"friday", "Friday-0", "Saturday-0"},
    {"hero_event_1", "Monday-0", "Saturday-0"},
    {"hero_vault_1", "Tuesday-0", "Sunday-0"},
    {"hero_vault_week_1", "Monday-0", "Monday-0", 0, 3},
    {"hero_vault_week_2", "Monday-0", "Monday-0", 1, 3},
    {"hero_vault_week_3", "Monday-0", "Monday-0", 2, 3},
    {"lantern_festival", "Wednesday-0", "Sunday-0"},
    {"lantern_night", "Friday-18", "Sunday-0"},
    {"lost_dungeon", "Thursday-0", "Monday-0"},
    {"monday", "Monday-0", "Tuesday-0"},
    {"path_week", "Monday-0", "Sunday-23-59"},
    {"saturday", "Saturday-0", "Sunday-0"},
    {"speed_up_sale", "Saturday-0", "Sunday-0"},
    {"sunday", "Sunday-0", "Monday-0"},
    {"temple_dark", "Friday-0", "Saturday-0"},
    {"temple_fire", "Monday-0", "Tuesday-0"},
    {"temple_light", "Thursday-0", "Friday-0"},
    {"temple_nature", "Tuesday-0", "Wednesday-0"},
    {"temple_water", "Wednesday-0", "Thursday-0"},
    {"thursday", "Thursday-0", "Friday-0"},
    {"tuesday", "Tuesday-0", "Wednesday-0"},
    {"wednesday", "Wednesday-0", "Thursday-0"},
    {"weekend", "Saturday-0", "Monday-0"},
};

/// Formats a date as in tables: 20190704-18-30.
std::string BoundaryText(DateTime time);
/// Returns the last start up to this time, or an unset date for unknown names.
DateTime LastStart(std::string_view timespan, DateTime time);
/// Returns false for unknown names.
bool IsOpen(std::string_view timespan, DateTime time);
/// Returns all time spans in the client's format. Alternating ones have the dates of their current or next week.
std::vector<QxTimeSpanData> TimespansAt(DateTime time);

}  // namespace corvane::realm
