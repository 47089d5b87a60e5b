#pragma once

#include <string>
#include <vector>

#include "protocol/currency.h"

namespace corvane {

struct LeaderboardRewardTableEntry {
  std::int32_t threshold = 0;  ///< the score that it needs
  std::vector<QxCurrency_Pair> rewards;
};

/// What the players of a leaderboard get, by their scores.
class LeaderboardRewardTable {
 public:
  /// Made of the game data when it is asked for. An unknown one is reported and empty.
  static LeaderboardRewardTable getTable(const std::string& tableID);

  const LeaderboardRewardTableEntry& getRewardByIndex(std::size_t index) const { return rewardEntries.at(index); }
  /// The last one that the score reaches; or else, above it, the first that it does not pass. Null when there is none.
  const LeaderboardRewardTableEntry* getRewardByThreshold(int score, bool above) const;

  std::vector<LeaderboardRewardTableEntry> rewardEntries;  ///< in the order of the game data
};

}  // namespace corvane
