#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "battle/flow/MissionXML.h"

namespace corvane {

class Character;

/// What the levels of nodes say of a kind of enemy, which is named by a tag: "boss" or "minion".
struct TaggedLevel {
  std::int32_t stars = 1;
  std::int32_t level = 1;
  std::int32_t rank = 1;
};
/// The level is drawn between its least and its greatest.
TaggedLevel getStarsLevelFromTag(std::int32_t nodeLevel, std::string_view tag);
/// How often each of its abilities is upgraded.
std::int32_t getSkillLevelFromTag(std::int32_t nodeLevel, std::string_view tag);

// An enemy as a stage wants it. Null when there is no such hero, which is reported.
std::shared_ptr<Character> CreateEnemyFromXML(const StageXML::EnemyEntry& entry, std::int32_t nodeLevel,
                                              std::int32_t rankModifier = 1);
/// Of the pool's heroes and elements; an index past the end begins again. Null also when the pool has none.
std::shared_ptr<Character> CreateEnemyFromPool(const StageXML::EnemyEntry& entry, const MissionXML::EnemyPool& pool,
                                               std::size_t enemy, std::size_t factor, std::int32_t nodeLevel,
                                               std::int32_t rankModifier = 1);
std::shared_ptr<Character> CreateTower(const StageXML::TowerEntry& entry);

}  // namespace corvane
