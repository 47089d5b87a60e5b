/*
 * Fills a HeroData from one row of the heroes table. Most cells are copied by column name, while
 * names of enums, comma-separated lists and columns per stat go through the helpers above the
 * constructor. An unknown hero type stops the load; an unknown element, faction or commander skill
 * is logged and becomes None.
 */
#include "gamedata/HeroData.h"

#include "foundation/EnumTable.h"
#include "foundation/Logger.h"
#include "foundation/TextTools.h"

namespace corvane {
namespace {

/// Reads a name from a cell. Empty cells and unknown names give `None`. Unknown names are reported.
template <class Names>
EnumOf<Names> ReadName(const Row& row, const char* column, const Names& names) {
  const std::string text = row.GetOr(column, "");
  if (text.empty()) return EnumOf<Names>::None;
  if (const auto found = FindEnumIgnoringCase(text, names)) return *found;
  Logger::Error("A hero's " + std::string(column) + " is unknown", Logger::LocalAndRemote,
                {{"hero", std::string(row.Key())}, {column, text}});
  return EnumOf<Names>::None;
}

std::vector<std::string> ReadList(const Row& row, const Column& column) {
  const std::string text = row.GetOr(column, "");
  const auto pieces = Split(text, ',');
  return {pieces.begin(), pieces.end()};
}

/// Columns with a value for each stat: powerMod, armorMod and so on.
class StatColumns {
 public:
  // Builds the column names once by adding the ending to the name of each stat, so Read does not
  // have to join strings for each hero.
  explicit StatColumns(const char* end, std::initializer_list<StatType> more = {}) {
    std::vector<StatType> stats = {StatType::HP,    StatType::Power, StatType::Armor, StatType::Aim,
                                   StatType::Dodge, StatType::Crit,  StatType::Amp,   StatType::Speed};
    stats.insert(stats.end(), more);
    for (const StatType stat : stats)
      columns_.emplace_back(stat, std::string(convertToString(stat, statTypeNames)) + end);
  }
  void Read(const Row& row, StatValues& values) const {
    // A missing column leaves the value that the field started with: 1 for the two sets of
    // modifiers and 0 for the artifact bonuses.
    for (const auto& [stat, column] : columns_) row.Read(column, values[stat]);
  }

 private:
  std::vector<std::pair<StatType, std::string>> columns_;
};
// These give names such as powerMod, powerModA and powerBonusArtifact. The three additional stats
// have columns only among the artifact bonuses.
const StatColumns mods("Mod"), ascendedMods("ModA"),
    artifactBonuses("BonusArtifact", {StatType::HealingReceivedBoost, StatType::Lifesteal, StatType::ArmorPenetration});

}  // namespace

HeroData::HeroData(const Row& row) {
  row.Read("heroKey", heroKey);
  row.Read("heroName", heroNameKey);
  row.Read("className", classNameKey);
  row.Read("archetype", archetype);
  element = ReadName(row, "element", elementNames);
  faction = ReadName(row, "faction", factionNames);
  // A missing type means attack, but a type that is present and unknown is an error.
  const auto type = FindEnum(row.GetOr("heroType", "attack"), heroTypeNames);
  // Fail throws, so the type can be dereferenced below.
  if (!type) row.Fail("heroType", "a type of hero");
  heroType = *type;
  row.Read("subType", subType);
  row.Read("natStars", natStars);
  row.Read("bundle", bundle);
  row.Read("bundleAscended", bundleAscended);
  row.Read("ascendedXmlName", ascendedXmlName);
  row.Read("ascendHint", ascendHint);
  row.Read("ascensionCostTable", ascensionCostTable);

  row.Read("xpHero", isXpHero);
  row.Read("rankXpHero", isRankXpHero);
  row.Read("evoHero", isEvoHero);
  row.Read("skillHero", isSkillHero);
  row.Read("rankHero", isRankHero);
  row.Read("rankXp", rankXp);
  row.Read("fusionXpBonus", fusionXpBonus);
  row.Read("ascendedFusionXpBonus", ascendedFusionXpBonus);

  row.Read("collectibleTimespanStartOrBool", isCollectible);
  row.Read("releasedTimespanStartOrBool", releasedTimespanStartOrBool);
  row.Read("collectionSortingPriority", collectionSortingPriority);
  row.Read("ratingVersion", ratingVersion);
  row.Read("heroViewerOffsetY", heroViewerOffsetY);
  row.Read("heroViewerScale", heroViewerScale);
  row.Read("heroEventViewerScale", heroEventViewerScale);

  for (std::size_t i = 1; i < statModStrings.size(); ++i) row.Read("statMod" + std::to_string(i), statModStrings[i]);
  for (std::size_t i = 1; i < abilityUpgrades.size(); ++i) {
    // For i = 1 the columns are ability1upgrades and ability1upgradesA.
    const std::string column = "ability" + std::to_string(i) + "upgrades";
    row.Read(column, abilityUpgrades[i]);
    row.Read(column + 'A', abilityUpgradesAscended[i]);
  }
  for (std::size_t i = 0; i < rankAbilityAdditions.size(); ++i) {
    // Index 0 reads rank2XMLs and index 4 reads rank6XMLs, so code that uses the array must
    // subtract 2 from the rank.
    rankAbilityAdditions[i] = ReadList(row, "rank" + std::to_string(i + 2) + "XMLs");
    // Spaces go first, because a piece of spaces only becomes empty through this and is then
    // dropped below. "a, ,b" gives a and b.
    for (std::string& name : rankAbilityAdditions[i]) std::erase(name, ' ');
    std::erase(rankAbilityAdditions[i], "");
  }

  mods.Read(row, statMods);
  ascendedMods.Read(row, ascendedStatMods);
  artifactBonuses.Read(row, artifactStatBonuses);
  recommendedEquipmentSets = ReadList(row, "recommendedEquipmentSets");
  recommendedStats = ReadList(row, "recommendedStats");

  for (const std::string& name : ReadList(row, "disabledCommanderSkills")) {
    const auto stat = FindEnumIgnoringCase(name, statTypeMembers);
    if (!stat)
      Logger::Error("Unknown disable commander skill for hero, ignoring.", Logger::LocalAndRemote,
                    {{"hero", heroKey}, {"statType", name}});
    // An unknown name still adds None, so the list keeps the length and order of the pieces in the
    // cell.
    disabledCommanderSkills.push_back(stat.value_or(StatType::None));
  }
}

}  // namespace corvane
