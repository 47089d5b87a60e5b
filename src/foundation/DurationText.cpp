/*
 * Turns durations into short texts and finds the dates of a weekday around a given time. A
 * duration becomes either a compact text of at most two neighbouring units, or one number with one
 * unit that is put into a localized sentence. Seconds are first rounded to whole milliseconds. The
 * unit names double as parts of localization keys, so changing one also changes the keys that are
 * looked up.
 */
#include "foundation/Errors.h"
#include "foundation/LocalizationService.h"
#include "foundation/Localized.h"
#include "foundation/TextTools.h"
#include "foundation/TimeTools.h"

namespace corvane {
namespace {

TimeSpan FromSeconds(double seconds) {
  // NaN would pass the limit check below, because comparisons with it are false. Infinity fails
  // that check and gives OverflowError.
  if (std::isnan(seconds)) throw ArgumentError("Cannot make a duration from NaN");
  const double milliseconds = RoundHalfEven(seconds * 1000);
  if (std::abs(milliseconds) > 9.2e14) throw OverflowError("The duration is too long");
  return TimeSpan::FromMilliseconds(static_cast<std::int64_t>(milliseconds));
}

struct Unit {
  double (TimeSpan::*total)() const;
  const char* many;
  const char* one;
};

// Takes the largest unit whose truncated total is at least two. A total of one day or hour counts
// only with `ones`: 25 hours give "1 day" with it and "25 hrs" without.
TimeTools::Parts PartsOf(TimeSpan span, bool ones) {
  constexpr Unit units[] = {{&TimeSpan::TotalDays, "days", "day"},
                            {&TimeSpan::TotalHours, "hrs", "hr"},
                            {&TimeSpan::TotalMinutes, "mins", "min"}};
  for (const Unit& unit : units) {
    const std::int32_t total = TruncateToInt32((span.*unit.total)());
    if (total >= 2) return {std::to_string(total), unit.many};
    // The pointer comparison recognises the row of minutes, which has no smaller unit to fall back
    // to.
    if (total == 1 && (ones || unit.many == units[2].many)) return {"1", unit.one};
  }
  return {"<1", "min"};
}

std::string WithUnit(const std::string& key, const TimeTools::Parts& parts) {
  // The unit is localized first, because its text is an argument of the sentence.
  return Localized(key, {parts.number, Localized(std::string("unit_") + parts.unit, {})});
}

DateTime DateOf(DateTime now, int days, std::int32_t hour) {
  return now.Date() + TimeSpan::FromDays(days) + TimeSpan::FromHours(hour);
}

}  // namespace

std::string TimeTools::GetPrettyStringForTime(TimeSpan span) {
  // The separator of the parts, then the units: "|d|h|m|s".
  auto* texts = Services::Find<LocalizationService>();
  const std::string words = texts ? texts->GetLocalizedString("duration_units", {}) : std::string();
  std::vector<std::string_view> units = SplitAll(words, '|');
  // Also covers a missing service, whose empty text does not give five parts.
  if (units.size() != 5) units = {"", "d", "h", "m", "s"};
  std::string text;
  const auto append = [&](std::int32_t number, std::size_t unit) {
    if (number > 0) ((text += text.empty() ? "" : units[0]) += std::to_string(number)) += units[unit];
  };
  append(span.Days(), 1);
  append(span.Hours(), 2);
  // Minutes are dropped from one day on, seconds from one hour on: 1 day, 1 hour and 1 minute give
  // "1d1h" with the default units.
  if (span.Days() < 1) append(span.Minutes(), 3);
  if (span.Days() < 1 && span.Hours() < 1) append(span.Seconds(), 4);
  return text.empty() ? "0" : text;
}

std::string TimeTools::GetPrettyStringForSeconds(double seconds) {
  return GetPrettyStringForTime(FromSeconds(seconds));
}

TimeTools::Parts TimeTools::GetStringPartsForTime(TimeSpan span) { return PartsOf(span, true); }
TimeTools::Parts TimeTools::GetStringPartsForTimeRolldown(TimeSpan span) { return PartsOf(span, false); }

std::string TimeTools::GetStringForPastTime(TimeSpan span) {
  return WithUnit("past_time", GetStringPartsForTime(span));
}

std::string TimeTools::GetStringForFutureTime(TimeSpan span) {
  return WithUnit("future_time", GetStringPartsForTime(span));
}

std::string TimeTools::GetPrettyLongStringForSeconds(double seconds) {
  const Parts parts = GetStringPartsForTimeRolldown(FromSeconds(seconds));
  // The rolldown never yields a single day or hour, so the keys are label_days, label_hrs,
  // label_mins and label_min.
  return Localized(std::string("label_") + parts.unit, {parts.number});
}

DateTime TimeTools::GetNextDateForDayOfWeek(DateTime now, DayOfWeek day, std::int32_t hour) {
  int days = static_cast<int>(day) - static_cast<int>(now.Weekday());
  // On the day itself, a started hour counts as past: for hour 9, 8:59 gives today and 9:00 gives
  // next week.
  if (days < 0 || (days == 0 && now.Hour() >= hour)) days += 7;
  return DateOf(now, days, hour);
}

DateTime TimeTools::GetLastDateForDayOfWeek(DateTime now, DayOfWeek day, std::int32_t hour) {
  int days = static_cast<int>(day) - static_cast<int>(now.Weekday());
  // The mirror case: for hour 9 on the day itself, 9:00 gives today and 8:59 gives last week.
  if (days > 0 || (days == 0 && now.Hour() < hour)) days -= 7;
  return DateOf(now, days, hour);
}

}  // namespace corvane
