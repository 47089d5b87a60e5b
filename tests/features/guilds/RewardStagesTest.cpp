/*
 * Checks how BarOfStage turns one total of points into the fill of each stage's bar.
 */
#include "features/guilds/RewardStages.h"

#include <gtest/gtest.h>

namespace corvane {
namespace {

TEST(RewardStages, BarsFillOneAfterAnother) {
  const std::vector<RewardStage> stages = {{"", 100, {}}, {"", 300, {}}, {"", 600, {}}};
  const struct {
    std::int32_t points;
    // A stage's own points lie at the middle of its bar, which ends halfway to the next stage. For
    // 350 points, the second bar has 0.5 at 300 and runs on to 450, which adds 50 / 150 / 2 = 1/6.
    float bars[3];
  } cases[] = {{-1, {0, 0, 0}},
               {0, {0, 0, 0}},
               {50, {0.25f, 0, 0}},
               {100, {0.5f, 0, 0}},
               {150, {0.75f, 0, 0}},
               {250, {1, 0.25f, 0}},
               {350, {1, 0.5f + 1.0f / 6, 0}},
               {600, {1, 1, 0.5f}},
               {9000, {1, 1, 0.5f}}};
  for (const auto& its : cases)
    for (std::size_t i = 0; i < stages.size(); ++i)
      EXPECT_FLOAT_EQ(BarOfStage(stages, i, its.points), its.bars[i]) << its.points << ", stage " << i + 1;
}

}  // namespace
}  // namespace corvane
