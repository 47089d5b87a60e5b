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

/// What the places or points of a board bring, in the order of its table. Each tier begins behind the one before.
class RewardTiers {
 public:
  RewardTiers() = default;
  explicit RewardTiers(const std::string& rewardTableID);
  /// Nothing past the last one.
  std::vector<RewardItem> For(std::int32_t value) const;
  const std::vector<LeaderboardRewardInfo>& Bands() const { return bands_; }

 private:
  std::vector<LeaderboardRewardInfo> bands_;
};

/// "GenericEventLeaderboard": the boards of an event, one a tab.
class GenericEventLeaderboardScreenController : public ScreenController,
                                                public ItemsOf<GenericEventLeaderboardContentCell, QxLeaderboardRank> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  /// Closes itself when there is no such group.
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
  std::string currentID_;  // of the board last asked for
  RewardTiers currentLBRewards_;
};

}  // namespace corvane
