#pragma once

#include <cstdint>

#include "gamedata/GameData.h"
#include "protocol/equipment.h"

namespace corvane {

// These functions use the current game data unless other data is passed.

/// Returns the values of a piece of equipment or a jewel at a level, or an empty row if the level does not exist.
Row FindEquipmentLevel(std::int32_t stars, std::int32_t level, bool isCrown,
                       const GameData& data = GameData::Current());
Row FindJewelLevel(std::int32_t stars, std::int32_t level, const GameData& data = GameData::Current());

// Highest levels and costs of equipment and jewels. `decrease` is the discount from the player's perk, as a fraction.

std::int32_t getMaxLevelForEquipmentOfStars(std::int32_t stars, QxEquipment_SlotType slot,
                                            const GameData& data = GameData::Current());
std::int32_t getMaxLevelForJewelOfStars(std::int32_t stars, QxEquipment_JewelType type,
                                        const GameData& data = GameData::Current());

/// Returns the cost from one level to another, at most to the highest one. Artifacts and crowns have their own
/// currencies.
std::int32_t getUpgradeCostForEquipment(std::int32_t stars, std::int32_t level, std::int32_t targetLevel,
                                        bool isArtifact, bool isCrown, float decrease,
                                        const GameData& data = GameData::Current());
std::int32_t getUpgradeCostForJewel(std::int32_t stars, std::int32_t level, std::int32_t targetLevel,
                                    QxEquipment_JewelType type, float decrease,
                                    const GameData& data = GameData::Current());

std::int32_t getUnequipCostForEquipment(std::int32_t stars, std::int32_t level, bool isCrown, float decrease,
                                        const GameData& data = GameData::Current());
std::int32_t getUnequipCostForJewel(std::int32_t stars, std::int32_t level, float decrease,
                                    const GameData& data = GameData::Current());

}  // namespace corvane
