#pragma once

#include <string>
#include <vector>

#include "protocol/currency.h"

namespace corvane {

struct LeaderboardRewardTableEntry {
  std::int32_t threshold = 0;  ///< score required for the reward
  std::vector<QxCurrency_Pair> rewards;
};

/// The rewards of a leaderboard by score.
class LeaderboardRewardTable {
 public:
  /// Reads the table from the game data. Reports unknown tables and returns an empty one.
  static LeaderboardRewardTable getTable(const std::string& tableID);

  const LeaderboardRewardTableEntry& getRewardByIndex(std::size_t index) const { return rewardEntries.at(index); }
  /// With `above`, returns the last reward whose threshold is not above the score, otherwise the first one whose
  /// threshold is not below it. Null if there is none.
  const LeaderboardRewardTableEntry* getRewardByThreshold(int score, bool above) const;

  std::vector<LeaderboardRewardTableEntry> rewardEntries;  ///< in the order of the game data
};

}  // namespace corvane
