#pragma once

#include <algorithm>
#include <vector>

#include "realm/game/Player.h"

namespace corvane::realm {

/// Sends the requested items to the client in batches before the answer.
template <class Batch, class Item, class Wanted>
void PushInBatches(Player& player, const std::vector<Item>& items, std::vector<Item> Batch::*list, Wanted wanted) {
  constexpr std::size_t size = 50;
  Batch batch;
  for (const Item& item : items) {
    if (!wanted(item)) continue;
    (batch.*list).push_back(item);
    if ((batch.*list).size() < size) continue;
    player.Push(batch);
    (batch.*list).clear();
  }
  if (!(batch.*list).empty()) player.Push(batch);
}

}  // namespace corvane::realm
