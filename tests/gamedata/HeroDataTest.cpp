/*
 * Builds heroes from one-row CSV tables and checks how each kind of cell is converted. Missing or
 * empty cells fall back to defaults, while unknown names are either logged and replaced by None
 * or, for the type of hero, refused with an exception. The helper supplies the key column, so a
 * test writes just the columns it is about.
 */
#include "gamedata/HeroData.h"

#include <gtest/gtest.h>

#include "foundation/Errors.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

HeroData Hero(const std::string& columns, const std::string& cells) {
  // The table is a temporary that is gone once the hero is returned. The key column comes first,
  // so the cells must follow the order of the given columns.
  return HeroData(Table("heroes", "heroKey," + columns + "\nknight," + cells, Table::Cells::Plain)[0]);
}

TEST(HeroData, MissingColumnsHaveDefaults) {
  const HeroData hero = Hero("x", "");
  EXPECT_EQ(hero.heroKey, "knight");
  EXPECT_EQ(hero.natStars, 1);
  EXPECT_EQ(hero.heroType, HeroType::attack);
  EXPECT_EQ(hero.element, ElementType::None);
  EXPECT_EQ(hero.heroNameKey, "unknown_hero_name");
  EXPECT_EQ(hero.releasedTimespanStartOrBool, "false");
  EXPECT_EQ(hero.collectionSortingPriority, 2147483647);
  // A missing modifier is 1 but a missing artifact bonus is 0.
  EXPECT_EQ(hero.statMods[StatType::Speed], 1);
  EXPECT_EQ(hero.artifactStatBonuses[StatType::Lifesteal], 0);
  EXPECT_TRUE(hero.recommendedStats.empty() && hero.disabledCommanderSkills.empty());
}

TEST(HeroData, ReadsItsColumns) {
  const HeroData hero = Hero(
      "element,faction,heroType,natStars,powerMod,powerModA,vampBonusArtifact,statMod6,ability4upgrades,"
      "ability4upgradesA,rank3XMLs,recommendedStats",
      R"(Fire,fae,support,5,1.25,1.5,0.1,+10% power,3,4,"a_x, b_y,,","power, hp")");
  EXPECT_EQ(hero.element, ElementType::Fire);
  EXPECT_EQ(hero.faction, FactionType::Fae);
  EXPECT_EQ(hero.heroType, HeroType::support);
  EXPECT_EQ(hero.natStars, 5);
  EXPECT_EQ(hero.statMods[StatType::Power], 1.25f);
  EXPECT_EQ(hero.ascendedStatMods[StatType::Power], 1.5f);
  EXPECT_EQ(hero.artifactStatBonuses[StatType::Lifesteal], 0.1f);
  EXPECT_EQ(hero.statModStrings[6], "+10% power");
  EXPECT_EQ(hero.abilityUpgrades[4], 3);
  EXPECT_EQ(hero.abilityUpgradesAscended[4], 4);
  // This list is split at commas, trimmed and freed of empty parts. The recommended stats below
  // keep their spaces, hence " hp".
  EXPECT_EQ(hero.rankAbilityAdditions[1], (std::vector<std::string>{"a_x", "b_y"}));
  EXPECT_EQ(hero.recommendedStats, (std::vector<std::string>{"power", " hp"}));
}

TEST(HeroData, OnlyTrueMakesAHeroCollectible) {
  for (const auto& [cell, collectible] : {std::pair{"TRUE", true}, {"1", false}, {"summer", false}, {"", false}})
    EXPECT_EQ(Hero("collectibleTimespanStartOrBool", cell).isCollectible, collectible) << cell;
}

TEST(HeroData, ReportsUnknownNames) {
  const LogLines log;
  // An unknown name still takes its place in the list as None, so the list has as many entries as
  // the cell has names.
  EXPECT_EQ(Hero("disabledCommanderSkills", "\"speed,Bogus\"").disabledCommanderSkills,
            (std::vector{StatType::Speed, StatType::None}));
  EXPECT_TRUE(log.Contain("Bogus"));
  EXPECT_EQ(Hero("element", "fyre").element, ElementType::None);
  EXPECT_TRUE(log.Contain("fyre"));

  try {
    // The type of hero is matched with its case: 'support' is accepted above, but 'Attack' is not
    // 'attack' and throws instead of falling back to the default.
    Hero("heroType", "Attack");
    FAIL();
  } catch (const FormatError& error) {
    EXPECT_STREQ(error.what(), "heroes, row 'knight', column 'heroType': 'Attack' is not a type of hero.");
  }
}

}  // namespace
}  // namespace corvane
