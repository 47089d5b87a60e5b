#pragma once

#include <vector>

#include "features/leaderboards/LeaderboardRewardDialogController.h"

namespace corvane {

class LeaderboardDataSource;

/// Ranks of a season that bring the same.
class ArenaRewardContentCell final : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void setInfo(const LeaderboardRewardInfo& band);

 private:
  engine::Ref<engine::Text> titleText_;
  std::vector<engine::Ref<RewardItemVis>> rewardItemPanels_;
};

/// What each rank of the season brings.
class ArenaRewardPanel final : public engine::Component, public ItemsOf<ArenaRewardContentCell, LeaderboardRewardInfo> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnEnabled() override;
  /// The board of the season that runs; null empties the texts.
  void SetMemberInfo(const LeaderboardDataSource* info);

 private:
  void Show(ArenaRewardContentCell& cell, const LeaderboardRewardInfo& band) override { cell.setInfo(band); }

  engine::Ref<engine::Text> seasonExpiresText_, arenaRankingText_;
  engine::Ref<ScrollViewContentController> scrollView_;
};

/// Until when the board's period lasts, for the player.
std::string SeasonText(const LeaderboardDataSource& board);

}  // namespace corvane
