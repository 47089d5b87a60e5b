/*
 * Answers questions about boss raids from the game data tables: what a bounty pays, what a
 * leaderboard place pays and what it costs to cut a rest short. One constant list ties each reward
 * currency to its column names, and both the currency look-up and the leaderboard rewards walk it.
 * No state is kept between calls.
 */
#include "gamedata/RaidLookups.h"

#include <cmath>

#include "foundation/Numbers.h"
#include "gamedata/GameData.h"
#include "protocol/EnumNames.h"

namespace corvane {
namespace {

// The order here is also the order of the leaderboard rewards.
constexpr struct {
  std::string_view prefix, currency;
  const char *points, *factor;  // columns for places on the leaderboard and for the boss
} feathers[] = {
    {"skill", "corvane_raid_skill", "skillPoints", "leaderboardMult"},
    {"greaterSkill", "corvane_raid_skill_medium", "greaterSkillPoints", "greaterLeaderboardMult"},
    {"ultimateSkill", "corvane_raid_skill_large", "ultimateSkillPoints", "ultimateLeaderboardMult"},
    {"", "corvane_raid_skill_tribute", "tributeSkillPoints", "tributeLeaderboardMult"},
};

}  // namespace

std::string_view CurrencyOfBountyReward(std::string_view infoPrefix) {
  // An empty prefix would equal that of the last entry, so it is refused and gives an empty
  // result.
  for (const auto& its : feathers)
    if (!infoPrefix.empty() && its.prefix == infoPrefix) return its.currency;
  return {};
}

BountyReward GetRewardsForBounty(const GameData& data, std::string_view infoPrefix, QxCorvaneRaid_BountyQuality quality,
                                 std::size_t nConstraintsChecked, std::size_t nConstraints) {
  const Row row = data.corvaneRaidBountyData.Find(convertToString(quality));
  if (!row) return {};
  // For "skill" with 2 of 3 constraints this reads skillReq2 and skillReq3.
  const std::string column = std::string(infoPrefix) + "Req";
  BountyReward reward;
  reward.val = row.GetOr(column + std::to_string(nConstraintsChecked), 0.0f);
  reward.max = row.GetOr(column + std::to_string(nConstraints), reward.val);
  return reward;
}

std::vector<QxCurrency_Pair> GetLeaderboardRewardsForRank(const GameData& data, std::int32_t rank,
                                                          std::string_view raidID) {
  std::vector<QxCurrency_Pair> rewards;
  const Row boss = data.corvaneRaidData.Find(raidID);
  // The first band whose rankMax reaches the rank wins, so rows must be sorted by ascending
  // rankMax. With 1, 10 and 100, rank 7 gets the second band. A rank beyond the last band gets
  // nothing.
  for (const Row band : data.corvaneRaidLeaderboardData) {
    if (band.GetOr("rankMax", 0) < rank) continue;
    for (const auto& its : feathers) {
      // An unknown raid leaves the amounts unscaled.
      const float factor = boss ? boss.GetOr(its.factor, 1.0f) : 1.0f;
      // Fractions round up in the player's favour: 5 points times 1.5 give 8.
      const std::int32_t amount = TruncateToInt32(std::ceil(factor * static_cast<float>(band.GetOr(its.points, 0))));
      if (amount <= 0) continue;
      QxCurrency_Pair& pair = rewards.emplace_back();
      pair.currencyKey = its.currency;
      pair.currencyAmount = amount;
    }
    break;
  }
  return rewards;
}

std::int32_t GetSpeedUpCostForTimeRemaining(const GameData& data, TimeSpan timeRemaining) {
  const auto tunable = [&](const char* name, std::int32_t otherwise) {
    return data.gameDefs.GetOr(std::string("corvane_raid_bounty_return_") + name, otherwise);
  };
  const double minutes = timeRemaining.TotalMinutes();
  if (minutes <= tunable("free_threshold_minutes", -1)) return 0;
  // At least 1, so that the division below cannot be by zero.
  const auto unit = static_cast<float>(std::max(tunable("time_unit_minutes", 1), 1));
  // A chunk that has begun costs the full price: 61 minutes in units of 30 are 3 chunks.
  const double chunks = std::ceil(static_cast<float>(minutes) / unit);
  return TruncateToInt32(chunks * tunable("cost_per_time_chunk", 1));
}

}  // namespace corvane
