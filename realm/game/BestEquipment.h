#pragma once

#include <vector>

#include "protocol/equipment.h"

namespace corvane {
class QxItem_HeroItem;
}

namespace corvane::realm {

class Player;

/// Returns the equipment that makes the hero strongest, with unused jewels for its empty sockets. Omits worn pieces
/// that stay as they are.
std::vector<QxEquipment_AutoEquipInfo> BestEquipment(const Player& player, const QxItem_HeroItem& hero);

}  // namespace corvane::realm
