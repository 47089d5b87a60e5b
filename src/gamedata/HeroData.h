#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "foundation/Table.h"
#include "gamedata/ElementType.h"
#include "gamedata/StatType.h"

namespace corvane {

enum class HeroType : std::int32_t { defense, support, attack, material };

constexpr std::pair<HeroType, std::string_view> heroTypeNames[] = {{HeroType::defense, "defense"},
                                                                   {HeroType::support, "support"},
                                                                   {HeroType::attack, "attack"},
                                                                   {HeroType::material, "material"}};

/// A kind of hero, including those that exist only for fusion. Fields have the names of their columns in the heroes
/// table, or the name in the comment.
struct HeroData {
  HeroData() = default;
  /// Throws FormatError for an unknown hero type. Other invalid cells leave the defaults.
  explicit HeroData(const Row& row);

  std::string heroKey;
  std::string heroNameKey = "unknown_hero_name";  // heroName
  std::string classNameKey;                       // className
  std::string archetype;                          // shared by the variants of other elements
  ElementType element = ElementType::None;
  FactionType faction = FactionType::None;
  HeroType heroType = HeroType::attack;
  std::string subType;
  std::int32_t natStars = 1;
  std::string bundle;
  std::string bundleAscended;
  std::string ascendedXmlName;  // empty if the hero cannot ascend
  std::string ascendHint;
  std::string ascensionCostTable;

  // Uses outside of battles.
  bool isXpHero = false;
  bool isRankXpHero = false;
  bool isEvoHero = false;
  bool isSkillHero = false;
  bool isRankHero = false;
  std::int32_t rankXp = 0;
  float fusionXpBonus = 0;
  float ascendedFusionXpBonus = 0;

  bool isCollectible = false;                         // collectibleTimespanStartOrBool
  std::string releasedTimespanStartOrBool = "false";  // true, false, or the timespan that starts with its release
  std::int32_t collectionSortingPriority = 2147483647;
  std::string ratingVersion;
  float heroViewerOffsetY = 0;
  float heroViewerScale = 1;
  float heroEventViewerScale = 1;

  std::array<std::string, 7> statModStrings;              // statMod1 to statMod6; index 0 is unused
  std::array<std::int32_t, 5> abilityUpgrades{};          // ability1upgrades to ability4upgrades; index 0 is unused
  std::array<std::int32_t, 5> abilityUpgradesAscended{};  // the same columns with "A" at the end
  std::array<std::vector<std::string>, 5> rankAbilityAdditions;  // rank2XMLs to rank6XMLs; the first one is for rank 2
  StatValues statMods{1};                                        // powerMod and so on
  StatValues ascendedStatMods{1};                                // powerModA and so on
  StatValues artifactStatBonuses{};                              // powerBonusArtifact and so on
  std::vector<std::string> recommendedEquipmentSets;
  std::vector<std::string> recommendedStats;
  std::vector<StatType> disabledCommanderSkills;
};

}  // namespace corvane
