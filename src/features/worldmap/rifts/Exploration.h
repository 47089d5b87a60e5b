#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "protocol/reward.h"

namespace corvane {

class ExploreRegion;

/// What the player decides about a rift, from any screen. None of it needs that screen to live on.
struct Exploration {
  using Region = std::shared_ptr<ExploreRegion>;

  /// The player chooses heroes, and off they go.
  static void Begin(const Region& region);

  /// Asks first whether they shall come back. One of the two is called in any case, unless nobody explores it.
  static void StopExplore(const Region& region, std::function<void()> onStopped = nullptr,
                          std::function<void()> onCancelledStop = nullptr);

  /// Asks first whether the player pays. The region is explored when the server says so.
  static void SpeedUpRegion(const Region& region, std::function<void(bool spedUp)> onSpedUp = nullptr);
  static bool IsSpeedUpFree(const ExploreRegion& region);

  using ExploreRewardsCallback = std::function<void(const QxReward_RewardDefinition& initialRewards,
                                                    const std::vector<QxReward_RewardDefinition>& nodeRewards)>;
  /// Calls back only when the player got them.
  static void ClaimRewards(const Region& region, ExploreRewardsCallback callback);
};

}  // namespace corvane
