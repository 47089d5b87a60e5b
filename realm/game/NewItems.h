#pragma once

#include <cstdint>
#include <string>

#include "protocol/equipment.h"
#include "protocol/hero.h"

namespace corvane {
class GameData;
}

namespace corvane::realm {

// Items as described in the game's tables. They get their keys when they are given to a player. Unknown keys throw
// KeyError.

/// If `stars` is 0, the hero has its natural stars. Materials always have their highest level.
QxItem_HeroItem NewHero(const GameData& data, const std::string& key, std::int32_t stars = 0, std::int32_t level = 1);
/// Also creates artifacts and crowns. The slot decides which stat is improved.
QxItem_EquipmentItem NewEquipment(const GameData& data, const std::string& key, std::int32_t stars = 1,
                                  std::int32_t level = 1, QxEquipment_Rarity rarity = {});
QxItem_JewelItem NewJewel(QxEquipment_JewelType type, std::int32_t stars = 1, std::int32_t level = 1);

/// Returns the experience of a hero with these stars at the start of a level.
std::int64_t HeroXp(const GameData& data, std::int32_t stars, std::int32_t level);

}  // namespace corvane::realm
