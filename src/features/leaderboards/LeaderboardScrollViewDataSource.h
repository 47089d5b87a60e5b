#pragma once

#include <string>
#include <vector>

#include "engine/Binding.h"
#include "ui/lists/ScrollViewContentController.h"

namespace corvane {

class LeaderboardDataSource;
class QxLeaderboardRank;

enum class LeaderboardMode : std::uint8_t { RankedAroundYou, Top100 };

/// Fills a list with a leaderboard of players or guilds:
///
///   board_->RanksLoaded.Add([this] { ShowOwnRank(board_->entityRank()); });
///   board_->loadLeaderboard("global_arena");
///
/// A screen needs one for each list. Without a list, only the figures are available.
class LeaderboardScrollViewDataSource : public engine::Component, public IScrollViewContentControllerDataSource {
 public:
  void Bind(engine::Binding& bind) override;

  /// The first call chooses the leaderboard. Later calls reload it.
  void loadLeaderboard(const std::string& leaderboardID, std::int32_t periodOffset = 0);
  void changeMode(LeaderboardMode mode);
  void refreshScrollView();

  /// Called whether or not the server answered.
  engine::Callbacks<> StatsLoaded, RanksLoaded, Top100RanksLoaded;

  // --- once loaded ---
  std::int32_t total() const;            ///< sum of all scores; -1 while unknown
  QxLeaderboardRank entityRank() const;  ///< rank of the player or the guild; 0 if there is none

 private:
  int NumberOfCellsInTable() override;
  void ConfigureCellForIndex(ScrollViewContentCell& cell, int index) override;
  LeaderboardDataSource& Source() const;  ///< belongs to the account and may be shared with other screens
  const std::vector<QxLeaderboardRank>& Ranks() const;
  void ShowRanks();

  engine::Ref<ScrollViewContentController> scrollViewContentController_;
  std::string leaderboardID_;
  std::int32_t periodOffset_ = 0;
  LeaderboardMode mode_ = LeaderboardMode::RankedAroundYou;
};

}  // namespace corvane
