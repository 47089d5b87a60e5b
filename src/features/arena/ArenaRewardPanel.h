#pragma once

#include <vector>

#include "features/leaderboards/LeaderboardRewardDialogController.h"

namespace corvane {

class LeaderboardDataSource;

/// A range of ranks with the same season rewards.
class ArenaRewardContentCell final : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void setInfo(const LeaderboardRewardInfo& band);

 private:
  engine::Ref<engine::Text> titleText_;
  std::vector<engine::Ref<RewardItemVis>> rewardItemPanels_;
};

/// Lists the season rewards of all ranks.
class ArenaRewardPanel final : public engine::Component, public ItemsOf<ArenaRewardContentCell, LeaderboardRewardInfo> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnEnabled() override;
  /// Takes the leaderboard of the current season.
  void SetMemberInfo(const LeaderboardDataSource& info);

 private:
  void Show(ArenaRewardContentCell& cell, const LeaderboardRewardInfo& band) override { cell.setInfo(band); }

  engine::Ref<engine::Text> seasonExpiresText_, arenaRankingText_;
  engine::Ref<ScrollViewContentController> scrollView_;
};

}  // namespace corvane
