#pragma once

#include <cstdint>
#include <string>

#include "protocol/equipment.h"
#include "protocol/hero.h"

namespace corvane {
class GameData;
}

namespace corvane::realm {

// Things as the game's tables describe them. They get their keys when a player gets them. Unknown keys throw KeyError.

/// Of its natural stars when none are given. Materials are always at their highest level.
QxItem_HeroItem NewHero(const GameData& data, const std::string& key, std::int32_t stars = 0, std::int32_t level = 1);
/// Also artifacts and crowns. Its slot decides what it strengthens.
QxItem_EquipmentItem NewEquipment(const GameData& data, const std::string& key, std::int32_t stars = 1,
                                  std::int32_t level = 1, QxEquipment_Rarity rarity = {});
QxItem_JewelItem NewJewel(QxEquipment_JewelType type, std::int32_t stars = 1, std::int32_t level = 1);

/// How much experience a hero of these stars has at a level.
std::int64_t HeroXp(const GameData& data, std::int32_t stars, std::int32_t level);

}  // namespace corvane::realm
