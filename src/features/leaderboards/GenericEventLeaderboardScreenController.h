#pragma once

#include <string>
#include <vector>

#include "features/leaderboards/LeaderboardRewardDialogController.h"
#include "protocol/leaderboard.h"
#include "ui/screens/ScreenController.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class RewardItemVis;
class TabButtonGroup;
struct LeaderboardData;

/// Rewards for ranks or points of a leaderboard. Each tier begins after the previous one.
class RewardTiers {
 public:
  RewardTiers() = default;
  explicit RewardTiers(const std::string& rewardTableID);
  /// Returns an empty list after the last tier.
  std::vector<RewardItem> For(std::int32_t value) const;
  const std::vector<LeaderboardRewardInfo>& Bands() const { return bands_; }

 private:
  std::vector<LeaderboardRewardInfo> bands_;
};

/// "GenericEventLeaderboard": the leaderboards of an event, with a tab for each.
class GenericEventLeaderboardScreenController : public ScreenController,
                                                public ItemsOf<GenericEventLeaderboardContentCell, QxLeaderboardRank> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  /// Closes the screen if the group does not exist.
  void initFromGroup(const std::string& leaderboardGroupID);

 private:
  void ShowTimeLeft(const std::string& timespan, const std::string& text);
  void changeLB(const std::string& leaderboardID);
  void ShowWatched(const LeaderboardData& board);
  void Show(GenericEventLeaderboardContentCell& cell, const QxLeaderboardRank& rank) override;

  engine::Ref<engine::Text> screenTitleText_, eventText_, earnedText_;
  engine::Ref<TabButtonGroup> tabGroup_;
  engine::Ref<ScrollViewContentController> scrollView_;
  std::vector<engine::Ref<RewardItemVis>> pointsIconPanels_;
  engine::Ref<engine::Button> rewardTiersButton_;
  std::string currentID_;  // the last requested board
  RewardTiers currentLBRewards_;
};

}  // namespace corvane
