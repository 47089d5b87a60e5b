/*
 * Shows the best guilds of each league and the place of the player's own guild. Load asks for the
 * ranks by rating, FillLeagues divides them among the leagues from the game data, and a second
 * request fetches the guilds that the cells will display. Only then does ShowLeagues fill the
 * cells, because SetLeague reads these guilds from GlobalDataCache. The own guild is drawn last,
 * over what SetLeague left in its cell.
 */
#include "features/leaderboards/TorvelScreenController.h"

#include <algorithm>

#include "account/AccountGuild.h"
#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/PlayerGuild.h"
#include "engine/ui/Text.h"
#include "features/guilds/GuildInfoVis.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "net/CommsManager.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

// Load requests the data of this many guilds for each league. A cell displays one guild fewer than
// it has slots, so cells with more than four slots would need a higher number here.
constexpr std::size_t shownGuilds = 3;

// Keeps the order of the game data, which must start with the lowest league: FillLeagues and
// ShowLeagues both rely on it.
std::vector<GuildLeague> AllLeagues() {
  std::vector<GuildLeague> leagues;
  for (const Row row : GameData::Current().leagueRanksData)
    leagues.push_back({row.GetOr("leagueNameString", ""), row.GetOr("minRating", 0), row.GetOr("maxRating", 0)});
  return leagues;
}

}  // namespace

void FillLeagues(std::vector<GuildLeague>& leagues, const std::vector<QxLeaderboardRank>& ranks) {
  // Walks both lists once, from the best guild and the highest league down. With leagues of 0 to
  // 999 and 1000 to 1999, the scores 1500, 1200 and 800 put two guilds into the upper league; 800
  // ends the inner loop and goes to the lower one. As `next` never goes back, no guild is in two
  // leagues.
  auto next = ranks.begin();
  for (auto league = leagues.rbegin(); league != leagues.rend(); ++league)
    for (; next != ranks.end() && league->minRating <= next->score && next->score <= league->maxRating; ++next)
      league->guilds.push_back(*next);
}

void TorvelLeaderboardLeagueContentCell::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScrollViewContentCell::Bind(bind);
  bind("leagueName", leagueName_);
  bind("leagueScoreRange", leagueScoreRange_);
  bind("rankLabels", rankLabels_, Optional);
  bind("guildInfos", guildInfos_);
  bind("guildIndicator", guildIndicator_, Optional);
}

void TorvelLeaderboardLeagueContentCell::SetLeague(const GuildLeague& league) {
  NullSafeSetTextFromLoc(leagueName_, league.nameKey);
  NullSafeSetTextFromLoc(leagueScoreRange_, "torvel_rank_range", {league.minRating, league.maxRating});
  // Restores the plain numbers, since ShowMyGuild may have written a higher rank into the last
  // label.
  for (std::size_t i = 0; i < rankLabels_.size(); ++i) NullSafeSetText(rankLabels_[i], std::to_string(i + 1));
  for (const auto& indicator : guildIndicator_) SafeSetActive(indicator, false);
  for (std::size_t i = 0; i < guildInfos_.size(); ++i) {
    // The last slot stays free for the player's guild. With four slots, at most three guilds are
    // shown, even if the league has more.
    const bool isTaken = i < league.guilds.size() && i + 1 < guildInfos_.size();
    SafeSetActive(guildInfos_[i], isTaken);
    if (i < rankLabels_.size()) SafeSetActive(rankLabels_[i], isTaken);
    if (isTaken)
      guildInfos_[i]->SetInfo(GlobalDataCache::getGuildData(league.guilds[i].entityID), league.guilds[i].score, "", -1);
  }
}

// Call it after SetLeague, which hides the indicators and the last slot again. With four slots,
// rank 2 marks the second slot, while rank 27 takes the fourth and changes its label to 27.
void TorvelLeaderboardLeagueContentCell::ShowMyGuild(std::int32_t rank, std::int32_t score) {
  const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  // A rank of 0 would wrap around in the unsigned subtraction below, as would an empty list of
  // slots.
  if (rank < 1 || !guild || guildInfos_.empty()) return;
  const std::size_t slot = std::min(static_cast<std::size_t>(rank), guildInfos_.size()) - 1;
  if (slot < rankLabels_.size()) {
    SafeSetActive(rankLabels_[slot], true);
    NullSafeSetText(rankLabels_[slot], std::to_string(rank));
  }
  SafeSetActive(guildInfos_[slot], true);
  guildInfos_[slot]->SetInfo(guild, score, "", -1);
  if (slot < guildIndicator_.size()) SafeSetActive(guildIndicator_[slot], true);
}

