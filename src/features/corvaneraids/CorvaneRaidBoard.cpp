#include "features/corvaneraids/CorvaneRaidBoard.h"

#include "account/LeaderboardDataSource.h"
#include "engine/ui/Text.h"
#include "foundation/Numbers.h"
#include "foundation/TimeTools.h"
#include "gamedata/GameData.h"
#include "gamedata/RaidLookups.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void CorvaneRaidBoard::Bind(engine::Binding& bind) {
  bind.List("scrollView", scrollView_).Cells<GenericEventLeaderboardContentCell>(this);
}

void CorvaneRaidBoard::Load(const QxCorvaneRaid_RaidBoss& boss, LeaderboardSubtype subtype) {
  raidID_ = boss.raidId;
  scrollView_->SetIsLoading(true);
  GetLeaderboardForIDBoss(subtype, boss)
      .loadTopRanksWithCallback(Bound(this,
                                      [this, raidID = raidID_](const LeaderboardDataSource& board, bool) {
                                        if (raidID != raidID_) return;
                                        areGuilds_ = board.IsGuildEntityLeaderboard();
                                        ranks_ = board.top100ranks();
                                        scrollView_->SetIsLoading(false);
                                        scrollView_->RecreateAllCells();
                                      }),
                                true);
}

void CorvaneRaidBoard::ConfigureCellForIndex(GenericEventLeaderboardContentCell& cell, int index) {
  const QxLeaderboardRank& rank = ranks_.at(static_cast<std::size_t>(index));
  if (areGuilds_) {
    constexpr const char* points = "global_leaderboard_corvane_raids_points";
    cell.configureForGuild(rank, 0, points);
    return NullSafeSetTextFromLoc(cell.pointsText, points, {TimeTools::GetPrettyStringForSeconds(rank.score)});
  }
  cell.configureForPlayer(rank, "guild_leaderboard_corvane_raids_points", RewardsOfPlace(index + 1, raidID_));
}

}  // namespace corvane
