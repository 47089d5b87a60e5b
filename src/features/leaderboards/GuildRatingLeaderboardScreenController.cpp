#include "features/leaderboards/GuildRatingLeaderboardScreenController.h"

#include <algorithm>

#include "account/AccountGuild.h"
#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "account/LeaderboardDataSource.h"
#include "account/PlayerGuild.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "foundation/Logger.h"
#include "net/CommsManager.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

constexpr std::int32_t mostRanks = 100;

engine::RoutineOf<std::vector<QxLeaderboardRank>> TheBest() {
  engine::Answer<std::vector<QxLeaderboardRank>> ranks;
  LocalPlayer()
      .getLeaderboardData(std::string(QxLeaderboard_Definitions::GLOBAL_GUILD_WAR_RATING_LEADERBOARD_ID))
      .loadTopRanksWithCallback(
          [ranks](const LeaderboardDataSource& board, bool) mutable { ranks.Set(board.top100ranks()); });
  co_return co_await ranks.Arrived();
}

}  // namespace

void GuildRatingLeaderboardScreenController::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScreenDialogController::Bind(bind);
  bind("ownRankText", ownRankText_, Optional);
  bind("ownScoreText", ownScoreText_, Optional);
  bind("sortDirectionText", sortDirectionText_);
  bind("sortDirectionButton", sortDirectionButton_);
  bind("sortDirectionImage", sortDirectionImage_, Optional);
  bind.List("scrollView", scrollView_).Cells<GenericEventLeaderboardContentCell>(this);
}

void GuildRatingLeaderboardScreenController::OnCreated() {
  ScreenDialogController::OnCreated();
  sortDirectionButton_->onClick.Add([this] { OnSortDirectionClicked(); });
}

void GuildRatingLeaderboardScreenController::BeginScreen() {
  ScreenDialogController::BeginScreen();
  NullSafeSetText(ownRankText_, "");
  NullSafeSetText(ownScoreText_, "");
  ShowDirection();
  Run(Load());
}

engine::Routine GuildRatingLeaderboardScreenController::Load() {
  scrollView_->SetIsLoading(true);
  QxLeaderboard_GetRankRequest ask;
  if (const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData())
    ask.entityID = guild->guildID.ToString();
  ask.leaderboardID = QxLeaderboard_Definitions::GLOBAL_GUILD_WAR_RATING_LEADERBOARD_ID;
  ask.leaderboardTimestamp = -1;
  ask.limit = mostRanks;
  const auto rating = co_await AskAcrossReconnects(std::move(ask));
  if (rating && rating->success) {
    if (rating->entityRank.rank > 0) {
      NullSafeSetTextFromLoc(ownRankText_, "guild_xp_leaderboard_player_rank", {rating->entityRank.rank});
      NullSafeSetTextFromLoc(ownScoreText_, "leaderboard_player_score", {rating->entityRank.score});
    }
    std::vector<QxLeaderboardRank> ranks = rating->ranks;
    if (ranks.empty()) ranks = co_await TheBest();  // the guild has no rating and therefore no neighbours
    QxLeaderboard_GetRanksFilteredRequest firsts;
    for (const QxLeaderboardRank& rank : ranks) firsts.entityIDs.push_back(rank.entityID);
    firsts.leaderboardID = QxLeaderboard_Definitions::GLOBAL_GUILD_WAR_FIRST_PLACES;
    firsts.leaderboardTimestamp = -1;
    firsts.limit = mostRanks;
    const auto wins = co_await AskAcrossReconnects(std::move(firsts));
    firstPlaces_.clear();
    if (wins && wins->success)
      for (const QxLeaderboardRank& rank : wins->ranks) firstPlaces_[rank.entityID] = rank.score;
    if (!sortNormal_) std::ranges::reverse(ranks);
    ShowItems(*scrollView_, std::move(ranks));
  } else {
    Logger::Log("failed QxLeaderboard_GetRankRequest: " + (rating ? rating->failReasonStr : "no answer"));
    TellFailure(rating.result, rating.response.get());
  }
  scrollView_->SetIsLoading(false);
}

void GuildRatingLeaderboardScreenController::OnSortDirectionClicked() {
  sortNormal_ = !sortNormal_;
  ShowDirection();
  std::vector<QxLeaderboardRank> ranks = Items();
  std::ranges::reverse(ranks);
  ShowItems(*scrollView_, std::move(ranks));
}

void GuildRatingLeaderboardScreenController::ShowDirection() {
  NullSafeSetTextFromLoc(sortDirectionText_, sortNormal_ ? "rating_leaderboard_highest" : "rating_leaderboard_lowest");
  const float way = sortNormal_ ? 1 : -1;
  if (sortDirectionImage_) sortDirectionImage_->Object().SetScale({way, way});  // point the arrow the other way
}

void GuildRatingLeaderboardScreenController::Show(GenericEventLeaderboardContentCell& cell,
                                                  const QxLeaderboardRank& rank) {
  const auto firsts = firstPlaces_.find(rank.entityID);
  cell.configureForGuild(rank, firsts == firstPlaces_.end() ? 0 : firsts->second,
                         "guild_rating_leaderboard_points_value");
}

}  // namespace corvane
