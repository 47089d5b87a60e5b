/*
 * Loads the three parts of a leaderboard from the server and reports each result to the callbacks
 * waiting for it. Load joins a request that is under way, falls back on stored data, or starts
 * Fetch, which runs FetchRanks or FetchStats. Both the stored and the fetched case end in Report.
 * Each part has its own entry in loadings_, so one part can be loaded while another is still under
 * way. The functions at the end build leaderboard IDs.
 */
#include "account/LeaderboardDataSource.h"

#include <algorithm>

#include "account/AccountGuild.h"
#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/PlayerGuild.h"
#include "engine/Driver.h"
#include "foundation/Logger.h"
#include "foundation/TimeTools.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"
#include "net/CommsManager.h"
#include "protocol/leaderboard.h"

namespace corvane {
namespace {

// Counted from the start of a request, not from its answer.
constexpr double FreshFor = 30;  // seconds
constexpr std::int32_t MostRanks = 150;
constexpr RequestOptions Quietly{.shield = TapShieldType::None};

/// Loads the players or guilds on the leaderboard into GlobalDataCache.
engine::Answer<bool> Introduce(const std::vector<QxLeaderboardRank>& ranks, bool areGuilds) {
  std::vector<std::string> ids;
  for (const QxLeaderboardRank& rank : ranks) ids.push_back(rank.entityID);
  engine::Answer<bool> known;
  // The callback sets its own copy of the answer, so copies must share one result for the caller
  // to see it.
  const auto tell = [known](bool success, const auto&) mutable { known.Set(success); };
  if (areGuilds)
    GlobalDataCache::getGuildData(ids, tell, TapShieldType::None);
  else
    GlobalDataCache::getPlayerData(ids, tell, TapShieldType::None);
  return known;
}

}  // namespace

LeaderboardDataSource::LeaderboardDataSource(std::string leaderboardID, std::int32_t periodOffset)
    : leaderboardID_(std::move(leaderboardID)), periodOffset_(periodOffset) {}
LeaderboardDataSource::~LeaderboardDataSource() = default;

bool LeaderboardDataSource::IsGuildEntityLeaderboard() const {
  // The first two are compared by their ending because an entity ID can stand in front, as in
  // `7-guild_leaderboard`. The others must match in full.
  return leaderboardID_.ends_with("global_leaderboard_corvane_raids") ||
         leaderboardID_.ends_with("guild_leaderboard") || leaderboardID_ == "global_guild_leaderboard_conquest" ||
         leaderboardID_ == "global_guild_rating" || leaderboardID_ == "global_guildwar_rating";
}

bool LeaderboardDataSource::IsReversed() const { return leaderboardID_.find(".time_taken.") != std::string::npos; }

void LeaderboardDataSource::Load(Part part, LoadedCallback callback, bool forceReload) {
  Loading& its = loadings_[part];
  if (callback) its.waiting.push_back(std::move(callback));
  // A later caller only joins the queue, and its forceReload does not affect the request under
  // way.
  if (std::exchange(its.isUnderWay, true)) return;
  const double now = engine::Driver::Current().UnscaledTime();
  // After a request begun at second 100, a load at 129 reuses the data and one at 130 asks again.
  const bool isFresh = !forceReload && now - its.since < FreshFor;
  if (!isFresh) its.since = now;
  engine::Run(isFresh ? Report(part, true) : Fetch(part), this);
}

engine::Routine LeaderboardDataSource::Fetch(Part part) {
  const bool success = part == Stats ? co_await FetchStats() : co_await FetchRanks(part);
  if (!success) {
    loadings_[part].since = -FreshFor;  // allows an immediate new attempt
    Logger::Log("The leaderboard " + leaderboardID_ + " could not be loaded");
  }
  co_await Report(part, success);
}

engine::Routine LeaderboardDataSource::Report(Part part, bool success) {
  // Callbacks wait even if the data is fresh, so they never run inside the call to Load.
  co_await engine::EndOfFrame();
  // The flag is cleared and the queue emptied before the first callback runs, so a callback can
  // load the same part again.
  loadings_[part].isUnderWay = false;
  for (const LoadedCallback& callback : std::exchange(loadings_[part].waiting, {}))
    Logger::Guard([&] { callback(*this, success); });
}

engine::RoutineOf<bool> LeaderboardDataSource::FetchRanks(Part part) {
  const bool areGuilds = IsGuildEntityLeaderboard();
  QxLeaderboard_GetRankRequest request;
  request.leaderboardID = leaderboardID_;
  request.leaderboardTimestamp = -1;
  request.limit = MostRanks;
  request.periodOffset = periodOffset_;
  request.reverse = IsReversed();
  // For a guild leaderboard, a player without a guild leaves entityID unset.
  if (part == Focused) {
    const ClientAccountData& player = LocalPlayer();
    if (!areGuilds)
      request.entityID = player.KesplayerGukey().ToString();
    else if (player.Get<AccountGuild>().HasGuild())
      request.entityID = player.Get<AccountGuild>().guildData()->guildID.ToString();
  }
  const auto reply = co_await AskAcrossReconnects(std::move(request), Quietly);
  if (!reply || !reply->success) co_return false;

  std::vector<QxLeaderboardRank> ranks = std::move(reply->ranks);
  const engine::Answer<bool> known = Introduce(ranks, areGuilds);
  // The filter below needs the filled cache, or it would drop guilds that are still being loaded.
  const bool success = co_await known.Arrived();
  // The ranks are stored even if the cache could not be filled. The part is then reported as
  // failed and can be requested again at once.
  if (part == Top) {
    top_ = std::move(ranks);
    co_return success;
  }
  // Some guilds may have been disbanded.
  if (areGuilds) std::erase_if(ranks, [](const auto& rank) { return !GlobalDataCache::getGuildData(rank.entityID); });
  focused_ = std::move(ranks);
  entityRank = reply->entityRank.rank;
  entityScore = reply->entityRank.score;
  co_return success;
}

engine::RoutineOf<bool> LeaderboardDataSource::FetchStats() {
  QxLeaderboard_GetStatsRequest request;
  request.leaderboardID = leaderboardID_;
  request.leaderboardTimestamp = -1;
  request.periodOffset = periodOffset_;
  const auto reply = co_await AskAcrossReconnects(std::move(request), Quietly);
  if (!reply || !reply->success) co_return false;
  const QxLeaderboardStats& stats = reply->stats;
  total = stats.total;
  size = stats.size;
  // A date of 0 is skipped, so the previous value stays.
  if (stats.startDate != 0) startDate = TimeTools::JavaMillisecondsToDateTime(stats.startDate);
  if (stats.endDate != 0) endDate = TimeTools::JavaMillisecondsToDateTime(stats.endDate);
  co_return true;
}

std::string FormatLeaderboardID(std::string_view entityID, std::string_view suffix) {
  return std::string(entityID) + '-' + std::string(suffix);
}

// The highest conquest version with a timespan decides. If v6 has none but v5 has one, v4 is not
// looked at, even when the ID for v5 is empty. An empty ID, or no timespan at all, leads to the
// temple progression suffix.
std::string FormatLeaderboardIDForGuildConquest(std::string_view guildID, bool raw) {
  constexpr const char* withoutConquest = "guild-leaderboard-temple-progression";
  std::string suffix = withoutConquest;
  for (const std::string version : {"conquest_v6_", "conquest_v5_", "conquest_v4_"}) {
    if (!IsTimespanFromGameDefPresent(version + "timespan", false)) continue;
    suffix = GameData::Current().gameDefs.GetOr(version + "leaderboard_id", "");
    if (suffix.empty()) suffix = withoutConquest;
    break;
  }
  return raw ? suffix : FormatLeaderboardID(guildID, suffix);
}

}  // namespace corvane
