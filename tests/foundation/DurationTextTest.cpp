/*
 * Checks how durations become short texts, how those texts are translated, and how the nearest
 * weekday at a given hour is found. Most expectations are the built-in English texts, which hold
 * while no localization service is registered. The language test registers one globally and must
 * remove it again.
 */
#include <gtest/gtest.h>

#include "foundation/Errors.h"
#include "foundation/LocalizationService.h"
#include "foundation/TimeTools.h"

namespace corvane {
namespace {

TEST(DurationText, ShowsTheTwoLargestUnits) {
  // The second unit shown is the one directly below the first, and it is left out when zero: 93784
  // s is 1d 2h 3m 4s and gives "1d2h", while 3640 s is 1h 0m 40s and gives "1h". Fractions round
  // to whole seconds, and negative durations count as zero.
  const std::pair<double, const char*> cases[] = {
      {0, "0"},      {59.4, "59s"}, {61, "1m1s"},    {3600, "1h"}, {3640, "1h"},   {3661, "1h1m"},
      {86400, "1d"}, {86700, "1d"}, {93784, "1d2h"}, {-30, "0"},   {0.9999, "1s"},
  };
  for (const auto& [seconds, text] : cases) EXPECT_EQ(TimeTools::GetPrettyStringForSeconds(seconds), text) << seconds;
  EXPECT_THROW(TimeTools::GetPrettyStringForSeconds(std::nan("")), ArgumentError);
  EXPECT_THROW(TimeTools::GetPrettyStringForSeconds(INFINITY), OverflowError);
}

TEST(DurationText, SplitsIntoNumberAndUnit) {
  const std::tuple<int, const char*, const char*> cases[] = {
      {-300, "<1 min", "<1 min"},      {30, "<1 min", "<1 min"},     {90, "1 min", "1 min"},
      {150, "2 mins", "2 mins"},       {90 * 60, "1 hr", "90 mins"}, {36 * 3600, "1 day", "36 hrs"},
      {2 * 86400, "2 days", "2 days"},
  };
  // Both variants cut off the remainder, so 150 s is "2 mins". They differ below two of a unit:
  // the rolldown stays with the smaller one, so 36 hours are "36 hrs" instead of "1 day".
  for (const auto& [seconds, fine, rolled] : cases) {
    const auto text = [](const TimeTools::Parts& parts) { return parts.number + ' ' + parts.unit; };
    EXPECT_EQ(text(TimeTools::GetStringPartsForTime(TimeSpan::FromSeconds(seconds))), fine);
    EXPECT_EQ(text(TimeTools::GetStringPartsForTimeRolldown(TimeSpan::FromSeconds(seconds))), rolled);
  }
}

TEST(DurationText, UsesThePlayersLanguage) {
  auto service = std::make_shared<LocalizationService>();
  service->AddLang("default", [] {
    TextTable texts;
    texts.Add("past_time", "vor {0} {1}");
    texts.Add("future_time", "in {0} {1}");
    texts.Add("unit_hr", "Stunde");
    texts.Add("unit_days", "Tagen");
    texts.Add("label_mins", "{0} minutes");
    // The first piece goes between the two parts and the others follow their numbers, so 93784 s
    // becomes "1" + " T" + " " + "2" + " Std".
    texts.Add("duration_units", " | T| Std| Min| Sek");
    return texts;
  });
  Services::Set(service);
  EXPECT_EQ(TimeTools::GetStringForPastTime(TimeSpan::FromMinutes(90)), "vor 1 Stunde");
  EXPECT_EQ(TimeTools::GetStringForFutureTime(TimeSpan::FromDays(3)), "in 3 Tagen");
  EXPECT_EQ(TimeTools::GetPrettyLongStringForSeconds(90 * 60), "90 minutes");
  EXPECT_EQ(TimeTools::GetPrettyStringForSeconds(93784), "1 T 2 Std");
  // Left registered, the service would give German units to later tests in the same process.
  Services::Delete<LocalizationService>();
}

TEST(DurationText, FindsTheNextAndLastWeekdayAtAnHour) {
  struct Case {
    int hour, minute;
    DayOfWeek day;
    int next, last;  // days of January 2024; the 8th is a Monday
  };
  // The next date lies strictly after now, while the last one may be now itself: on Monday the 8th
  // at 10:00 sharp, next is the 15th and last is the 8th.
  const Case cases[] = {
      {9, 59, DayOfWeek::Monday, 8, 1}, {10, 0, DayOfWeek::Monday, 15, 8}, {10, 30, DayOfWeek::Monday, 15, 8},
      {9, 0, DayOfWeek::Tuesday, 9, 2}, {9, 0, DayOfWeek::Sunday, 14, 7},
  };
  for (const Case& c : cases) {
    const DateTime now = DateTime::FromDate(2024, 1, 8, c.hour, c.minute);
    EXPECT_EQ(TimeTools::GetNextDateForDayOfWeek(now, c.day, 10), DateTime::FromDate(2024, 1, c.next, 10));
    EXPECT_EQ(TimeTools::GetLastDateForDayOfWeek(now, c.day, 10), DateTime::FromDate(2024, 1, c.last, 10));
  }
}

}  // namespace
}  // namespace corvane
