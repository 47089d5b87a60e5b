/*
 * Checks how stars, level, rank and ascension shape a hero: its experience limits, its worth when
 * fused, its power score and its stats as an enemy. The expected numbers are worked out from the
 * rows that SmallHeroes installs before each test. Several tests change a field or send a message
 * after a first reading, to see that the derived value follows.
 */
#include "battle/units/SmallHeroes.h"
#include "protocol/hero.h"

namespace corvane {
namespace {

class CharacterGrowthTest : public SmallHeroes {};

TEST_F(CharacterGrowthTest, StarsLimitTheLevel) {
  const auto knight = Knight();
  // hero_levels has a row 5_4 at 60 XP, but hero_stars ends five stars at level 3, and that limit
  // wins.
  EXPECT_EQ(knight->GetLevelForXp(1'000'000), 3);
  std::int64_t rest = -1;
  EXPECT_EQ(knight->getLevelAfterAddingXp(15, &rest), 2);
  EXPECT_EQ(rest, 5);
  EXPECT_EQ(knight->getLevelAfterAddingXp(std::numeric_limits<std::int64_t>::max(), &rest), 3);
  EXPECT_EQ(rest, 0);
  EXPECT_EQ(knight->getXpMaxForCurrentLevel(), 10);
  knight->XP = 30;
  EXPECT_TRUE(knight->IsMaxLevel());
  EXPECT_EQ(knight->getXpMaxForCurrentLevel(), 0);
  // 30 XP were level 3 at five stars; at six, level 2 starts at 20 and level 3 at 50.
  knight->Stars = 6;  // the level depends on stars, too
  EXPECT_EQ(knight->Level(), 2);
}

TEST_F(CharacterGrowthTest, RanksUnlockAtTheHighestLevel) {
  EXPECT_FALSE(Knight({.stars = 6, .level = 3})->isRankUnlocked());
  EXPECT_TRUE(Knight({.stars = 6, .level = 4})->isRankUnlocked());
  EXPECT_TRUE(Knight({.stars = 5, .rank = 2})->isRankUnlocked());
  EXPECT_EQ(Knight({.stars = 5, .rank = 2})->GetMaxRankXPForRank(), 200);
  EXPECT_EQ(Knight({.stars = 5, .rank = 4})->GetMaxRankXPForRank(), 2147483647);
}

TEST_F(CharacterGrowthTest, GivesExperienceWhenFused) {
  // The base values are 3, 5 and 7 from rows 5_1 to 5_3, each times 1.5.
  struct {
    std::int32_t level;
    std::int32_t xp;
  } cases[] = {{1, 4}, {2, 8}, {3, 10}};  // rounded to even from 4.5, 7.5 and 10.5
  for (const auto& [level, xp] : cases) EXPECT_EQ(Knight({.stars = 5, .level = level})->GetSacrificeXP(0.5f), xp);

  const auto knight = Knight();
  const auto egg = Character::FromHeroKey("egg_fire");
  EXPECT_EQ(egg->GetSacrificeXP(1), 10);
  // The egg's 10 are multiplied by 1.5 because both heroes are fire; the water egg below stays at
  // 10.
  EXPECT_EQ(egg->SacrificeXPForFusion(*knight, 1), 15);
  EXPECT_EQ(Character::FromHeroKey("egg_water")->SacrificeXPForFusion(*knight, 1), 10);
}

TEST_F(CharacterGrowthTest, PowerScoreFollowsGrowth) {
  // 101 * 1.5 gives 151.5; level 2 adds 0.5 to the factor, so 101 * 2 = 202; ascension doubles
  // 151.5 to 303.
  struct {
    Character::Growth growth;
    std::int32_t score;
  } cases[] = {{{.stars = 5}, 152},  // 151.5
               {{.stars = 5, .level = 2}, 202},
               {{.stars = 5, .ascended = true}, 303},
               {{.stars = 6}, 152}};
  for (const auto& [growth, score] : cases) EXPECT_EQ(Knight(growth)->GetPowerScore(), score);
  EXPECT_EQ(Character::FromHeroKey("egg_fire")->GetPowerScore(), 1);

  const auto knight = Knight();
  EXPECT_EQ(knight->GetPowerScore(), 152);
  QxHero_XpUpdateMessage message;
  message.newXp = 10;
  knight->updateFromServerXpMessage(message);
  EXPECT_EQ(knight->GetPowerScore(), 202);
}

TEST_F(CharacterGrowthTest, AbilityUpgradesAreLimited) {
  const auto knight = Knight();
  EXPECT_EQ(knight->GetMaxAbilityUpgrades(0), 5);
  EXPECT_EQ(Knight({.stars = 5, .ascended = true})->GetMaxAbilityUpgrades(0), 8);
  EXPECT_EQ(knight->GetMaxAbilityUpgrades(4), 0);
  EXPECT_EQ(knight->GetMaxAbilityUpgrades(-1), 0);
  knight->AbilityUpgradeCount = {2};
  EXPECT_FALSE(knight->isMaxSkilled(0));
  EXPECT_TRUE(knight->isMaxSkilled(1));
}

TEST_F(CharacterGrowthTest, EnemiesGrowWithTheirNode) {
  const auto knight = Knight();
  knight->applyNPCStatMods(0);
  knight->applyNPCStatMods(-1);
  knight->applyNPCStatMods(7);
  EXPECT_EQ(knight->getStatValue(StatType::Power), 1500);
  // The row hard adds 20 percent power, 1500 to 1800, and 50 percent health, 15000 to 22500.
  knight->applyNPCStatMods(1);
  EXPECT_FLOAT_EQ(knight->getStatValue(StatType::Power), 1800);
  EXPECT_FLOAT_EQ(knight->getStatValue(StatType::HP), 22500);
  EXPECT_FLOAT_EQ(knight->HP(), 22500);

  const Table floors("floors", "mod_power,mod_damage_limit\n2,1000");
  knight->applyNPCStatMods_FromCSVData(floors[0]);
  EXPECT_FLOAT_EQ(knight->getStatValue(StatType::Power), 3600);
  EXPECT_EQ(knight->getStatValue(StatType::DamageLimit), 1000);

  knight->statModOverrides["powerMod"] = 3;
  // Rebuilding starts from the tables again: the earlier factors 1.2 and 2 are gone, and the
  // override 3 replaces powerMod 1.
  knight->InitializeStats();
  EXPECT_EQ(knight->getStatValue(StatType::Power), 4500);
}

TEST_F(CharacterGrowthTest, MeetsATemplate) {
  struct {
    // Stars outweigh levels: six stars at level 1 meet five stars at level 3.
    Character::Growth hero, wanted;
    bool meets;
  } cases[] = {{{.stars = 6}, {.stars = 5, .level = 3}, true},
               {{.stars = 5, .level = 2}, {.stars = 5, .level = 3}, false},
               {{.stars = 5}, {.stars = 5, .ascended = true}, false},
               {{.stars = 5, .ascended = true}, {.stars = 5}, true}};
  for (const auto& [hero, wanted, meets] : cases)
    EXPECT_EQ(Knight(hero)->meetsOrExceedsTemplate(*Knight(wanted)), meets);
}

}  // namespace
}  // namespace corvane
