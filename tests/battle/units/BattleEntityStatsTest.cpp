/*
 * Checks how a unit's stat values come about: a base raised by rank, artifact and passive buffs,
 * then the effects on the unit, then limits. Values are cached, so whatever changes an input has
 * to announce it, as AppendEffect, SetStatBaseValue and GrowthChanged do. The last test goes
 * through all heroes of the game's own data and compares the explained parts with the value used
 * in battle.
 */
#include "battle/units/BattleOfProbes.h"
#include "battle/units/StatCheck.h"
#include "content/GameContent.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

/// Adds to one stat.
struct Giver final : CombatEffect {
  using CombatEffect::CombatEffect;
  // Adds to what is already in the sums, so that several effects on the same stat pile up instead
  // of replacing each other.
  void AddStats(StatSums& sums) const override {
    sums[stat] = {sums[stat].add + gives.add, sums[stat].share + gives.share, sums[stat].mult + gives.mult};
  }
  StatType stat = StatType::None;
  StatSums::Sum gives;
};

/// Adds another unit's value of the same stat.
struct Follower final : CombatEffect {
  using CombatEffect::CombatEffect;
  // Asks for the other unit's value, which may in turn depend on this one. The attacker must not
  // be null.
  float getStatMod(StatType stat) const override { return attacker->getStatValue(stat); }
};

class BattleEntityStatsTest : public BattleOfProbes {};

TEST_F(BattleEntityStatsTest, EffectsAddUp) {
  // Flat amounts come before multipliers: (450 + 50) * 1.5 = 750. Multipliers add up instead of
  // compounding, so two of 0.25 give 450 * 1.5 = 675, and two shares of 0.5 give 450 * 2 = 900.
  // Large losses stop at a minimum, 50 for armour and 20 for speed.
  struct {
    StatType stat;
    std::vector<StatSums::Sum> effects;
    float value;
  } cases[] = {{StatType::Armor, {}, 450},
               {StatType::Aim, {}, 0},
               {StatType::Armor, {{.mult = 0.25f}, {.mult = 0.25f}}, 675},
               {StatType::Armor, {{.add = 50}, {.mult = 0.5f}}, 750},
               {StatType::Armor, {{.share = 0.5f}, {.share = 0.5f}}, 900},
               {StatType::Armor, {{.add = -1000}}, 50},
               {StatType::Speed, {{.add = -1000}}, 20}};
  for (const auto& [stat, effects, value] : cases) {
    const auto knight = Knight();
    for (const auto& gives : effects) {
      auto& effect = Make<Giver>(*knight);
      // The fields are set before the effect joins the unit, because later changes to them are not
      // announced.
      effect.stat = stat;
      effect.gives = gives;
      knight->AppendEffect(effect);
    }
    EXPECT_FLOAT_EQ(knight->getStatValue(stat), value);
  }
}

TEST_F(BattleEntityStatsTest, BuffsRaiseTheBase) {
  // The flag works differently for the two stats. For health, false compounds, 15000 * 1.1 * 1.1 =
  // 18150, and true adds up, 15000 * 1.2 = 18000. For the crit chance, false adds points, 0.5 +
  // 0.1 + 0.1 = 0.7, and true scales, 0.5 * 1.2 = 0.6.
  struct {
    StatType stat;
    bool isAdditive;
    float value;
  } cases[] = {{StatType::HP, false, 18150},
               {StatType::HP, true, 18000},
               {StatType::Crit, false, 0.7f},
               {StatType::Crit, true, 0.6f}};
  for (const auto& [stat, isAdditive, value] : cases) {
    const auto knight = Knight();
    for (int i = 0; i < 2; ++i) knight->AddPassiveMod(stat, 0.1f, isAdditive);
    EXPECT_FLOAT_EQ(knight->getStatValue(stat), value);
  }
}

TEST_F(BattleEntityStatsTest, RanksAndArtifactsRaiseTheBase) {
  const auto knight = Knight({.stars = 5, .rank = 2});
  // The base of 1500 is raised by half, and the artifact below adds another tenth of the result:
  // 2250 * 1.1 = 2475.
  EXPECT_FLOAT_EQ(knight->getStatValue(StatType::Power), 2250);
  EXPECT_FLOAT_EQ(knight->getStatValue(StatType::Crit), 0.75f);
  EXPECT_FLOAT_EQ(knight->getStatValue(StatType::RankAdvantageDamage), 0.04f);
  knight->IsArtifactEquipped = true;
  // Needed because the flag is set directly, which leaves the values computed above in place.
  knight->GrowthChanged();
  EXPECT_FLOAT_EQ(knight->getStatValue(StatType::Power), 2475);
  EXPECT_FLOAT_EQ(knight->getStatValue(StatType::Crit), 0.8f);

  // Version 0 takes away the bonus of the rank, so the power falls back to 1500. The knight is
  // made anew, after the definitions have changed.
  Use({{"game_defs", R"({"rankup_version": 0})"}});
  EXPECT_FLOAT_EQ(Knight({.stars = 5, .rank = 2})->getStatValue(StatType::Power), 1500);
}

