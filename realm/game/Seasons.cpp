#include "realm/game/Seasons.h"

#include <algorithm>
#include <cmath>

#include "gamedata/GameData.h"
#include "realm/game/Hunts.h"
#include "realm/game/Players.h"
#include "realm/game/Rewards.h"
#include "realm/game/Vouchers.h"

namespace corvane::realm {
namespace {

using Boards = QxLeaderboard_Definitions;

/// The usual number of trophies of an inhabitant.
struct Strength {
  std::int64_t trophies = -1;
};

/// The player was rewarded for all ranks before this date.
struct Rewarded {
  DateTime until;
};

DateTime WeekOf(DateTime when) { return Scores::PeriodOf("", when).start; }

/// Returns an inhabitant's trophies, which differ from week to week. In the first week they are those of the
/// inhabitant's table.
std::int64_t TrophiesOf(const Players& players, Player& inhabitant, DateTime when) {
  std::int64_t& usual = inhabitant.Of<Strength>().trophies;
  if (usual < 0) usual = inhabitant.Balance("trophy");
  const auto form = [&](DateTime week) {
    const std::uint64_t lot = (inhabitant.id.c0 ^ static_cast<std::uint64_t>(week.ticks)) * 0x9E3779B97F4A7C15;
    return static_cast<std::int64_t>(lot >> 40) % (usual / 5 + 10);
  };
  return std::max(usual + form(WeekOf(when)) - form(WeekOf(players.began)), std::int64_t{0});
}

/// Scores for a few hours of an inhabitant. Stronger players score more.
void Play(Players& players, Player& inhabitant, DateTime when) {
  const auto trophies = static_cast<std::int32_t>(TrophiesOf(players, inhabitant, when));
  inhabitant.currencies["trophy"] = trophies;
  inhabitant.BeginSession({}, when - TimeSpan::FromMinutes(static_cast<std::int64_t>(inhabitant.id.c0 % 300)));
  inhabitant.Of<Vouchers>().clear();  // nobody reads them
  inhabitant.Of<Hunter>().untold.clear();
  players.scores.Set(std::string(Boards::ARENA_GLOBAL_LEADERBOARD_ID), inhabitant.id.ToString(), trophies, when);
  const std::size_t points = inhabitant.Draw(static_cast<std::size_t>(3 + trophies / 100));
  ScoreConquest(players, inhabitant, static_cast<std::int32_t>(points), when);
  ScoreEvents(players, inhabitant, "basic_scroll", static_cast<std::int32_t>(inhabitant.Draw(4)), when);
}

/// Gives guilds that have fought no war a rating based on their experience.
void RateGuilds(Players& players) {
  const std::string ratings(Boards::GLOBAL_GUILD_WAR_RATING_LEADERBOARD_ID);
  const auto rated = players.scores.Ranks(ratings, Scores::PeriodOf(ratings, Now()));
  for (const QxLeaderboardRank& rank : rated)
    if (!players.guilds.Find(QxGukey(rank.entityID))) players.scores.Forget(rank.entityID);  // dissolved
  for (const QxGuild& guild : players.guilds) {
    const std::string id = guild.guildID.ToString();
    if (std::ranges::count(rated, id, &QxLeaderboardRank::entityID) > 0) continue;
    const auto rating = static_cast<std::int32_t>(800 + 10 * std::sqrt(guild.xp));
    players.scores.Set(ratings, id, rating);
    players.scores.Set(std::string(Boards::GLOBAL_GUILD_WAR_FIRST_PLACES), id, rating / 500 - 1);
  }
}

/// Returns nothing if the player is not on the board.
std::vector<Reward> RewardsFor(const Players& players, const Player& player, const LeaderboardData& board,
                               DateTime week) {
  const auto ranks = players.scores.Ranks(board.LeaderboardID, Scores::PeriodOf(board.LeaderboardID, week));
  const auto own = std::ranges::find(ranks, player.id.ToString(), &QxLeaderboardRank::entityID);
  if (own == ranks.end() || board.ThresholdValue != "rank") return {};
  for (const Row tier : player.Data().leaderboardRewardTables[board.RewardTableID])
    if (tier.GetOr("threshold", 0) >= own->rank) return ReadRewards(tier.GetOr("rewardItems", ""));
  return {};
}

}  // namespace

void LetInhabitantsPlay(Players& players) {
  DateTime& lived = players.scores.lived;
  const DateTime now = Now(), first = Scores::PeriodOf("", now, -1).start;
  players.scores.DeleteBefore(now - TimeSpan::FromDays(365));
  RateGuilds(players);
  for (lived = std::max(lived, first); lived <= now; lived = lived + TimeSpan::FromHours(6))
    for (Player* inhabitant : players.Inhabitants()) Play(players, *inhabitant, lived);
}

void RewardPlaces(Players& players, Player& player) {
  LetInhabitantsPlay(players);
  DateTime& week = player.Of<Rewarded>().until;
  for (week = std::max(week, WeekOf(player.created)); week < WeekOf(Now()); week = week + TimeSpan::FromDays(7))
    for (const auto& [id, board] : player.Data().leaderboardData)
      for (const Reward& reward : RewardsFor(players, player, board, week))
        SendVoucher(player, reward, "board_place_rewards");
}

}  // namespace corvane::realm
