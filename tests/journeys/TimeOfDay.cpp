#include <gtest/gtest.h>

#include "support/Weekday.h"

namespace corvane {
namespace {

/// Starts each test between 12:00 and 15:00 UTC on a Saturday, so that it sees the same events whenever it runs. No new
/// day begins unexpectedly, and the simulated players, who play every six hours, change no scores.
struct StartOnSaturday : testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override {
    const DateTime now = Clock::UtcNow();
    if (now.Weekday() != DayOfWeek::Saturday || now.Hour() < 12 || now.Hour() >= 15) SkipTo(DayOfWeek::Saturday);
  }
};
const bool startsOnSaturday = (testing::UnitTest::GetInstance()->listeners().Append(new StartOnSaturday), true);

}  // namespace
}  // namespace corvane
