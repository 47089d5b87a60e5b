#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/DateTime.h"
#include "protocol/corvaneraids.h"
#include "protocol/currency.h"

namespace corvane {

class GameData;

// Look-ups in the tables of boss raids, shared by client and realm.

/// Returns the currency of a bounty reward from the start of its column names, such as "greaterSkill". Empty for
/// unknown names.
std::string_view CurrencyOfBountyReward(std::string_view infoPrefix);

struct BountyReward {
  float val = 0;  ///< for fulfilled constraints
  float max = 0;  ///< for all constraints
};
/// Returns zeros for unknown qualities.
BountyReward GetRewardsForBounty(const GameData& data, std::string_view infoPrefix, QxCorvaneRaid_BountyQuality quality,
                                 std::size_t nConstraintsChecked, std::size_t nConstraints);

/// Returns the reward for a place on the leaderboard of a boss. Places start at 1.
std::vector<QxCurrency_Pair> GetLeaderboardRewardsForRank(const GameData& data, std::int32_t rank,
                                                          std::string_view raidID);

/// Returns the price in premium currency for ending the heroes' rest.
std::int32_t GetSpeedUpCostForTimeRemaining(const GameData& data, TimeSpan timeRemaining);

}  // namespace corvane
