#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "protocol/reward.h"

namespace corvane {

class ExploreRegion;

/// The player's actions for rifts. They do not depend on any screen.
struct Exploration {
  using Region = std::shared_ptr<ExploreRegion>;

  /// Lets the player choose heroes and starts the exploration.
  static void Begin(const Region& region);

  /// Asks for confirmation and stops the exploration. Always calls one of the callbacks, unless there is no
  /// exploration.
  static void StopExplore(const Region& region, std::function<void()> onStopped = nullptr,
                          std::function<void()> onCancelledStop = nullptr);

  /// Asks whether to pay and finishes the exploration. The server reports the result separately.
  static void SpeedUpRegion(const Region& region, std::function<void(bool spedUp)> onSpedUp = nullptr);
  static bool IsSpeedUpFree(const ExploreRegion& region);

  using ExploreRewardsCallback = std::function<void(const QxReward_RewardDefinition& initialRewards,
                                                    const std::vector<QxReward_RewardDefinition>& nodeRewards)>;
  /// Only calls back after success.
  static void ClaimRewards(const Region& region, ExploreRewardsCallback callback);
};

}  // namespace corvane
