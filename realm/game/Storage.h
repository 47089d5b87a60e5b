#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>

#include "protocol/inventory.h"

namespace corvane::realm {

class Player;

/// How much the player can keep of everything.
QxInventory_InventoryDataMessage Capacities(const Player& player);

/// Whether so many more pieces fit that nobody wears.
bool HasRoomForEquipment(const Player& player, std::size_t added);

/// The level that an offer of more room raises; null for other offers. Throws Refusal when it is not the next step.
std::int32_t* StorageSoldBy(Player& player, std::string_view offer);

}  // namespace corvane::realm
