#pragma once

#include <string>

#include "features/arena/ArenaLeaderboardContentCell.h"
#include "protocol/leaderboard.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenController.h"

namespace corvane {

class ArenaRewardPanel;
class Dropdown;
class LeaderboardDataSource;
class TabButtonGroup;

/// "Arena": the player's tier, the leaderboards of all players, the guild and friends, and the buttons to fight.
class ArenaScreenController final : public ScreenController,
                                    public ItemsOf<ArenaLeaderboardContentCell, QxLeaderboardRank> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  void ScreenDidAppear() override;

 private:
  enum class PeriodType : std::int32_t { Current, Previous };

  static LeaderboardDataSource& Board(PeriodType period);
  /// Reloads data of the last half minute only if it has changed or the player has fought.
  void refreshLeaderboardData(bool hasChanged = false);
  void showLeaderboard(const std::string& whichLeaderboard, PeriodType whichPeriod);
  /// Shows the selected leaderboard from the start.
  void ShowBoard();
  void RefreshBoard();
  std::vector<QxLeaderboardRank> PlacesOf(const std::string& board) const;
  void ShowButtons();
  void ShowOwnRank(const LeaderboardDataSource& board);
  void Show(ArenaLeaderboardContentCell& cell, const QxLeaderboardRank& rank) override { cell.setPlayer(rank); }

  engine::Ref<TabButtonGroup> tabGroup_;
  engine::Ref<Dropdown> periodDropdown_;
  engine::Ref<ScrollViewContentController> scrollView_;
  engine::Ref<ArenaRewardPanel> rewardPanel_;
  engine::Ref<engine::Text> seasonText_, rankingText_, rewardTierText_;
  std::vector<engine::Ref<RewardItemVis>> rewardItemPanels_;
  engine::Ref<engine::Button> refreshButton_, fightButton_, raidButton_, viewProgressButton_, arenaTVButton_;
  engine::Ref<engine::Button> duelingHallButton_;

  std::string whichLeaderboard_ = "global";
  PeriodType whichPeriod_ = PeriodType::Current;
  std::int64_t trophies_ = 0;  // at the last request for leaderboards
  bool hasAnswer_ = false;     // to one of these requests
};

}  // namespace corvane
