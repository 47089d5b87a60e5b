#include "foundation/DateTime.h"

#include <gtest/gtest.h>

#include "foundation/Errors.h"

namespace corvane {
namespace {

TEST(DateTime, CalendarPartsAreThoseItWasMadeFrom) {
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

TEST(DateTime, LeavesNoDateOutsideTheCalendar) {
  EXPECT_THROW(DateTime::FromDate(2023, 2, 29), OverflowError);
  EXPECT_THROW(DateTime{DateTime::MaxTicks} + TimeSpan{1}, OverflowError);
  EXPECT_THROW(DateTime{} - TimeSpan{1}, OverflowError);
}

}  // namespace
}  // namespace corvane
