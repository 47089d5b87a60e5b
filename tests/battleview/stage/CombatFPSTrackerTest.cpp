/*
 * Feeds the tracker with made-up times instead of a real clock, so the frame rates it reports can
 * be calculated exactly.
 */
#include "battleview/stage/CombatFPSTracker.h"

#include <gtest/gtest.h>

namespace corvane {
namespace {

TEST(CombatFPSTracker, MeasuresTheLatestFramesAndTheBestRate) {
  CombatFPSTracker tracker;
  CombatFPSTracker::Clock::time_point now;
  const auto frames = [&](int count, int milliseconds) {
    for (int i = 0; i < count; ++i) tracker.Update(now += std::chrono::milliseconds(milliseconds));
  };
  frames(3, 1);  // tracking has not begun yet
  EXPECT_EQ(tracker.maxFPS(), 0);
  tracker.ResumeTracking(now);
  frames(31, 20);
  frames(1, 100);
  EXPECT_NEAR(tracker.minFPS(), 10, 0.01);
  // The average is taken over the rates and not over the time: (31 * 50 + 10) / 32 = 48.75,
  // whereas 32 frames in 0.72 seconds would give 44.4.
  EXPECT_NEAR(tracker.runningAverage(), (31 * 50 + 10) / 32.0, 0.01);
  EXPECT_NEAR(tracker.maxFPS(), 50, 0.01);
  // A frame without duration has no finite rate and must not raise the maximum. The next 32 frames
  // then push the older ones out of the window, while the best rate of 50 is kept.
  frames(1, 0);
  frames(32, 40);
  EXPECT_NEAR(tracker.minFPS(), 25, 0.01);
  EXPECT_NEAR(tracker.runningAverage(), 25, 0.01);
  EXPECT_NEAR(tracker.maxFPS(), 50, 0.01);

  tracker.StopTracking();
  // If it were counted, this pause of five seconds would lower the minimum to 0.2.
  frames(1, 5000);
  tracker.ResumeTracking(now);
  frames(1, 40);
  EXPECT_NEAR(tracker.minFPS(), 25, 0.01);
}

}  // namespace
}  // namespace corvane
