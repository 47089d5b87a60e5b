#pragma once

#include <cstdint>
#include <vector>

#include "features/leaderboards/GenericEventLeaderboardContentCell.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenDialogController.h"

namespace corvane {

/// Ranks of a leaderboard with the same rewards.
struct LeaderboardRewardInfo {
  std::int32_t min = 0, max = 0;
  std::vector<RewardItem> rewards;
};

/// "LeaderboardRewardTiers": the rewards for the ranks of a leaderboard.
class LeaderboardRewardDialogController final
    : public ScreenDialogController,
      public ItemsOf<GenericEventLeaderboardContentCell, LeaderboardRewardInfo> {
 public:
  void Bind(engine::Binding& bind) override;
  void SetBands(std::vector<LeaderboardRewardInfo> bands) { ShowItems(*list_, std::move(bands)); }

 private:
  void Show(GenericEventLeaderboardContentCell& cell, const LeaderboardRewardInfo& band) override;

  engine::Ref<ScrollViewContentController> list_;
};

}  // namespace corvane
