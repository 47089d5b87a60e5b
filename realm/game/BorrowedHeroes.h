#pragma once

#include <algorithm>
#include <vector>

#include "foundation/Clock.h"
#include "foundation/QxGukey.h"
#include "realm/game/GameServer.h"

namespace corvane::realm {

/// Friends' heroes who have helped a player today: `player.Of<BorrowedHeroes>().Borrow(request.allyIDs)`.
class BorrowedHeroes {
 public:
  /// Each helps once a day.
  void Borrow(const std::vector<QxGukey>& heroes) {
    for (const QxGukey& hero : heroes)
      if (Has(hero)) throw Refusal("label_error");
    heroes_.insert(heroes_.end(), heroes.begin(), heroes.end());
  }
  bool Has(const QxGukey& hero) {
    if (const DateTime today = Clock::UtcNow().Date(); std::exchange(day_, today) != today) heroes_.clear();
    return std::ranges::count(heroes_, hero) > 0;
  }

 private:
  std::vector<QxGukey> heroes_;
  DateTime day_;
};

}  // namespace corvane::realm
