/*
 * Copies a reward table from the current game data and searches its entries by score, in file
 * order.
 */
#include "gamedata/LeaderboardRewardTable.h"

#include "gamedata/GameData.h"
#include "gamedata/RewardTexts.h"

namespace corvane {

LeaderboardRewardTable LeaderboardRewardTable::getTable(const std::string& tableID) {
  LeaderboardRewardTable table;
  for (const Row row : GameData::Current().leaderboardRewardTables[tableID])
    table.rewardEntries.push_back(
        {row.GetOr("threshold", -1), getCurrencyRewardsFromString(row.GetOr("rewardItems", ""))});
  return table;
}

const LeaderboardRewardTableEntry* LeaderboardRewardTable::getRewardByThreshold(int score, bool above) const {
  const LeaderboardRewardTableEntry* reached = nullptr;
  // With thresholds 10, 50 and 100, a score of 60 gives the entry of 50 with `above` and that of
  // 100 without.
  for (const LeaderboardRewardTableEntry& entry : rewardEntries) {
    if (!above && entry.threshold >= score) return &entry;
    if (above && entry.threshold <= score) reached = &entry;
  }
  return reached;
}

}  // namespace corvane
