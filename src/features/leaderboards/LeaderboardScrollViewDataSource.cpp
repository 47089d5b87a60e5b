/*
 * Connects a leaderboard of the account with a scroll list. loadLeaderboard starts three requests:
 * the top ranks, the figures and the ranks around the player or guild. Each answer first calls the
 * listeners, and an answer with ranks then redraws the list if its mode is the current one. The
 * list asks back for the number of rows and the content of each, which are read from the data
 * source at that moment and not from a copy.
 */
#include "features/leaderboards/LeaderboardScrollViewDataSource.h"

#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/LeaderboardDataSource.h"
#include "features/guilds/GuildLeaderboardCells.h"
#include "protocol/leaderboard.h"

namespace corvane {

void LeaderboardScrollViewDataSource::Bind(engine::Binding& bind) {
  bind("scrollViewContentController", scrollViewContentController_, engine::Need::Optional);
}

LeaderboardDataSource& LeaderboardScrollViewDataSource::Source() const {
  return LocalPlayer().getLeaderboardData(leaderboardID_, periodOffset_);
}

void LeaderboardScrollViewDataSource::loadLeaderboard(const std::string& leaderboardID, std::int32_t periodOffset) {
  // The empty ID marks the first call. Later calls ignore both arguments and pass true to the
  // requests, so that they load again.
  const bool isFirst = leaderboardID_.empty();
  if (isFirst) {
    leaderboardID_ = leaderboardID;
    periodOffset_ = periodOffset;
  }
  LeaderboardDataSource& source = Source();
  if (scrollViewContentController_) {
    // Chooses the type of cell before rows can be made. ConfigureCellForIndex depends on this
    // choice: any cell that is not a guild cell must be a GuildLeaderboardContentCell, or its cast
    // throws.
    if (source.IsGuildEntityLeaderboard())
      scrollViewContentController_->SetCells(engine::Prototype<GuildLeaderboardGuildContentCell>(), this);
    else
      scrollViewContentController_->SetCells(engine::Prototype<GuildLeaderboardContentCell>(), this);
    scrollViewContentController_->SetIsLoading(true);
  }
  // When this is called, names are loaded, except for players and guilds that no longer exist.
  const auto tell = [this](engine::Callbacks<>& loaded, LeaderboardMode mode) {
    return Bound(this, [this, &loaded, mode](const LeaderboardDataSource&, bool) {
      loaded();
      if (mode_ == mode) ShowRanks();
    });
  };
  source.loadTopRanksWithCallback(tell(Top100RanksLoaded, LeaderboardMode::Top100), !isFirst);
  source.loadStatsWithCallback(Bound(this, [this](const LeaderboardDataSource&, bool) { StatsLoaded(); }), !isFirst);
  source.loadRanksWithCallback(tell(RanksLoaded, LeaderboardMode::RankedAroundYou), !isFirst);
}

void LeaderboardScrollViewDataSource::changeMode(LeaderboardMode mode) {
  // exchange stores the new mode and returns the old one, so choosing the current mode again does
  // not rebuild the list or lose the scroll position. No request is needed, since loadLeaderboard
  // asks for both kinds of ranks.
  if (std::exchange(mode_, mode) != mode) ShowRanks();
}

void LeaderboardScrollViewDataSource::refreshScrollView() {
  if (scrollViewContentController_) scrollViewContentController_->RecreateAllCells();
}

void LeaderboardScrollViewDataSource::ShowRanks() {
  if (!scrollViewContentController_ || leaderboardID_.empty()) return;
  scrollViewContentController_->SetIsLoading(false);
  refreshScrollView();
  const auto& ranks = Ranks();
  // Finds the own row by its rank number. Without a match, for example while the list is empty,
  // the list starts at the top.
  const auto own = std::ranges::find(ranks, Source().entityRank, &QxLeaderboardRank::rank);
  const bool isAround = mode_ == LeaderboardMode::RankedAroundYou && own != ranks.end();
  // Also show the next one to overtake.
  scrollViewContentController_->ScrollToIndex(isAround ? std::max(static_cast<int>(own - ranks.begin()) - 1, 0) : 0);
}

std::int32_t LeaderboardScrollViewDataSource::total() const { return Source().total; }

QxLeaderboardRank LeaderboardScrollViewDataSource::entityRank() const {
  QxLeaderboardRank own;
  own.rank = Source().entityRank;
  own.score = Source().entityScore;
  return own;
}

const std::vector<QxLeaderboardRank>& LeaderboardScrollViewDataSource::Ranks() const {
  return mode_ == LeaderboardMode::Top100 ? Source().top100ranks() : Source().entityFocusedRanks();
}

int LeaderboardScrollViewDataSource::NumberOfCellsInTable() {
  // Before a leaderboard is chosen, the list may already ask for its size. Answering 0 here avoids
  // looking up a data source with an empty ID.
  return leaderboardID_.empty() ? 0 : static_cast<int>(Ranks().size());
}

void LeaderboardScrollViewDataSource::ConfigureCellForIndex(ScrollViewContentCell& cell, int index) {
  const QxLeaderboardRank& rank = Ranks().at(static_cast<std::size_t>(index));
  if (auto* guild = dynamic_cast<GuildLeaderboardGuildContentCell*>(&cell))
    guild->SetInfo(GlobalDataCache::getGuildData(rank.entityID), rank.rank, rank.score);
  else
    dynamic_cast<GuildLeaderboardContentCell&>(cell).SetInfo(GlobalDataCache::getPlayerData(rank.entityID), rank.rank,
                                                             rank.score);
}

}  // namespace corvane
