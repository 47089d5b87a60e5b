#pragma once

#include <string>
#include <vector>

#include "engine/Binding.h"
#include "ui/lists/ScrollViewContentController.h"

namespace corvane {

class LeaderboardDataSource;
class QxLeaderboardRank;

enum class LeaderboardMode : std::uint8_t { RankedAroundYou, Top100 };

/// Fills one list with one board of players or guilds:
///
///   board_->RanksLoaded.Add([this] { ShowOwnRank(board_->entityRank()); });
///   board_->loadLeaderboard("global_arena");
///
/// A screen has one for each of its lists; without a list it only tells the figures.
class LeaderboardScrollViewDataSource : public engine::Component, public IScrollViewContentControllerDataSource {
 public:
  void Bind(engine::Binding& bind) override;

  /// The first call chooses the board; later ones load it anew.
  void loadLeaderboard(const std::string& leaderboardID, std::int32_t periodOffset = 0);
  void changeMode(LeaderboardMode mode);
  void refreshScrollView();

  /// Called whether or not the server answered.
  engine::Callbacks<> StatsLoaded, RanksLoaded, Top100RanksLoaded;

  // --- once loaded ---
  std::int32_t total() const;            ///< of all scores; -1 while it is not known
  QxLeaderboardRank entityRank() const;  ///< the player's, or the guild's; rank 0 for none

 private:
  int NumberOfCellsInTable() override;
  void ConfigureCellForIndex(ScrollViewContentCell& cell, int index) override;
  LeaderboardDataSource& Source() const;  ///< the account's, which other screens may share
  const std::vector<QxLeaderboardRank>& Ranks() const;
  void ShowRanks();

  engine::Ref<ScrollViewContentController> scrollViewContentController_;
  std::string leaderboardID_;
  std::int32_t periodOffset_ = 0;
  LeaderboardMode mode_ = LeaderboardMode::RankedAroundYou;
};

}  // namespace corvane
