#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/EventManager.h"

namespace corvane {

class QxCurrency_Pair;

/// The player's points have brought the guild past a threshold, which its members are told.
struct GuildConquestThresholdReached : EventManagerEvent {
  GuildConquestThresholdReached(std::int32_t entry, bool isLast) : entry(entry), isLast(isLast) {}
  std::int32_t entry;  ///< from 1
  bool isLast;         ///< everybody is told
};

/// Where the player's guild stood in the conquest before a battle.
struct GuildConquest {
  std::int64_t score = -1;    ///< -1: no guild, or not known
  std::string rewardTableID;  ///< of its leaderboard

  /// Fires an event for each threshold that the award leads past.
  void TellThresholds(const std::vector<QxCurrency_Pair>& awarded) const;
};

}  // namespace corvane
