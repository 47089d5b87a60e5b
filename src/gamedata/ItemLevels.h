#pragma once

#include <cstdint>

#include "gamedata/GameData.h"
#include "protocol/equipment.h"

namespace corvane {

// All of these look into the current game data, unless they are given other data.

/// What a piece of equipment, or a jewel, is worth at a level; no row for a level that there is none of.
Row FindEquipmentLevel(std::int32_t stars, std::int32_t level, bool isCrown,
                       const GameData& data = GameData::Current());
Row FindJewelLevel(std::int32_t stars, std::int32_t level, const GameData& data = GameData::Current());

// What equipment and jewels cost as they rise in level. Prices are lowered by a perk of the player: `decrease` is the
// share that it takes off.

std::int32_t getMaxLevelForEquipmentOfStars(std::int32_t stars, QxEquipment_SlotType slot,
                                            const GameData& data = GameData::Current());
std::int32_t getMaxLevelForJewelOfStars(std::int32_t stars, const GameData& data = GameData::Current());

/// From one level to another, or to the highest when that is lower. Artifacts and crowns are paid in currencies of
/// their own.
std::int32_t getUpgradeCostForEquipment(std::int32_t stars, std::int32_t level, std::int32_t targetLevel,
                                        bool isArtifact, bool isCrown, float decrease,
                                        const GameData& data = GameData::Current());
std::int32_t getUpgradeCostForJewel(std::int32_t stars, std::int32_t level, std::int32_t targetLevel, bool isCrownJewel,
                                    float decrease, const GameData& data = GameData::Current());

std::int32_t getUnequipCostForEquipment(std::int32_t stars, std::int32_t level, bool isCrown, float decrease,
                                        const GameData& data = GameData::Current());
std::int32_t getUnequipCostForJewel(std::int32_t stars, std::int32_t level, float decrease,
                                    const GameData& data = GameData::Current());

}  // namespace corvane
