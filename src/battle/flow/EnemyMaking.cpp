/*
 * Creates the characters of a stage: enemies named by an entry, enemies taken from a pool, and
 * towers. Both ways of making enemies lead to CreateEnemy() and differ in where the hero, element,
 * level values and tag come from. A tag replaces stars, level and rank with values from the node's
 * row in nodeLevelsData. Missing data falls back to 1, or to 0 for skills.
 */
#include "battle/flow/EnemyMaking.h"

#include "battle/units/Character.h"
#include "foundation/EnumTable.h"
#include "foundation/Random.h"
#include "gamedata/GameData.h"

namespace corvane {

namespace {

// A node level outside the table gives an empty row, so that ReadTagged() returns its fallback.
Row LevelRow(std::int32_t nodeLevel) {
  const Table& levels = GameData::Current().nodeLevelsData;
  return nodeLevel >= 0 && static_cast<std::size_t>(nodeLevel) < levels.Size()
             ? levels[static_cast<std::size_t>(nodeLevel)]
             : Row();
}

// The tag is the start of the column's name: "boss" and "MinLvl" read "bossMinLvl".
std::int32_t ReadTagged(const Row& row, std::string_view tag, std::string_view column, std::int32_t fallback) {
  return row && !tag.empty() ? row.GetOr(std::string(tag).append(column), fallback) : fallback;
}

std::shared_ptr<Character> CreateEnemy(const StageXML::EnemyEntry& entry, std::string_view hero, ElementType element,
                                       TaggedLevel level, std::string_view tag, std::int32_t nodeLevel,
                                       std::int32_t rankModifier) {
  if (!tag.empty()) level = getStarsLevelFromTag(nodeLevel, tag);
  // The hero's name and the element, joined by an underscore, identify the base character. The
  // modifier multiplies the rank whether it came from the tag or the caller.
  const auto enemy = Character::factoryBaseCharacterWithLevel(
      std::string(hero) + '_' + std::string(convertToString(element, elementNames)),
      {.stars = level.stars, .level = level.level, .rank = level.rank * rankModifier, .ascended = entry.Ascended},
      QxGukey::IsGukey(entry.HeroGukey) ? QxGukey(entry.HeroGukey) : QxGukey::NewRandom());
  if (!enemy) return nullptr;

  if (const std::int32_t skill = getSkillLevelFromTag(nodeLevel, entry.Tag); skill > 0)
    enemy->AbilityUpgradeCount.assign(6, skill);
  for (const StageXML::EnemyEntryStatMod& mod : entry.EnemyEntryStatMods)
    enemy->statModOverrides[mod.ModKey] = mod.ModValue;
  // The stats are set up again with the overrides before the changes for the node are applied on
  // top.
  if (!enemy->statModOverrides.empty()) enemy->InitializeStats();
  enemy->applyNPCStatMods(nodeLevel);

  if (QxGukey::IsGukey(entry.OwnerGukey)) enemy->SetOwnerGukey(QxGukey(entry.OwnerGukey));
  if (!entry.AIName.empty()) enemy->AIName = entry.AIName;
  // Zero or less means "not given" and keeps the character's own value, as for ApproachMod.
  if (entry.Scale > 0) enemy->VisualScale = entry.Scale;
  if (entry.ApproachMod > 0) enemy->ApproachMult = entry.ApproachMod;
  enemy->IsBoss = entry.Boss;
  enemy->ExternalAbilities = entry.ExternalXMLStrings;
  enemy->AbilityExclusions = entry.AbilityExlusions;
  // Comes after the external abilities and exclusions are set, so that the reload can take them
  // into account.
  enemy->ReloadAbilities();
  enemy->IsArtifactEquipped |= entry.ArtifactEquippedOnBackingCharacter;
  return enemy;
}

}  // namespace

TaggedLevel getStarsLevelFromTag(std::int32_t nodeLevel, std::string_view tag) {
  const Row row = LevelRow(nodeLevel);
  const std::int32_t least = ReadTagged(row, tag, "MinLvl", 1);
  const std::int32_t greatest = ReadTagged(row, tag, "MaxLvl", 1);
  // If the maximum is missing or below the minimum, the minimum is used: 20 without a maximum
  // gives 20 to 20.
  return {.stars = ReadTagged(row, tag, "Stars", 1),
          .level = static_cast<std::int32_t>(Random::Between(least, std::max(least, greatest))),
          .rank = ReadTagged(row, tag, "Rank", 1)};
}

std::int32_t getSkillLevelFromTag(std::int32_t nodeLevel, std::string_view tag) {
  return ReadTagged(LevelRow(nodeLevel), tag, "SkillLevel", 0);
}

std::shared_ptr<Character> CreateEnemyFromXML(const StageXML::EnemyEntry& entry, std::int32_t nodeLevel,
                                              std::int32_t rankModifier) {
  return CreateEnemy(entry, entry.Character, entry.Factor, {entry.Stars, entry.Level, entry.Rank}, entry.Tag, nodeLevel,
                     rankModifier);
}

std::shared_ptr<Character> CreateEnemyFromPool(const StageXML::EnemyEntry& entry, const MissionXML::EnemyPool& pool,
                                               std::size_t enemy, std::size_t factor, std::int32_t nodeLevel,
                                               std::int32_t rankModifier) {
  // An empty list would make the remainders below divide by zero.
  if (pool.Enemies.empty() || !pool.Factors || pool.Factors->empty()) return nullptr;
  // With 3 enemies, index 4 takes entry 1. The entry's tag goes before the pool's, and the pool's
  // own level values count only if both are empty.
  return CreateEnemy(entry, pool.Enemies[enemy % pool.Enemies.size()].BaseCharacter,
                     (*pool.Factors)[factor % pool.Factors->size()].Factor, {pool.Stars, pool.Level, pool.Rank},
                     entry.Tag.empty() ? pool.Tag : entry.Tag, nodeLevel, rankModifier);
}

std::shared_ptr<Character> CreateTower(const StageXML::TowerEntry& entry) {
  return Character::factoryBaseCharacterWithLevel(
      entry.Character + '_' + std::string(convertToString(entry.Factor, elementNames)),
      {.stars = entry.Stars, .level = entry.Level, .rank = entry.Rank, .ascended = entry.Ascended},
      QxGukey::NewRandom());
}

}  // namespace corvane
