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

/// One kind of hero, whether it fights or is there to be fused. Its names are the columns of the heroes table, or else
/// stand behind them here.
struct HeroData {
  HeroData() = default;
  /// Throws FormatError for an unknown type of hero. Other cells that cannot be read leave the defaults.
  explicit HeroData(const Row& row);

  std::string heroKey;
  std::string heroNameKey = "unknown_hero_name";  // heroName
  std::string classNameKey;                       // className
  std::string archetype;                          // the family that its kinds of other elements share
  ElementType element = ElementType::None;
  FactionType faction = FactionType::None;
  HeroType heroType = HeroType::attack;
  std::string subType;
  std::int32_t natStars = 1;
  std::string bundle;
  std::string bundleAscended;
  std::string ascendedXmlName;  // empty when it has no ascended form
  std::string ascendHint;
  std::string ascensionCostTable;

  // What it is good for besides fighting.
  bool isXpHero = false;
  bool isRankXpHero = false;
  bool isEvoHero = false;
  bool isSkillHero = false;
  bool isRankHero = false;
  std::int32_t rankXp = 0;
  float fusionXpBonus = 0;
  float ascendedFusionXpBonus = 0;

  bool isCollectible = false;                         // collectibleTimespanStartOrBool
  std::string releasedTimespanStartOrBool = "false";  // true, false, or the timespan that begins with its release
  std::int32_t collectionSortingPriority = 2147483647;
  std::string ratingVersion;
  float heroViewerOffsetY = 0;
  float heroViewerScale = 1;
  float heroEventViewerScale = 1;

  std::array<std::string, 7> statModStrings;                     // from 1: statMod1 to statMod6
  std::array<std::int32_t, 5> abilityUpgrades{};                 // from 1: ability1upgrades to ability4upgrades
  std::array<std::int32_t, 5> abilityUpgradesAscended{};         // the same with an A behind
  std::array<std::vector<std::string>, 5> rankAbilityAdditions;  // from rank 2: rank2XMLs to rank6XMLs
  StatValues statMods{1};                                        // powerMod and so on
  StatValues ascendedStatMods{1};                                // powerModA
  StatValues artifactStatBonuses{};                              // powerBonusArtifact
  std::vector<std::string> recommendedEquipmentSets;
  std::vector<std::string> recommendedStats;
  std::vector<StatType> disabledCommanderSkills;
};

}  // namespace corvane
