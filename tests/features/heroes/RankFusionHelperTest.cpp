/*
 * Checks how requirement text turns into recipe cells, how cells judge heroes, and which recipe
 * row a hero gets. A cell is split at | into alternative groups and at spaces into conditions,
 * each with an optional value after a colon. Conditions without a value, such as element, compare
 * with the target hero. The last two tests run through the recipes of the real content, where
 * parsing problems show up only in the log or as missing descriptions.
 */
#include "features/heroes/RankFusionHelper.h"

#include "account/Player.h"
#include "battle/units/Character.h"

namespace corvane {
namespace {

using Cell = RankFusionHelper::RecipeCell;
using Type = RankFusionHelper::PartType;

// The hero text gives key, stars, level and the ascended flag, optionally followed by the rank.
// The target is thus a fire knight with 6 stars at level 60.
class RankFusionHelperTest : public PlayerTest {
 protected:
  const std::shared_ptr<Character> target = Character::factoryFromHeroString("knight_fire 6 60 false");
};

TEST_F(RankFusionHelperTest, RecipeCellsMatchHeroes) {
  // For "element stars:4", crab_fire with 5 stars shares the target's element and has more stars
  // than needed, giving "+1". With 3 stars only the number falls short, giving "-0". The water
  // crab fails on its element, which makes it another kind, but its surplus star is still counted:
  // "!1".
  const struct {
    const char* cell;
    const char* hero;
    const char* result;  // + matches, - does not, ! is another kind of hero; then the number of exceeded conditions
  } cases[] = {
      {"element stars:4", "crab_fire 4 1 false", "+0"},
      {"element stars:4", "crab_fire 5 1 false", "+1"},
      {"element stars:4", "crab_fire 3 1 false", "-0"},
      {"element stars:4", "crab_water 5 1 false", "!1"},
      {"archetype", "knight_dark 1 1 false", "+0"},
      {"archetype:CRAB", "crab_water 1 1 false", "+0"},
      {"faction", "crab_water 1 1 false", "!0"},
      {"stars", "crab_fire 6 1 false", "-0"},  // without a number, 60 stars are required
      {"level:many", "crab_fire 6 50 false", "-0"},
      {"rank:2 natstars:1", "knight_fire 6 1 false 2", "+1"},
      {"natstars:1", "rankmat_any 6 1 false", "!0"},
      {"ascended:false", "knight_fire 6 1 true", "+0"},
      {"rankunlocked", "knight_fire 6 1 false 2", "+0"},
      {"rankunlocked", "knight_fire 5 1 false", "-0"},
      {"NatStars:1", "knight_fire 6 1 false", "-0"},  // unknown condition
      {"stars:4|wildcard:20", "knight_fire 3 1 false", "-0"},
  };
  for (const auto& its : cases) {
    const auto match = Cell::FactoryFromRequirement(its.cell, target.get())
                           .MatchesCharacter(*Character::factoryFromHeroString(its.hero));
    // A full match is tested first, so "!" remains for heroes that fail a condition that defines
    // their kind, and "-" for those that could still be raised to fit.
    const std::string result = match.matches ? "+" : match.meetsImportant ? "-" : "!";
    EXPECT_EQ(result + std::to_string(match.exceededRecipeTypes.size()), its.result) << its.cell << " | " << its.hero;
  }
  // Malformed cells in the table, such as NatStars:1 and level:many, do not throw. They fail to
  // match and leave these lines in the log.
  EXPECT_TRUE(log.Contain("Could not find RankRecipe Part matching data!"));
  EXPECT_TRUE(log.Contain("Could not parse rankup recipe"));
  // A cell can be parsed without a target hero. A natstars condition without a number then asks
  // for 3.
  EXPECT_EQ(Cell::FactoryFromRequirement("natstars rank", nullptr).groups[0].parts[0].number, 3);

  // Of the two wildcard parts, the one returned is the 20 that stands alone in its group, not the
  // 5 that is combined with rank:2.
  const Cell cell = Cell::FactoryFromRequirement("rank:2 wildcard:5|wildcard:20", nullptr);
  ASSERT_TRUE(cell.GetWildcardPart());
  EXPECT_EQ(cell.GetWildcardPart()->number, 20);
  EXPECT_EQ(Cell::FactoryFromRequirement("natstars:5 rank:2|wildcard:100", nullptr).GetLocalizedDescription(true),
            "rank_recipe_tooltip_quality_rank_or_wildcard");
}

TEST_F(RankFusionHelperTest, FindsTheRecipeOfTheHeroOrItsKind) {
  // Squire is of archetype page and has natStars 4. For rank 2 its own row squire_r2 is taken
  // although page_r2 exists as well. For rank 3 neither has a row, so the one for its natStars,
  // nat4_r3, is used.
  GameData::SetCurrent(SmallGameData({{"heroes", "heroKey,archetype,natStars\nsquire,page,4\npage,page,4"},
                                      {"rank_recipes",
                                       "recipeID,gold_cost,req1,req2,req3,req4\nsquire_r2,50,x3 stars:4,rank,,rank\n"
                                       "page_r2,60,x0 rank,,,\nnat4_r3,,rank,,,"}}));
  const auto squire = Character::FromHeroKey("squire");
  RankFusionHelper helper;
  helper.InitForHero(*squire);
  ASSERT_TRUE(helper.row);
  EXPECT_EQ(helper.row->recipeID, "squire_r2");
  EXPECT_EQ(helper.row->goldCost, 50);
  // The prefix x3 repeats the first requirement three times and req2 adds one more, which makes 4.
  // The blank req3 ends the list, so the rank in req4 is not read.
  ASSERT_EQ(helper.row->requirements.size(), 4u);  // requirements after an empty one are ignored
  EXPECT_EQ(helper.row->requirements[2].groups[0].parts[0].type, Type::Stars);
  EXPECT_EQ(RankFusionHelper::FactoryForCharacterAndRank(*squire, 3)->recipeID, "nat4_r3");
  helper.InitForHero(*Character::FromHeroKey("page"));
  // The prefix x0 yields no requirement, but the recipe itself is still found.
  EXPECT_TRUE(helper.row && helper.row->requirements.empty());
  // InitForHero looks for the rank that follows the hero's own. From rank 3 this would need a row
  // ending in _r4; there is none, so row is emptied and the failure is logged.
  squire->Rank = 3;
  helper.InitForHero(*squire);
  EXPECT_FALSE(helper.row);
  EXPECT_TRUE(log.Contain("Could not construct Recipe for hero"));
}

TEST_F(RankFusionHelperTest, EveryRecipeOfTheContentIsValid) {
  for (const Row row : GameData::Current().heroRankRecipeData) {
    const auto recipe = RankFusionHelper::FactoryForRecipeID(std::string(row.Key()), *target);
    EXPECT_FALSE(recipe->requirements.empty()) << row.Key();
  }
  // Parsing reports bad conditions in the log instead of throwing, so only an empty log shows that
  // each cell was understood.
  EXPECT_EQ(log.Text(), "");
}

TEST_F(RankFusionHelperTest, EveryRecipeHasADescription) {
  TextTable texts;
  for (SqliteStatement all = GameContent::Database().Prepare("SELECT id, text FROM localization_default"); all.Next();)
    texts.Add(all.Text(0), all.Text(1));
  auto& service = Services::Set(std::make_shared<LocalizationService>());
  service.AddLang("default", [&] { return texts; });
  // Many cells share a description, so a set keeps one copy of each, for both the short and the
  // tooltip form.
  std::set<std::string> read;
  for (const Row row : GameData::Current().heroRankRecipeData) {
    const auto recipe = RankFusionHelper::FactoryForRecipeID(std::string(row.Key()), *target);
    for (const Cell& cell : recipe->requirements)
      for (const bool tooltip : {false, true}) read.insert(cell.GetLocalizedDescription(tooltip));
  }
  EXPECT_TRUE(read.contains("Knight, 4 stars, or 20 Master's Seals"));
  EXPECT_FALSE(read.contains("")) << "a text is missing";
}

}  // namespace
}  // namespace corvane
