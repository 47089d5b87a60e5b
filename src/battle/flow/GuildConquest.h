#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/EventManager.h"

namespace corvane {

class QxCurrency_Pair;

/// Fired when the player's points bring the guild past a threshold. The guild's members are informed.
struct GuildConquestThresholdReached : EventManagerEvent {
  GuildConquestThresholdReached(std::int32_t entry, bool isLast) : entry(entry), isLast(isLast) {}
  std::int32_t entry;  ///< number of the threshold, starting at 1
  bool isLast;         ///< if true, all players are informed
};

/// The progress of the player's guild in the conquest before a battle.
struct GuildConquest {
  std::int64_t score = -1;    ///< -1 without a guild or if unknown
  std::string rewardTableID;  ///< rewards of its leaderboard

  /// Fires an event for each threshold that the award passes.
  void TellThresholds(const std::vector<QxCurrency_Pair>& awarded) const;
};

}  // namespace corvane
