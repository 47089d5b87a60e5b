#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/leaderboard.h"
#include "realm/game/Now.h"

namespace corvane {
class QxGuild;
}

namespace corvane::realm {

class Player;
class Players;

/// All leaderboards of the realm. A board is created with its first score and restarts every Monday. A few never end,
/// such as the experience that members earned for their guild. Those of a guild war last until the next one.
class Scores {
 public:
  /// `entity` is the key of a player or guild. Scores count for the week of `when`.
  void Add(const std::string& board, const std::string& entity, std::int32_t points, DateTime when = Now());
  void Set(const std::string& board, const std::string& entity, std::int32_t score, DateTime when = Now());
  /// Removes a player or guild from all boards.
  void Forget(const std::string& entity) {
    for (auto& [board, scores] : boards_) scores.erase(entity);
  }
  /// Deletes all boards whose names begin with `prefix`.
  void DeleteBoards(std::string_view prefix) {
    std::erase_if(boards_, [&](const auto& board) { return board.first.first.starts_with(prefix); });
  }
  /// Removes all scores of the current period.
  void Clear(const std::string& board) { boards_.erase({board, PeriodOf(board, Now())}); }

  struct Period {
    DateTime start, end;  ///< unset if the board never ends
    auto operator<=>(const Period&) const = default;
  };
  /// Returns the period that contains `when`, or one that is `offset` periods later.
  static Period PeriodOf(std::string_view board, DateTime when, std::int32_t offset = 0);
  /// Returns the ranks, highest score first. `reverse` puts the lowest first, as for times.
  std::vector<QxLeaderboardRank> Ranks(const std::string& board, Period period, bool reverse = false) const;

  /// The inhabitants have scored until then.
  DateTime lived;

  void Keep(const auto& keep) { keep("boards", boards_), keep("lived", lived); }
  /// Deletes boards that ended before this date.
  void DeleteBefore(DateTime date) {
    std::erase_if(boards_, [&](const auto& board) {
      const Period& period = board.first.second;
      return period.end.IsSet() && period.end < date;
    });
  }

 private:
  std::map<std::pair<std::string, Period>, std::map<std::string, std::int32_t>> boards_;
};

/// Returns the board of the members' contributions to the guild.
std::string ExperienceBoard(const QxGuild& guild);
/// Scores for the events that are active at that time.
void ScoreEvents(Players& players, const Player& player, std::string_view currency, std::int32_t spent, DateTime when);
/// Counts earned and spent currencies on the boards that use them.
void CountForBoards(Players& players, const Player& player, const std::string& currency, std::int64_t paid);
/// Scores for the guild's conquest, or only for the player without a guild. When the guild reaches a new stage this
/// week, all members get its rewards.
void ScoreConquest(Players& players, const Player& player, std::int32_t points, DateTime when = Now());

}  // namespace corvane::realm
