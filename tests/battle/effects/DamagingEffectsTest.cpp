/*
 * Tests effects that change health: damage and healing over time, bombs, death sentences and
 * heals. Units start with 1000 health, and Tick stands for one turn of an effect. A test puts an
 * effect on a unit, lets it tick or removes it early, and compares the health that is left.
 * Several also check a second effect that follows, such as a stun, a silence or a shield.
 */
#include "battle/effects/SmallFight.h"

namespace corvane {
namespace {

class DamagingEffectsTest : public SmallFight {};

TEST_F(DamagingEffectsTest, ActEveryTurn) {
  struct {
    EffectType type;
    float health;  // of the carrier after one tick, starting from 500
  } cases[] = {{EffectType::DamageOverTime, 450},
               {EffectType::HealOverTime, 600},
               {EffectType::Dread, 400},
               {EffectType::Plague, 400}};
  for (const auto& [type, health] : cases) {
    hero().SetCurrentHP(500);
    CombatEffect* effect = Put(hero(), type, 2, &enemy());
    Tick(*effect);
    EXPECT_FLOAT_EQ(hero().HP(), health) << static_cast<int>(type);
    // The tick both acts and uses up one of the two turns, so the effect is still in place
    // afterwards.
    EXPECT_EQ(effect->duration, 1);
    hero().ClearEffects(*mission, show, false);
  }
}

TEST_F(DamagingEffectsTest, RemainingDamageCanBeDealtAtOnce) {
  Put(hero(), EffectType::DamageOverTime, 3);
  Put(hero(), EffectType::DamageOverTime, 1);
  Put(hero(), EffectType::Dread, 1, &enemy());
  // Pays out the remaining turns at 50 each: 3 + 1 turns make 200. Dread is not included, as its
  // 100 would leave 700.
  Put(hero(), EffectType::ResolveDOTs);
  EXPECT_FLOAT_EQ(hero().HP(), 800);
  EXPECT_EQ(hero().Effects().size(), 1u);
}

TEST_F(DamagingEffectsTest, DreadPunishesUnitsThatRemoveIt) {
  Put(hero(), EffectType::Dread, 3, &enemy());
  // The ally is the one who removes the Dread, so it loses 50 health and is silenced, and not the
  // hero.
  Put(hero(), {.type = EffectType::Purify, .data1 = 1}, &ally());
  EXPECT_TRUE(hero().Effects().empty());
  EXPECT_FLOAT_EQ(ally().HP(), 950);
  EXPECT_TRUE(ally().hasEffectOfType(EffectType::Silence));
}

TEST_F(DamagingEffectsTest, PlagueSpreads) {
  enemy().SetStatBaseValue(StatType::Aim, 2);
  CombatEffect* plague = Put(hero(), EffectType::Plague, 3, &enemy());
  Tick(*plague);
  // The copy starts with the full 3 turns although the original has used one. It still belongs to
  // the enemy who applied the plague, not to the hero who passed it on.
  const CombatEffect* copy = ally().getEffectOfType(EffectType::Plague);
  ASSERT_TRUE(copy);
  EXPECT_EQ(copy->duration, 3);
  EXPECT_EQ(copy->attacker, &enemy());
}

TEST_F(DamagingEffectsTest, BombsExplodeUnlessRemoved) {
  enum class End { RunsOut, Purged, SetOff };
  // A bomb of 300 takes the hero from 1000 to 700 when it runs out or is set off, and does nothing
  // when purged.
  struct {
    End end;
    float health;
    bool stuns;
  } cases[] = {{End::RunsOut, 700, false}, {End::Purged, 1000, false}, {End::SetOff, 700, true}};
  for (const auto& [end, health, stuns] : cases) {
    // Earlier cases have cost health, so it is restored before the next bomb.
    hero().SetCurrentHP(1000);
    CombatEffect* bomb = Put(hero(), {.type = EffectType::Bomb, .duration = 2, .data1 = 300}, &enemy());
    if (end == End::RunsOut) {
      Tick(*bomb);
      // The first of two turns must pass without damage.
      EXPECT_EQ(hero().HP(), 1000);
      Tick(*bomb);  // its stun waits for the next turn
    } else if (end == End::Purged) {
      bomb->purgeEffect(*mission, nullptr, nullptr, show, EffectType::None);
      hero().EffectsDirty(*mission, show);
    } else {
      // The detonator needs no tick: the damage and the stun both come at once.
      Put(hero(), EffectType::BombDet);
    }
    EXPECT_FLOAT_EQ(hero().HP(), health) << static_cast<int>(end);
    EXPECT_EQ(hero().hasEffectOfType(EffectType::StunBomb), stuns);
    EXPECT_FALSE(hero().hasEffectOfType(EffectType::Bomb));
    hero().ClearEffects(*mission, show, false);
  }
}

TEST_F(DamagingEffectsTest, ADetonationHurtsAllEnemiesOfItsCarrier) {
  // One turn is enough to set it off. The carrier dies, both enemies lose 200, and the ally next
  // to the carrier is spared.
  Tick(*Put(hero(), EffectType::Detonation, 1, &hero()));
  EXPECT_FLOAT_EQ(enemy().HP(), 800);
  EXPECT_FLOAT_EQ(otherEnemy().HP(), 800);
  EXPECT_EQ(ally().HP(), 1000);
  EXPECT_EQ(hero().HP(), 0);
}

TEST_F(DamagingEffectsTest, SentencesKillWhenTheyRunOut) {
  for (const EffectType type : {EffectType::DeathSentence, EffectType::DeathSentenceSoulCut}) {
    // The first sentence leaves the hero dead, so the second one needs another unit.
    BattleEntity& unit = type == EffectType::DeathSentence ? hero() : ally();
    CombatEffect* sentence = Put(unit, type, 2);
    Tick(*sentence);
    EXPECT_FALSE(unit.Dead);
    Tick(*sentence);
    EXPECT_TRUE(unit.Dead);
    // Both kill, but the variant with the soul cut also rules out a resurrection.
    EXPECT_EQ(unit.isResurrectable(), type == EffectType::DeathSentence);
  }
}

TEST_F(DamagingEffectsTest, HealsCanBeCriticalAndBecomeShields) {
  using enum EffectType;
  // The healer's boost turns 100 into 120, and a critical heal into 120 * 1.5 = 180. In the last
  // case 1200 is healed with 300 missing, and half of the other 900 becomes a shield of 450.
  struct {
    float amount, criticalChance, missing;
    EffectRequest heal;
    float health, shield;
  } cases[] = {{100, 0, 500, {}, 620, 0},
               {100, 1, 500, {}, 680, 0},
               {100, 1, 500, {.str1 = EffectText("nocrit")}, 620, 0},
               {1000, 0, 300, {.data2 = 0.5f, .str2 = EffectText("shield")}, 1000, 450}};
  enemy().SetStatBaseValue(StatType::HealingOutputBoost, 1.2f);
  for (auto& [amount, criticalChance, missing, heal, health, shield] : cases) {
    hero().SetCurrentHP(1000 - missing);
    enemy().SetStatBaseValue(StatType::Crit, criticalChance);
    // The table leaves out the type and the amount, so the request is completed here. This is why
    // the loop takes the cases by non-const reference.
    heal.type = InstantHeal;
    heal.data1 = amount;
    Put(hero(), heal, &enemy());
    EXPECT_FLOAT_EQ(hero().HP(), health);
    // The hit is larger than the shield, so what is missing from the damage dealt is the size of
    // the shield.
    EXPECT_EQ(Hit(hero(), 10000), 10000 - shield);
    hero().ClearEffects(*mission, show, false);
  }
}

}  // namespace
}  // namespace corvane
