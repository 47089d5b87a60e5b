#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>
#include <vector>

#include "foundation/QxGukey.h"
#include "protocol/inventory.h"

namespace corvane::realm {

class Player;

/// Returns the limits for everything that the player can store.
QxInventory_InventoryDataMessage Capacities(const Player& player);

/// Returns true if these heroes fit into the barracks, or into the reserve if `active` is false.
bool HasRoomForHeroes(const Player& player, const std::vector<QxGukey>& coming, bool active);

/// Returns the storage level that an offer increases, or null for other offers. Throws Refusal if it is not the next
/// step.
std::int32_t* StorageSoldBy(Player& player, std::string_view offer);

}  // namespace corvane::realm
