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

/// Who has how many points on which board, for all domains together. A board is there once somebody scores, and begins
/// anew every Monday, but for those that never end, such as the experience that members gave their guild.
class Scores {
 public:
  /// Players and guilds by their keys as text. A moment of another week counts for that.
  void Add(const std::string& board, const std::string& entity, std::int32_t points, DateTime when = Now());
  void Set(const std::string& board, const std::string& entity, std::int32_t score, DateTime when = Now());
  /// For who scores there again.
  void Clear(const std::string& board) { boards_.erase({board, PeriodOf(board, Now())}); }

  struct Period {
    DateTime start, end;  ///< unset for a board that never ends
    auto operator<=>(const Period&) const = default;
  };
  /// The one with that moment, or one so many later.
  static Period PeriodOf(std::string_view board, DateTime when, std::int32_t offset = 0);
  /// The best first, or the lowest, as for times.
  std::vector<QxLeaderboardRank> Ranks(const std::string& board, Period period, bool reverse = false) const;

  /// Until when the inhabitants have scored.
  DateTime lived;

  void Keep(const auto& keep) { keep("boards", boards_), keep("lived", lived); }
  /// Deletes boards that ended before that date.
  void DeleteBefore(DateTime date) {
    std::erase_if(boards_, [&](const auto& board) {
      const Period& period = board.first.second;
      return period.end.IsSet() && period.end < date;
    });
  }

 private:
  std::map<std::pair<std::string, Period>, std::map<std::string, std::int32_t>> boards_;
};

/// On which the guild's members stand by what they gave.
std::string ExperienceBoard(const QxGuild& guild);
/// For the boards of events that go on at that moment.
void ScoreEvents(Players& players, const Player& player, std::string_view currency, std::int32_t spent, DateTime when);
/// Some boards count what players earn or spend. Who brings the guild to another stage of its conquest brings all
/// members their rewards.
void CountForBoards(Players& players, const Player& player, const std::string& currency, std::int64_t paid);
/// What the player did for the guild, or without one for the own name only.
void ScoreConquest(Players& players, const Player& player, std::int32_t points, DateTime when = Now());

}  // namespace corvane::realm
