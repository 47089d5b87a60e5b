#include "protocol/leaderboard.h"

#include <cmath>

#include "foundation/TimeTools.h"
#include "realm/answers/Answers.h"
#include "realm/game/GameServer.h"

namespace corvane::realm {
namespace {

/// What an inhabitant does in a few hours. The strong ones do more.
void Play(Players& players, Player& inhabitant, DateTime when) {
  const auto trophies = static_cast<std::int32_t>(inhabitant.Balance("trophy"));
  players.scores.Set(std::string(QxLeaderboard_Definitions::ARENA_GLOBAL_LEADERBOARD_ID), inhabitant.id.ToString(),
                     trophies, when);
  const std::size_t points = inhabitant.Draw(static_cast<std::size_t>(3 + trophies / 100));
  ScoreConquest(players, inhabitant, static_cast<std::int32_t>(points), when);
  ScoreEvents(players, inhabitant, "basic_scroll", static_cast<std::int32_t>(inhabitant.Draw(4)), when);
}

/// Guilds that have fought no war yet stand as their experience makes one think.
void RateGuilds(Players& players) {
  const std::string ratings(QxLeaderboard_Definitions::GLOBAL_GUILD_WAR_RATING_LEADERBOARD_ID);
  const auto rated = players.scores.Ranks(ratings, Scores::PeriodOf(ratings, Now()));
  for (const QxGuild& guild : players.guilds) {
    const std::string id = guild.guildID.ToString();
    if (std::ranges::count(rated, id, &QxLeaderboardRank::entityID) > 0) continue;
    const auto rating = static_cast<std::int32_t>(800 + 10 * std::sqrt(guild.xp));
    players.scores.Set(ratings, id, rating);
    players.scores.Set(std::string(QxLeaderboard_Definitions::GLOBAL_GUILD_WAR_FIRST_PLACES), id, rating / 500 - 1);
  }
}

/// Nobody needs to be watched: they catch up when somebody looks, from the week before this one on.
void LetInhabitantsPlay(Players& players) {
  DateTime& lived = players.scores.lived;
  const DateTime now = Now(), first = Scores::PeriodOf("", now, -1).start;
  RateGuilds(players);
  for (lived = std::max(lived, first); lived <= now; lived = lived + TimeSpan::FromHours(6))
    for (Player* inhabitant : players.Inhabitants()) Play(players, *inhabitant, lived);
}

template <class Request>
Scores::Period PeriodOf(const Request& ask) {
  const DateTime when =
      ask.leaderboardTimestamp > 0 ? TimeTools::JavaMillisecondsToDateTime(ask.leaderboardTimestamp) : Now();
  return Scores::PeriodOf(ask.leaderboardID, when, ask.periodOffset);
}

QxLeaderboard_GetRankResponse GetRank(Players& players, const QxLeaderboard_GetRankRequest& ask) {
  QxLeaderboard_GetRankResponse answer;
  answer.ranks = players.scores.Ranks(ask.leaderboardID, PeriodOf(ask), ask.reverse);
  const auto most = static_cast<std::size_t>(std::max(ask.limit, 0)), all = answer.ranks.size();
  std::size_t first = 0;
  if (const auto own = std::ranges::find(answer.ranks, ask.entityID, &QxLeaderboardRank::entityID);
      own != answer.ranks.end()) {
    answer.entityRank = *own;
    // In the middle, but at the ends of the board.
    const std::size_t above = std::max(static_cast<std::size_t>(own->rank), most / 2 + 1) - most / 2 - 1;
    first = std::min(above, std::max(all, most) - most);
  }
  answer.ranks.erase(answer.ranks.begin(), answer.ranks.begin() + static_cast<std::ptrdiff_t>(first));
  answer.ranks.resize(std::min(answer.ranks.size(), most));
  return answer;
}

QxLeaderboardStats StatsOf(const std::vector<QxLeaderboardRank>& ranks, const Scores::Period& period) {
  QxLeaderboardStats stats;
  for (const QxLeaderboardRank& rank : ranks) stats.total = SaturatingAdd(stats.total, rank.score);
  stats.size = static_cast<std::int32_t>(ranks.size());
  if (stats.size > 0) stats.mean = stats.total / stats.size;
  if (!period.start.IsSet()) return stats;
  stats.startDate = TimeTools::GetUnixTimeStampUTC(period.start);
  stats.endDate = TimeTools::GetUnixTimeStampUTC(period.end);
  return stats;
}

}  // namespace

void AnswerLeaderboards(GameServer& server) {
  Players& players = server.GetPlayers();
  server.On<QxLeaderboard_GetRankRequest>([&players](const QxLeaderboard_GetRankRequest& ask, Player&) {
    LetInhabitantsPlay(players);
    return GetRank(players, ask);
  });
  server.On<QxLeaderboard_GetRanksFilteredRequest>([&players](const auto& ask, Player&) {
    LetInhabitantsPlay(players);
    QxLeaderboard_GetRanksFilteredResponse answer;
    for (QxLeaderboardRank& rank : players.scores.Ranks(ask.leaderboardID, PeriodOf(ask), ask.reverse))
      if (std::ranges::count(ask.entityIDs, rank.entityID) > 0) answer.ranks.push_back(std::move(rank));
    answer.ranks.resize(std::min(answer.ranks.size(), static_cast<std::size_t>(std::max(ask.limit, 0))));
    return answer;
  });
  server.On<QxLeaderboard_GetStatsRequest>([&players](const QxLeaderboard_GetStatsRequest& ask, Player&) {
    LetInhabitantsPlay(players);
    QxLeaderboard_GetStatsResponse answer;
    answer.stats = StatsOf(players.scores.Ranks(ask.leaderboardID, PeriodOf(ask)), PeriodOf(ask));
    return answer;
  });
}

}  // namespace corvane::realm
