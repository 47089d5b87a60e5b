#include "realm/game/Scores.h"

#include <algorithm>

#include "foundation/Numbers.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "realm/answers/Timespans.h"
#include "realm/game/Players.h"
#include "realm/game/Rewards.h"
#include "realm/game/Vouchers.h"

namespace corvane::realm {
namespace {

using Boards = QxLeaderboard_Definitions;

/// Boards that never end, by the end of their names. The names of a guild's own boards start with its key.
constexpr std::string_view neverEnding[] = {
    Boards::GUILD_TOTAL_XP_SUFFIX,          Boards::GUILD_RATING_LEADERBOARD_SUFFIX,
    Boards::GLOBAL_GUILD_WAR_FIRST_PLACES,  Boards::GLOBAL_GUILD_WAR_RATING_LEADERBOARD_ID,
    Boards::GLOBAL_GUILD_WAR_SECOND_PLACES, Boards::GLOBAL_GUILD_RATING_LEADERBOARD_ID,
    Boards::GLOBAL_GUILD_WAR_THIRD_PLACES,  "leaderboard_corvane_raids"};

bool IsWatched(const LeaderboardData& board, std::string_view currency) {
  return std::ranges::count(Split(board.CurrencyWatches, ','), currency) > 0;
}

/// Returns true if the board's event is active.
bool IsRunning(const GameData& data, std::string_view board, DateTime when) {
  for (const Row group : data.leaderboardGroupData)
    for (const char* column : {"leaderboardID1", "leaderboardID2", "leaderboardID3", "leaderboardID4"})
      if (group.GetOr(column, "") == board && IsOpen(group.GetOr("groupTimespan", ""), when)) return true;
  return false;
}

}  // namespace

Scores::Period Scores::PeriodOf(std::string_view board, DateTime when, std::int32_t offset) {
  const bool isOfWar = board.find("-guildwar-") != std::string_view::npos;  // wars can last past Sunday
  if (isOfWar || std::ranges::any_of(neverEnding, [&](std::string_view end) { return board.ends_with(end); }))
    return {};
  const int sinceMonday = (static_cast<int>(when.Weekday()) + 6) % 7;
  const DateTime start = when.Date() + TimeSpan::FromDays(7 * offset - sinceMonday);
  return {start, start + TimeSpan::FromDays(7)};
}

void Scores::Add(const std::string& board, const std::string& entity, std::int32_t points, DateTime when) {
  std::int32_t& score = boards_[{board, PeriodOf(board, when)}][entity];
  score = SaturatingAdd(score, points);
}
void Scores::Set(const std::string& board, const std::string& entity, std::int32_t score, DateTime when) {
  boards_[{board, PeriodOf(board, when)}][entity] = score;
}

std::vector<QxLeaderboardRank> Scores::Ranks(const std::string& board, Period period, bool reverse) const {
  std::vector<QxLeaderboardRank> ranks;
  const auto found = boards_.find({board, period});
  if (found == boards_.end()) return ranks;
  for (const auto& [entity, score] : found->second) {
    QxLeaderboardRank& rank = ranks.emplace_back();
    rank.entityID = entity;
    rank.score = score;
  }
  std::ranges::stable_sort(ranks, [&](const auto& one, const auto& other) {
    return reverse ? one.score < other.score : one.score > other.score;
  });
  for (std::size_t i = 0; i < ranks.size(); ++i) ranks[i].rank = static_cast<std::int32_t>(i) + 1;
  return ranks;
}

std::string ExperienceBoard(const QxGuild& guild) {
  return guild.guildID.ToString() + "-" + std::string(Boards::GUILD_TOTAL_XP_SUFFIX);
}

/// Sends the rewards of the conquest stages between these two scores to all members.
static void RewardConquest(Players& players, const QxGuild& guild, const GameData& data, std::int64_t before,
                           std::int64_t after) {
  const auto* board = data.leaderboardData.Find(std::string(Boards::GUILD_CONQUEST_LEADERBOARD_SUFFIX));
  if (!board) return;
  for (const Row stage : data.leaderboardRewardTables[board->RewardTableID]) {
    const std::int32_t threshold = stage.GetOr("threshold", 0);
    if (threshold <= before || threshold > after) continue;
    for (const QxGuildMembership& member : guild.members)
      for (const Reward& reward : ReadRewards(stage.GetOr("rewardItems", "")))
        SendVoucher(*players.Find(member.playerID), reward, "guild_conquest_title");
  }
}

void ScoreConquest(Players& players, const Player& player, std::int32_t points, DateTime when) {
  const std::string id = player.id.ToString(), guild = player.guild.ToString();
  players.scores.Add(std::string(Boards::GLOBAL_GUILD_CONQUEST_INDIVIDUAL_LEADERBOARD_ID), id, points, when);
  if (player.guild.IsEmpty()) return;
  players.scores.Add(std::string(Boards::GLOBAL_GUILD_CONQUEST_LEADERBOARD_ID), guild, points, when);
  const std::string own = guild + "-" + std::string(Boards::GUILD_CONQUEST_LEADERBOARD_SUFFIX);
  players.scores.Add(own, id, points, when);
  const Scores::Period week = Scores::PeriodOf(own, when);
  if (week != Scores::PeriodOf(own, Now())) return;
  std::int64_t sum = 0;
  for (const QxLeaderboardRank& rank : players.scores.Ranks(own, week)) sum += rank.score;
  if (const QxGuild* its = players.guilds.Find(player.guild))
    RewardConquest(players, *its, player.Data(), sum - points, sum);
}

void ScoreEvents(Players& players, const Player& player, std::string_view currency, std::int32_t spent, DateTime when) {
  for (const auto& [id, board] : player.Data().leaderboardData) {
    const bool counts =
        board.LeaderboardType == "event" && IsWatched(board, currency) && IsRunning(player.Data(), id, when);
    if (!counts || (board.AppendGuildToLeaderboardID && player.guild.IsEmpty())) continue;
    const std::string owner = board.AppendGuildToLeaderboardID ? player.guild.ToString() + "-" : "";
    players.scores.Add(owner + id, player.id.ToString(), spent, when);
  }
}

void CountForBoards(Players& players, const Player& player, const std::string& currency, std::int64_t paid) {
  if (currency == "trophy")
    players.scores.Set(std::string(Boards::ARENA_GLOBAL_LEADERBOARD_ID), player.id.ToString(),
                       static_cast<std::int32_t>(player.Balance(currency)));
  if (paid > 0) return ScoreEvents(players, player, currency, static_cast<std::int32_t>(paid), Now());
  if (currency == "conquest_points" && paid < 0) ScoreConquest(players, player, static_cast<std::int32_t>(-paid));
}

}  // namespace corvane::realm
