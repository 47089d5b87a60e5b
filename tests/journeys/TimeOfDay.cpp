#include <gtest/gtest.h>

#include "foundation/Clock.h"

namespace corvane {
namespace {

/// Starts each test between 6:00 and 18:00 UTC, so that no new day begins unexpectedly. It would bring new gifts and
/// quests.
struct StartInTheDaytime : testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override {
    const DateTime now = Clock::UtcNow();
    if (now.Hour() < 6) Clock::Skip(now.Date() + TimeSpan::FromHours(6) - now);
    if (now.Hour() >= 18) Clock::Skip(now.Date() + TimeSpan::FromHours(30) - now);
  }
};
const bool startsInTheDaytime = (testing::UnitTest::GetInstance()->listeners().Append(new StartInTheDaytime), true);

}  // namespace
}  // namespace corvane
