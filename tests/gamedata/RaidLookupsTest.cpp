/*
 * Checks the prices and rewards of raids. These lookups take the game data as an argument, so the
 * tests hold several data sets side by side and install none as current. Settings, rows and
 * columns that are absent have defined results, which are checked next to the regular ones.
 */
#include "gamedata/RaidLookups.h"

#include <gtest/gtest.h>

#include "support/SmallGameData.h"

namespace corvane {
namespace {

TEST(RaidLookups, RecallingHeroesCostsByRemainingTime) {
  const auto data = SmallGameData({{"game_defs", R"({"corvane_raid_bounty_return_free_threshold_minutes": 5,
    "corvane_raid_bounty_return_time_unit_minutes": 10, "corvane_raid_bounty_return_cost_per_time_chunk": 7})"}});
  // Five minutes or less are free. Above that the whole time counts in begun units of ten minutes:
  // 1260 seconds are 21 minutes, so 3 units at 7 cost 21.
  for (const auto& [seconds, price] : {std::pair{300, 0}, {330, 7}, {1260, 21}})
    EXPECT_EQ(GetSpeedUpCostForTimeRemaining(*data, TimeSpan::FromSeconds(seconds)), price) << seconds;
  // Without settings, each begun minute costs 1, so 181 seconds cost 4.
  const auto plain = SmallGameData({});
  for (const auto& [seconds, price] : {std::pair{0, 0}, {12, 1}, {180, 3}, {181, 4}})
    EXPECT_EQ(GetSpeedUpCostForTimeRemaining(*plain, TimeSpan::FromSeconds(seconds)), price) << seconds;
  // A unit of zero minutes cannot be divided by; the price is the same as with one-minute units.
  const auto odd = SmallGameData({{"game_defs", R"({"corvane_raid_bounty_return_time_unit_minutes": 0})"}});
  EXPECT_EQ(GetSpeedUpCostForTimeRemaining(*odd, TimeSpan::FromMinutes(3)), 3);
}

TEST(RaidLookups, BountiesPayMoreForEachConstraintThatIsMet) {
  const auto data = SmallGameData({{"corvaneraid_bounty_data", "quality,skillReq1,skillReq3\nFine,4,12"}});
  const auto of = [&](std::size_t met, std::size_t all) {
    const BountyReward reward = GetRewardsForBounty(*data, "skill", QxCorvaneRaid_BountyQuality::Fine, met, all);
    return std::pair(reward.val, reward.max);
  };
  EXPECT_EQ(of(1, 3), std::pair(4.0f, 12.0f));
  // There is no column for two constraints, so the maximum is 4, the same as the value for one.
  EXPECT_EQ(of(1, 2), std::pair(4.0f, 4.0f)) << "values missing in the table";
  EXPECT_EQ(of(0, 3), std::pair(0.0f, 12.0f));
  EXPECT_EQ(GetRewardsForBounty(*data, "skill", QxCorvaneRaid_BountyQuality::Epic, 1, 3).max, 0);
}

TEST(RaidLookups, LeaderboardRewardsDependOnTheRank) {
  const auto data =
      SmallGameData({{"corvaneraid_data", "raidId,leaderboardMult\nb7,1.5"},
                     {"corvaneraid_leaderboard",
                      "rowID,rankMin,rankMax,skillPoints,greaterSkillPoints,tributeSkillPoints\na,1,1,9,3,1\n"
                      "b,2,3,5,2,0\nc,4,10,1,0,0"}});
  const auto at = [&](std::int32_t rank) {
    std::string text;
    // Cutting the first 13 characters of each currency key keeps the expected texts short.
    for (const QxCurrency_Pair& pair : GetLeaderboardRewardsForRank(*data, rank, "b7"))
      text += pair.currencyKey.substr(13) + '=' + std::to_string(pair.currencyAmount) + ' ';
    return text;
  };
  // Only the plain points are multiplied: 9 * 1.5 = 13.5 is rounded to 14, while 3 and 1 stay. For
  // rank 3, 7.5 becomes 8 and the tribute of 0 is left out.
  EXPECT_EQ(at(1), "skill=14 skill_medium=3 skill_tribute=1 ");
  EXPECT_EQ(at(3), "skill=8 skill_medium=2 ");
  // Both ends of a range belong to it, and the last one ends at 10.
  EXPECT_EQ(at(11), "");
}

}  // namespace
}  // namespace corvane
