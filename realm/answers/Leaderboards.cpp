#include "protocol/leaderboard.h"

#include "foundation/TimeTools.h"
#include "realm/answers/Answers.h"
#include "realm/game/GameServer.h"
#include "realm/game/Seasons.h"

namespace corvane::realm {
namespace {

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
    // The player's own rank is in the middle, except near the ends of the board.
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
  server.On<QxLeaderboard_GetRankRequest>([&players](const QxLeaderboard_GetRankRequest& ask, Player& player) {
    RewardPlaces(players, player);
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
