#pragma once

#include <string>

#include "foundation/DateTime.h"
#include "foundation/Numbers.h"

namespace corvane {

/// Date constants and conversions of the game and its protocol.
struct TimeTools {
  /// 1970-01-01, the start of dates in the protocol.
  static constexpr DateTime javaStartDate{621'355'968'000'000'000};
  /// The value of date fields without a date.
  static constexpr DateTime DEFAULT_TIME{DateTime::MaxTicks};
  static constexpr std::int32_t SECONDS_PER_DAY = 86400;

  /// Throws OverflowError outside the years 1 to 9999.
  static DateTime JavaMillisecondsToDateTime(std::int64_t milliseconds);

  /// Rounds toward zero.
  static std::int32_t GetDaysForSeconds(double seconds) { return TruncateToInt32(seconds) / SECONDS_PER_DAY; }

  // Rounds toward zero.
  static constexpr std::int64_t GetUnixTimeStampUTC(DateTime date) {  ///< in milliseconds
    return (date - javaStartDate).ticks / TimeSpan::TicksPerMillisecond;
  }
  static constexpr std::int64_t GetUnixTimeStampUTCSeconds(DateTime date) {
    return (date - javaStartDate).ticks / TimeSpan::TicksPerSecond;
  }

  /// Seconds since 1970 with a fraction, the format of stored replays.
  static constexpr double ToDouble(DateTime date) { return (date - javaStartDate).TotalSeconds(); }
  /// Rounds to the nearest millisecond. Throws ArgumentError for NaN and OverflowError outside the range.
  static DateTime FromDouble(double seconds);

  // --- durations as texts ---
  // Functions that take seconds round to whole milliseconds. They throw ArgumentError for NaN and OverflowError outside
  // the range.

  /// Shows the two largest units: 1d2h, 3h5m, 4m20s, 45s, or 0.
  static std::string GetPrettyStringForTime(TimeSpan span);
  static std::string GetPrettyStringForSeconds(double seconds);

  /// A number and its unit: 36 hours give 1 day.
  struct Parts {
    std::string number;
    const char* unit;
  };
  static Parts GetStringPartsForTime(TimeSpan span);
  /// Starts the next unit only at two: 36 hours stay 36 hrs.
  static Parts GetStringPartsForTimeRolldown(TimeSpan span);

  // Localised texts for a time in the past, a time in the future, and a duration.
  static std::string GetStringForPastTime(TimeSpan span);
  static std::string GetStringForFutureTime(TimeSpan span);
  static std::string GetPrettyLongStringForSeconds(double seconds);

  /// The next and the last time at which this hour of the weekday starts. A current hour counts as past.
  static DateTime GetNextDateForDayOfWeek(DateTime now, DayOfWeek day, std::int32_t hour);
  static DateTime GetLastDateForDayOfWeek(DateTime now, DayOfWeek day, std::int32_t hour);
};

}  // namespace corvane
