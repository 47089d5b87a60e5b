#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "battle/flow/MissionXML.h"

namespace corvane {

class Character;

/// The level data of an enemy for a node, selected by a tag such as "boss" or "minion".
struct TaggedLevel {
  std::int32_t stars = 1;
  std::int32_t level = 1;
  std::int32_t rank = 1;
};
/// Chooses a random level within the range.
TaggedLevel getStarsLevelFromTag(std::int32_t nodeLevel, std::string_view tag);
/// Returns the number of upgrades of each ability.
std::int32_t getSkillLevelFromTag(std::int32_t nodeLevel, std::string_view tag);

// Create an enemy of a stage. Report unknown heroes and return null.
std::shared_ptr<Character> CreateEnemyFromXML(const StageXML::EnemyEntry& entry, std::int32_t nodeLevel,
                                              std::int32_t rankModifier = 1);
/// Chooses a hero and an element from the pool. Indices beyond the end start again. Also returns null if the pool is
/// empty.
std::shared_ptr<Character> CreateEnemyFromPool(const StageXML::EnemyEntry& entry, const MissionXML::EnemyPool& pool,
                                               std::size_t enemy, std::size_t factor, std::int32_t nodeLevel,
                                               std::int32_t rankModifier = 1);
std::shared_ptr<Character> CreateTower(const StageXML::TowerEntry& entry);

}  // namespace corvane
