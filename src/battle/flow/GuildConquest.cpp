/*
 * Fires an event for each reward threshold that the conquest points of a battle carry the guild
 * past.
 */
#include "battle/flow/GuildConquest.h"

#include "gamedata/LeaderboardRewardTable.h"

namespace corvane {

void GuildConquest::TellThresholds(const std::vector<QxCurrency_Pair>& awarded) const {
  if (score == -1) return;
  std::int64_t points = 0;
  for (const QxCurrency_Pair& pair : awarded)
    if (pair.currencyKey == "conquest_points") points += pair.currencyAmount;
  if (points < 1) return;

  const auto entries = LeaderboardRewardTable::getTable(rewardTableID).rewardEntries;
  // Reaching a threshold exactly counts: a score of 90 plus 20 points passes 100 and 110, but not
  // 90 again.
  for (std::size_t i = 0; i < entries.size(); ++i)
    if (score < entries[i].threshold && entries[i].threshold <= score + points)
      EventManager::Fire(GuildConquestThresholdReached(static_cast<std::int32_t>(i) + 1, i + 1 == entries.size()));
}

}  // namespace corvane