TEST_F(BattleEntityStatsTest, CircularEffectsEnd) {
  const auto a = Knight(), b = Knight();
  a->AppendEffect(Make<Follower>(*a, b.get()));
  EXPECT_EQ(a->getStatValue(StatType::HP), 30000);
  // The change happens on the other unit, yet the value of the first must not stay at its cached
  // 30000.
  b->SetStatBaseValue(StatType::HP, 5000);
  EXPECT_EQ(a->getStatValue(StatType::HP), 20000);
  // Now each follows the other. The inner request for the first unit's health gives only its base,
  // so the sum is 15000 + (5000 + 15000) = 35000 instead of an endless recursion.
  b->AppendEffect(Make<Follower>(*b, a.get()));
  EXPECT_EQ(a->getStatValue(StatType::HP), 35000);
}

TEST_F(BattleEntityStatsTest, OutdatedCachedValuesAreReportedToTesters) {
  const LogLines log;
  // A switch shared by the whole program, so it has to be off again at the end. The checks in
  // between are therefore EXPECTs, which do not leave the test early.
  StatCheck::isOn = true;
  const auto knight = Knight();
  auto& effect = Make<Giver>(*knight);
  effect.stat = StatType::Armor;
  knight->AppendEffect(effect);
  // Asks twice, so that the second request can meet a cached value; as nothing has changed, no
  // report may appear.
  for (int i = 0; i < 2; ++i) EXPECT_FLOAT_EQ(knight->getStatValue(StatType::Armor), 450);
  EXPECT_FALSE(log.Contain("out of sync"));
  effect.gives.add = 50;  // without reporting the change
  // With the check on, the caller gets the fresh value, 450 + 50, and not the outdated one.
  EXPECT_FLOAT_EQ(knight->getStatValue(StatType::Armor), 500);
  EXPECT_TRUE(log.Contain("stat value out of sync")) << log.Text();
  StatCheck::isOn = false;
}

TEST_F(BattleEntityStatsTest, InitiativeHasAMaximum) {
  const auto knight = Knight();
  knight->AddInitiative(140);
  knight->AddInitiative(90);
  // 140 + 90 would be 230; the maximum of 200 also holds for a base set directly.
  EXPECT_EQ(knight->getStatValue(StatType::Initiative), 200);
  knight->SetStatBaseValue(StatType::Initiative, 1000);
  EXPECT_EQ(knight->getStatValue(StatType::Initiative), 200);
}

TEST_F(BattleEntityStatsTest, HealthStaysInItsBounds) {
  const auto knight = Knight();
  knight->SetCurrentHP(6000);
  // 6000 of 15000.
  EXPECT_FLOAT_EQ(knight->getStatValue(StatType::HPPercent), 0.4f);
  EXPECT_FLOAT_EQ(knight->getStatValue(StatType::HPPercentLost), 0.6f);
  knight->SetCurrentHP(1e9f);
  EXPECT_EQ(knight->HP(), 15000);
  // With a maximum of 0 the share has to be 0 and not the result of a division by zero.
  knight->SetStatBaseValue(StatType::HP, 0);
  knight->SetCurrentHP(10);
  EXPECT_EQ(knight->getStatValue(StatType::HPPercent), 0);
}

/// The stat sheet shows the parts, but battles use the value.
TEST(ExplainStatTest, PartsAddUpToTheValue) {
  // The pointer shares ownership with an empty one, so it refers to the data without ever deleting
  // it.
  GameData::SetCurrent({std::shared_ptr<void>(), &GameContent::Data()});
  for (const auto& [key, kind] : GameContent::Data().heroData) {
    const auto hero = Character::factoryBaseCharacterWithLevel(key, {.stars = 6, .level = 40, .rank = 3});
    ASSERT_TRUE(hero);
    for (const auto& [stat, name] : statTypeNames) {
      // The multipliers add up from 1, so parts of 0.1 and 0.2 make 1.3, not 1.32.
      float value = 0, mult = 1;
      for (const StatPart& part : hero->ExplainStat(stat)) {
        value += part.value;
        mult += part.mult;
      }
      const float used = hero->getStatValue(stat);
      // The tolerance is a hundred-thousandth of the value, for rounding when floats are summed in
      // another order. It shrinks to nothing for a stat of 0, which has to match exactly.
      EXPECT_NEAR(std::max(value * mult, 0.0f), used, std::abs(used) * 1e-5f) << key << ' ' << name;
    }
  }
}

}  // namespace
}  // namespace corvane
