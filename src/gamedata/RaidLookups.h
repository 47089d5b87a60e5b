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

// What the tables of boss raids say, for those who hunt and for who keeps the score.

/// The currency in which a reward of bounties is paid out, by the beginning of its columns ("greaterSkill"); empty for
/// one that is none.
std::string_view CurrencyOfBountyReward(std::string_view infoPrefix);

struct BountyReward {
  float val = 0;  ///< for the constraints that are met
  float max = 0;  ///< for all
};
/// Nothing for a quality that there is none of.
BountyReward GetRewardsForBounty(const GameData& data, std::string_view infoPrefix, QxCorvaneRaid_BountyQuality quality,
                                 std::size_t nConstraintsChecked, std::size_t nConstraints);

/// What a place on the board of a boss's hunters brings, from 1.
std::vector<QxCurrency_Pair> GetLeaderboardRewardsForRank(const GameData& data, std::int32_t rank,
                                                          std::string_view raidID);

/// What it costs, in premium currency, to have resting heroes back at once.
std::int32_t GetSpeedUpCostForTimeRemaining(const GameData& data, TimeSpan timeRemaining);

}  // namespace corvane
