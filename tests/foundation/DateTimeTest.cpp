/*
 * Checks dates at the edges of the calendar, such as a leap day and the first and last tick, and
 * the conversion to local time. The zone test changes the process-wide TZ variable and puts the
 * old value back at its end.
 */
#include "foundation/DateTime.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>

#include "foundation/Errors.h"
#include "foundation/LocalTime.h"

namespace corvane {
namespace {

TEST(DateTime, HasTheCalendarPartsItWasMadeFrom) {
  const DateTime date = DateTime::FromDate(2024, 2, 29, 23, 59, 58);
  EXPECT_EQ(date.Year(), 2024);
  EXPECT_EQ(date.Month(), 2);
  EXPECT_EQ(date.Day(), 29);
  EXPECT_EQ(date.Hour(), 23);
  EXPECT_EQ(date.Second(), 58);
  EXPECT_EQ(date.Weekday(), DayOfWeek::Thursday);
  EXPECT_EQ((date + TimeSpan::FromSeconds(2)).Month(), 3);
  EXPECT_EQ(DateTime{}.Year(), 1);
  EXPECT_EQ(DateTime{}.Weekday(), DayOfWeek::Monday);
}

TEST(DateTime, RefusesDatesOutsideTheCalendar) {
  EXPECT_THROW(DateTime::FromDate(2023, 2, 29), OverflowError);
  EXPECT_THROW(DateTime{DateTime::MaxTicks} + TimeSpan{1}, OverflowError);
  EXPECT_THROW(DateTime{} - TimeSpan{1}, OverflowError);
}

TEST(DateTime, ConvertsToThePlayersTimeZone) {
  const char* before = std::getenv("TZ");
  // Copied, because setenv may invalidate the pointer that getenv returned.
  const std::string zone = before ? before : "";
  // POSIX counts offsets westward, so CET-1 is one hour ahead of UTC; summer time adds a second
  // hour, which turns 10:00 in July into 12:00.
  setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
  tzset();
  EXPECT_EQ(LocalTime(DateTime::FromDate(2024, 1, 31, 23)), DateTime::FromDate(2024, 2, 1));
  EXPECT_EQ(LocalTime(DateTime::FromDate(2024, 7, 1, 10)), DateTime::FromDate(2024, 7, 1, 12));
  // Adding the hour would pass the last tick, so the result stays at the limit instead of
  // throwing.
  EXPECT_EQ(LocalTime({DateTime::MaxTicks}), DateTime{DateTime::MaxTicks});
  before ? setenv("TZ", zone.c_str(), 1) : unsetenv("TZ");
  tzset();
}

}  // namespace
}  // namespace corvane
