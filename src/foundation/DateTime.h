#pragma once

#include <compare>
#include <cstdint>
#include <functional>

namespace corvane {

/// A duration in ticks of 100 ns.
struct TimeSpan {
  static constexpr std::int64_t TicksPerMillisecond = 10'000;
  static constexpr std::int64_t TicksPerSecond = 10'000'000;

  std::int64_t ticks = 0;

  static constexpr TimeSpan FromMilliseconds(std::int64_t n) { return {n * TicksPerMillisecond}; }
  static constexpr TimeSpan FromSeconds(std::int64_t n) { return {n * TicksPerSecond}; }
  static constexpr TimeSpan FromMinutes(std::int64_t n) { return FromSeconds(n * 60); }
  static constexpr TimeSpan FromHours(std::int64_t n) { return FromSeconds(n * 3600); }
  static constexpr TimeSpan FromDays(std::int64_t n) { return FromSeconds(n * 86400); }

  /// The parts that a clock shows: 90061 s are 1 day, 1 hour, 1 minute and 1 second.
  constexpr std::int32_t Days() const { return static_cast<std::int32_t>(ticks / (86400 * TicksPerSecond)); }
  constexpr std::int32_t Hours() const { return static_cast<std::int32_t>(ticks / (3600 * TicksPerSecond) % 24); }
  constexpr std::int32_t Minutes() const { return static_cast<std::int32_t>(ticks / (60 * TicksPerSecond) % 60); }
  constexpr std::int32_t Seconds() const { return static_cast<std::int32_t>(ticks / TicksPerSecond % 60); }

  /// The whole duration in one unit.
  constexpr double TotalSeconds() const { return static_cast<double>(ticks) / TicksPerSecond; }
  constexpr double TotalMinutes() const { return TotalSeconds() / 60; }
  constexpr double TotalHours() const { return TotalSeconds() / 3600; }
  constexpr double TotalDays() const { return TotalSeconds() / 86400; }

  constexpr auto operator<=>(const TimeSpan&) const = default;
  constexpr TimeSpan operator-() const { return {-ticks}; }
  constexpr TimeSpan operator+(TimeSpan o) const { return {ticks + o.ticks}; }
  constexpr TimeSpan operator-(TimeSpan o) const { return {ticks - o.ticks}; }
};

/// Messages and stored data use these numbers.
enum class DayOfWeek : std::uint8_t { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };

/// A point in time in UTC, in ticks of 100 ns since the start of year 1. The default is year 1 and means "not set".
struct DateTime {
  std::int64_t ticks = 0;

  static constexpr std::int64_t MaxTicks = 3'155'378'975'999'999'999;  ///< end of year 9999

  /// Throws OverflowError if the date does not exist.
  static DateTime FromDate(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);

  constexpr bool IsSet() const { return ticks != 0; }

  int Year() const;
  int Month() const;  ///< 1 to 12
  int Day() const;    ///< 1 to 31
  constexpr int Hour() const { return TimeOfDay().Hours(); }
  constexpr int Minute() const { return TimeOfDay().Minutes(); }
  constexpr int Second() const { return TimeOfDay().Seconds(); }
  constexpr DayOfWeek Weekday() const {
    return static_cast<DayOfWeek>((ticks / (86400 * TimeSpan::TicksPerSecond) + 1) % 7);
  }
  constexpr TimeSpan TimeOfDay() const { return {ticks % (86400 * TimeSpan::TicksPerSecond)}; }
  constexpr DateTime Date() const { return {ticks - TimeOfDay().ticks}; }  ///< midnight of the same day

  constexpr auto operator<=>(const DateTime&) const = default;
  constexpr TimeSpan operator-(DateTime o) const { return {ticks - o.ticks}; }
  /// Throws OverflowError outside the years 1 to 9999.
  DateTime operator+(TimeSpan span) const;
  DateTime operator-(TimeSpan span) const { return *this + -span; }
};

}  // namespace corvane

template <>
struct std::hash<corvane::DateTime> {
  std::size_t operator()(const corvane::DateTime& d) const noexcept { return std::hash<std::int64_t>{}(d.ticks); }
};
