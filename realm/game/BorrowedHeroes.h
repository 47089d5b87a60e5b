#pragma once

#include <algorithm>
#include <vector>

#include "foundation/Json.h"
#include "foundation/QxGukey.h"
#include "gamedata/GameData.h"
#include "realm/game/GameServer.h"
#include "realm/game/Player.h"

namespace corvane::realm {

/// When today began, for gifts and for friends' heroes.
inline DateTime FriendsDay(const Player& player) {
  const JsonObject& defs = player.Data().gameDefs;
  const TimeSpan reset = TimeSpan::FromHours(defs.GetOr("friends_reset_hour", 0)) +
                         TimeSpan::FromMinutes(defs.GetOr("friends_reset_minutes", 0));
  return (Now() - reset).Date() + reset;
}

/// Whom the player has chosen to help friends.
struct LentHero {
  QxGukey id;
};

/// Friends' heroes who have helped a player today:
/// `player.Of<BorrowedHeroes>().Borrow(request.allyIDs, FriendsDay(player))`.
class BorrowedHeroes {
 public:
  /// Each helps once a day.
  void Borrow(const std::vector<QxGukey>& heroes, DateTime today) {
    for (const QxGukey& hero : heroes)
      if (Has(hero, today)) throw Refusal("label_error");
    heroes_.insert(heroes_.end(), heroes.begin(), heroes.end());
  }
  bool Has(const QxGukey& hero, DateTime today) {
    if (std::exchange(day_, today) != today) heroes_.clear();
    return std::ranges::count(heroes_, hero) > 0;
  }
  void Keep(const auto& keep) { keep("heroes", heroes_), keep("day", day_); }

 private:
  std::vector<QxGukey> heroes_;
  DateTime day_;
};

}  // namespace corvane::realm
