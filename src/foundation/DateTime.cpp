/*
 * Converts between ticks and calendar dates with the calendar of `std::chrono`, shifting between
 * year 1 and the 1970 epoch that it uses. Results outside the supported years throw instead of
 * wrapping.
 */
#include "foundation/DateTime.h"

#include <chrono>

#include "foundation/Errors.h"

namespace corvane {
namespace {

using Days = std::chrono::days;
constexpr std::int64_t UnixEpochTicks = 621'355'968'000'000'000;
constexpr std::int64_t TicksPerDay = 86400 * TimeSpan::TicksPerSecond;

std::chrono::year_month_day Calendar(std::int64_t ticks) {
  // Division truncates towards zero, so times before 1970 with a remainder need one day less. One
  // tick before the epoch divides to 0, and the correction makes it day -1, 31 December 1969.
  return std::chrono::sys_days{
      Days{(ticks - UnixEpochTicks) / TicksPerDay - ((ticks - UnixEpochTicks) % TicksPerDay < 0)}};
}

}  // namespace

DateTime DateTime::FromDate(int year, int month, int day, int hour, int minute, int second) {
  const std::chrono::year_month_day date{std::chrono::year{year}, std::chrono::month{static_cast<unsigned>(month)},
                                         std::chrono::day{static_cast<unsigned>(day)}};
  // `date.ok()` knows the lengths of months and leap years, so 30 February is refused here.
  if (year < 1 || year > 9999 || !date.ok() || hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 ||
      second > 59)
    throw OverflowError("Invalid date or time.");
  const std::int64_t days = std::chrono::sys_days{date}.time_since_epoch().count();
  return {UnixEpochTicks + days * TicksPerDay + (hour * 3600 + minute * 60 + second) * TimeSpan::TicksPerSecond};
}

int DateTime::Year() const { return static_cast<int>(Calendar(ticks).year()); }
int DateTime::Month() const { return static_cast<int>(static_cast<unsigned>(Calendar(ticks).month())); }
int DateTime::Day() const { return static_cast<int>(static_cast<unsigned>(Calendar(ticks).day())); }

DateTime DateTime::operator+(TimeSpan span) const {
  std::int64_t sum = 0;
  // The overflow test must come first, because a wrapped sum could fall into the valid range.
  // Subtracting a span also ends up here.
  if (__builtin_add_overflow(ticks, span.ticks, &sum) || sum < 0 || sum > MaxTicks)
    throw OverflowError("The date is outside the years 1 to 9999.");
  return {sum};
}

}  // namespace corvane