void TorvelScreenController::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("masterTopThreeGuilds", masterTopThreeGuilds_);
  bind("leagueCells", leagueCells_, engine::Need::Required, 4);
  bind("loader", loader_, engine::Need::Optional);
}

void TorvelScreenController::BeginScreen() {
  // The cells stay hidden until ShowLeagues fills them, so a failed request leaves no unfilled
  // cells on the screen.
  SafeSetActive(masterTopThreeGuilds_, false);
  for (const auto& cell : leagueCells_) SafeSetActive(cell, false);
  Run(Load());
}

engine::Routine TorvelScreenController::Load() {
  SafeSetActive(loader_, true);
  QxLeaderboard_GetRankRequest ask;
  ask.leaderboardID = QxLeaderboard_Definitions::GLOBAL_GUILD_WAR_RATING_LEADERBOARD_ID;
  ask.leaderboardTimestamp = -1;
  ask.limit = 500;
  const auto reply = co_await AskAcrossReconnects(std::move(ask));
  std::vector<GuildLeague> leagues = AllLeagues();
  // ShowLeagues needs at least one league, because it takes the last one as the top.
  if (reply && reply->success && !reply->ranks.empty() && !leagues.empty()) {
    FillLeagues(leagues, reply->ranks);
    std::vector<std::string> best;
    for (const GuildLeague& league : leagues)
      for (std::size_t i = 0; i < std::min(league.guilds.size(), shownGuilds); ++i)
        best.push_back(league.guilds[i].entityID);
    // Turns the callback into something that the coroutine can wait for. The lambda holds a copy
    // of `known` that shares its result with the one awaited below.
    engine::Answer<bool> known;
    GlobalDataCache::getGuildData(
        best, [known](bool success, const auto&) mutable { known.Set(success); }, TapShieldType::None);
    const bool success = co_await known.Arrived();
    if (success)
      ShowLeagues(leagues);
    else
      Logger::Log("failed to get guild summaries");
  } else {
    Logger::Log("failed QxLeaderboard_GetRankRequest: " + (reply ? reply->failReasonStr : "no answer"));
    // An empty leaderboard is only logged. The player is told when there was no answer or the
    // server refused.
    if (!reply || !reply->success) TellFailure(reply.result, reply.response.get());
  }
  // Reached after success and failure alike, so the loader never remains once the requests have
  // ended.
  SafeSetActive(loader_, false);
}

void TorvelScreenController::ShowLeagues(const std::vector<GuildLeague>& leagues) {
  const std::size_t top = leagues.size() - 1;
  // The highest league has a cell of its own; the others use leagueCells_ by index. With five
  // leagues, 0 to 3 go to the list and 4 to masterTopThreeGuilds_. A league without a cell gives
  // null and is skipped.
  const auto cellOf = [&](std::size_t league) {
    return league == top ? masterTopThreeGuilds_ : league < leagueCells_.size() ? leagueCells_[league] : nullptr;
  };
  for (std::size_t i = 0; i < leagues.size(); ++i) {
    SafeSetActive(cellOf(i), true);
    if (cellOf(i)) cellOf(i)->SetLeague(leagues[i]);
  }
  const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  if (!guild) return;
  for (std::size_t i = 0; i < leagues.size(); ++i) {
    // The position in the league, not in the whole leaderboard, becomes the rank: the third guild
    // of a league is at offset 2 and gets 3.
    const auto own = std::ranges::find(leagues[i].guilds, guild->guildID.ToString(), &QxLeaderboardRank::entityID);
    if (own != leagues[i].guilds.end() && cellOf(i))
      return cellOf(i)->ShowMyGuild(static_cast<std::int32_t>(own - leagues[i].guilds.begin()) + 1, own->score);
  }
  // Guilds without a war start in the lowest league.
  if (cellOf(0)) cellOf(0)->ShowMyGuild(static_cast<std::int32_t>(leagues[0].guilds.size()) + 1, 0);
}

}  // namespace corvane
