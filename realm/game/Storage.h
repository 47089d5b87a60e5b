#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>
#include <vector>

#include "foundation/QxGukey.h"
#include "protocol/inventory.h"

namespace corvane::realm {

class Player;

/// How much the player can keep of everything.
QxInventory_InventoryDataMessage Capacities(const Player& player);

/// Whether those heroes fit in as well: into the barracks, or, when not active, into the reserve.
bool HasRoomForHeroes(const Player& player, const std::vector<QxGukey>& coming, bool active);

/// The level that an offer of more room raises; null for other offers. Throws Refusal when it is not the next step.
std::int32_t* StorageSoldBy(Player& player, std::string_view offer);

}  // namespace corvane::realm
