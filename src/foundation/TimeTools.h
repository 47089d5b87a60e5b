#pragma once

#include <string>

#include "foundation/DateTime.h"
#include "foundation/Numbers.h"

namespace corvane {

/// The epochs of the game and the numbers in which dates travel and are stored.
struct TimeTools {
  /// 1970-01-01: dates on the wire and the server's milliseconds count from here.
  static constexpr DateTime javaStartDate{621'355'968'000'000'000};
  /// Stands in a date field that has no date.
  static constexpr DateTime DEFAULT_TIME{DateTime::MaxTicks};
  static constexpr std::int32_t SECONDS_PER_DAY = 86400;

  /// Throws OverflowError outside years 1 to 9999.
  static DateTime JavaMillisecondsToDateTime(std::int64_t milliseconds);

  /// Whole days, toward zero.
  static std::int32_t GetDaysForSeconds(double seconds) { return TruncateToInt32(seconds) / SECONDS_PER_DAY; }

  // Since 1970, cut toward zero.
  static constexpr std::int64_t GetUnixTimeStampUTC(DateTime date) {  ///< in milliseconds
    return (date - javaStartDate).ticks / TimeSpan::TicksPerMillisecond;
  }
  static constexpr std::int64_t GetUnixTimeStampUTCSeconds(DateTime date) {
    return (date - javaStartDate).ticks / TimeSpan::TicksPerSecond;
  }

  /// Seconds since 1970 with their fraction, as stored replays hold them.
  static constexpr double ToDouble(DateTime date) { return (date - javaStartDate).TotalSeconds(); }
  /// The way back, to the nearest millisecond. Throws ArgumentError for not-a-number, OverflowError out of range.
  static DateTime FromDouble(double seconds);

  // --- durations as texts ---
  // Seconds are rounded to whole milliseconds; not-a-number throws ArgumentError, too many OverflowError.

  /// The two largest units: 1d2h, 3h5m, 4m20s, 45s; 0 when nothing is left.
  static std::string GetPrettyStringForTime(TimeSpan span);
  static std::string GetPrettyStringForSeconds(double seconds);

  /// A number and the word of its unit: 36 hours are 1 day.
  struct Parts {
    std::string number;
    const char* unit;
  };
  static Parts GetStringPartsForTime(TimeSpan span);
  /// Without ones: 36 hours are 36 hrs.
  static Parts GetStringPartsForTimeRolldown(TimeSpan span);

  // The player's texts for them: how long ago, in how long, how long.
  static std::string GetStringForPastTime(TimeSpan span);
  static std::string GetStringForFutureTime(TimeSpan span);
  static std::string GetPrettyLongStringForSeconds(double seconds);

  /// The next time that a weekday's hour begins, and the last. An hour that has begun counts as past.
  static DateTime GetNextDateForDayOfWeek(DateTime now, DayOfWeek day, std::int32_t hour);
  static DateTime GetLastDateForDayOfWeek(DateTime now, DayOfWeek day, std::int32_t hour);
};

}  // namespace corvane
