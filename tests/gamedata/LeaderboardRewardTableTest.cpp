/*
 * Loads reward tiers from the current GameData by table name, then picks a tier by score or by
 * index. A score without a fitting tier gives a null pointer, which the helper turns into 0.
 */
#include "gamedata/GameData.h"
#include "gamedata/LeaderboardRewardTable.h"

#include <gtest/gtest.h>

#include "support/SmallGameData.h"

namespace corvane {
namespace {

TEST(LeaderboardRewardTable, FindsTheRewardForAScore) {
  GameData::SetCurrent(SmallGameData({{"leaderboard_reward_table",
                                       "rowID,rewardTableID,threshold,rewardItems\n"
                                       "a,arena,10,5 gold\nb,arena,50,\"10 gold, 1 scroll\"\nc,arena,100,20 gold\n"
                                       "d,open,,5 gold"}}));
  const auto table = LeaderboardRewardTable::getTable("arena");
  const auto tier = [&](int score, bool above) {
    const LeaderboardRewardTableEntry* entry = table.getRewardByThreshold(score, above);
    return entry ? entry->threshold : 0;
  };
  // With true, the highest threshold not above the score is taken, so 60 gives 50; with false, the
  // lowest not below it, so 60 gives 100. An equal score fits both ways.
  for (const auto& [score, above, threshold] :
       {std::tuple{60, true, 50}, {60, false, 100}, {5, true, 0}, {150, false, 0}, {50, true, 50}, {50, false, 50}})
    EXPECT_EQ(tier(score, above), threshold) << score;
  EXPECT_EQ(table.getRewardByIndex(1).rewards.at(1).currencyKey, "scroll");
  // An empty threshold is read as -1.
  EXPECT_EQ(LeaderboardRewardTable::getTable("open").getRewardByIndex(0).threshold, -1);
  EXPECT_TRUE(LeaderboardRewardTable::getTable("none").rewardEntries.empty());
}

}  // namespace
}  // namespace corvane
