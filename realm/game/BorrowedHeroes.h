#pragma once

#include <algorithm>
#include <vector>

#include "foundation/Json.h"
#include "foundation/QxGukey.h"
#include "gamedata/GameData.h"
#include "realm/game/GameServer.h"
#include "realm/game/Player.h"

namespace corvane::realm {

/// Returns the start of the current day for gifts and borrowed heroes.
inline DateTime FriendsDay(const Player& player) {
  const JsonObject& defs = player.Data().gameDefs;
  const TimeSpan reset = TimeSpan::FromHours(defs.GetOr("friends_reset_hour", 0)) +
                         TimeSpan::FromMinutes(defs.GetOr("friends_reset_minutes", 0));
  return (Now() - reset).Date() + reset;
}

/// The hero whom the player lends to friends.
struct LentHero {
  QxGukey id;
};

/// Heroes of friends who helped a player today:
///
///   player.Of<BorrowedHeroes>().Borrow(request.allyIDs, FriendsDay(player));
class BorrowedHeroes {
 public:
  /// Throws Refusal if one of them has already helped today.
  void Borrow(const std::vector<QxGukey>& heroes, DateTime today) {
    for (const QxGukey& hero : heroes)
      if (Has(hero, today)) throw Refusal("label_error");
    heroes_.insert(heroes_.end(), heroes.begin(), heroes.end());
  }
  /// Allows the heroes to help again today, because their battle was not fought.
  void Return(const std::vector<QxGukey>& heroes) {
    std::erase_if(heroes_, [&](const QxGukey& hero) { return std::ranges::count(heroes, hero) > 0; });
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
