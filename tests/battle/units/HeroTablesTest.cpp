/*
 * Checks HeroTables on its own, with small tables whose thresholds are easy to follow. It looks up
 * the XP of a level and the level of an XP value, and what comes back for stars, levels or ranks
 * outside the rows.
 */
#include "battle/units/HeroTables.h"

#include <gtest/gtest.h>

#include "support/SmallGameData.h"

namespace corvane {
namespace {

class HeroTablesTest : public testing::Test {
 protected:
  const HeroTables tables{
      *SmallGameData({{"game_defs", R"({"max_hero_level": 30, "max_hero_level_xp": 5, "rankup_version": 1})"},
                      {"hero_stars", "stars,starCount,maxLevel\n0,0,1\n1,1,3\n2,2,6"},
                      {"hero_levels",
                       "starsAndLevel,xpRequired,sacrificeXp\n1_1,0,1\n1_2,10,1\n"
                       "1_3,30,1\n2_1,0,1\n2_2,5,1\n2_3,15,1\n2_4,40,1\n2_5,100,1"},
                      {"rank_stats", "key,rankmod_power\nnat3_r1,1\nnat3_r2,1.5"}})};
};

TEST_F(HeroTablesTest, LevelsNeedExperience) {
  // There is no row 1_4, so one star cannot reach that level. 99 stars are read as the table's
  // highest, 2, which gives 15.
  struct {
    std::int32_t level, stars;
    std::int64_t xp;
  } cases[] = {{0, 1, 0},   {1, 1, 0}, {2, 1, 10}, {4, 1, HeroTables::outOfReach},
               {5, 1, 100},  // beyond the end of the table, stars do not matter
               {7, 2, 102},  // and each level costs one more
               {3, 99, 15}};
  for (const auto& [level, stars, xp] : cases)
    EXPECT_EQ(tables.xpRequiredForLevelAtStars(level, stars), xp) << level << ' ' << stars;
}

TEST_F(HeroTablesTest, ExperienceGivesALevel) {
  // XP equal to outOfReach must not count as reaching level 4. With two stars, 100 is level 5 and
  // 101 is level 6; 10000 stops at max_hero_level, 30.
  struct {
    std::int64_t xp;
    std::int32_t stars, level;
  } cases[] = {{9, 1, 1},  {10, 1, 2},  {29, 1, 2},    {HeroTables::outOfReach, 1, 3},
               {39, 2, 3}, {101, 2, 6}, {10000, 2, 30}};
  for (const auto& [xp, stars, level] : cases) EXPECT_EQ(tables.LevelForXP(xp, stars), level) << xp << ' ' << stars;
}

TEST_F(HeroTablesTest, MissingRanksChangeNothing) {
  EXPECT_EQ(tables.RankMods(1, 2)[StatType::Power], 1);  // there is no such row
  EXPECT_EQ(tables.RankMods(-1, -1)[StatType::Power], 1);
  EXPECT_EQ(tables.GetMaxStars(), 2);
  // Negative stars use the row for 0.
  EXPECT_EQ(tables.AtStars(-3).maxLevel, 1);
}

}  // namespace
}  // namespace corvane
