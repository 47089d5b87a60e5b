/*
 * Checks effects that shield a unit: from damage, from death, from healing changes and from other
 * effects. Most tests put effects on the hero, send plain hits through the fixture and compare
 * both the damage let through and the health left. Guards, synergies and reflection also involve a
 * second unit, whose health, stats or paired effect must change along with the hero's.
 */
#include "battle/effects/EffectQueries.h"
#include "battle/effects/SmallFight.h"

namespace corvane {
namespace {

class ProtectiveEffectsTest : public SmallFight {};

TEST_F(ProtectiveEffectsTest, ChangeOrPreventDamage) {
  using enum EffectType;
  const EffectText fire("fire"), bomb("bomb");
  // A Shield of 130 absorbs the first 100, has 30 left for the second hit and so lets 70 through,
  // then 100: 500 - 170 = 330. Evasion uses up one turn of duration per evaded hit. A HealthWard
  // heals 10 percent of 1000 after a hit and is then spent, so two wards undo two hits. Damnation
  // turns the hit into healing of half its size, 500 + 50. Two reductions of 0.2 multiply: 100 *
  // 0.8 * 0.8 = 64.
  struct {
    std::vector<EffectRequest> effects;
    DamageType type;
    std::vector<float> hits;  // what is left of hits of 100 each
    float health;             // afterwards, starting from 500
  } cases[] = {
      {{{.type = Marked}}, DamageType::Default, {125}, 375},
      {{{.type = Marked}}, DamageType::Plague, {100}, 400},
      {{{.type = Marked}}, DamageType::Bomb, {125}, 375},
      {{{.type = Shield, .duration = 5, .data1 = 130}}, DamageType::Default, {0, 70, 100}, 330},
      {{{.type = Evasion, .duration = 2}}, DamageType::Default, {0, 0, 100}, 400},
      {{{.type = Evasion, .duration = 2}}, DamageType::DamageOverTime, {100}, 400},
      {{{.type = HealthWard, .duration = 1}, {.type = HealthWard, .duration = 1}},
       DamageType::Default,
       {100, 100},
       500},
      {{{.type = HealthWard}}, DamageType::Reflect, {100}, 400},
      {{{.type = Damnation}}, DamageType::Default, {0}, 550},
      {{{.type = Invincibility}}, DamageType::Bomb, {0}, 500},
      {{{.type = Immutable}}, DamageType::Dread, {0}, 500},
      {{{.type = PassiveDamageReductionElement, .data1 = 0.2f, .str1 = fire},
        {.type = PassiveDamageReductionElement, .data1 = 0.2f, .str1 = fire}},
       DamageType::Default,
       {64},
       436},
      {{{.type = PassiveDamageTypeResist, .data1 = 0.5f, .str1 = bomb}}, DamageType::Bomb, {50}, 450},
  };
  for (const auto& [effects, type, hits, health] : cases) {
    // Starting at half health leaves room for healing to show, which a full unit would hide.
    hero().SetCurrentHP(500);
    for (const EffectRequest& request : effects) Put(hero(), request);
    for (const float left : hits)
      EXPECT_FLOAT_EQ(Hit(hero(), 100, type, nullptr, ElementType::Fire), left) << static_cast<int>(effects[0].type);
    EXPECT_FLOAT_EQ(hero().HP(), health) << static_cast<int>(effects[0].type);
    hero().ClearEffects(*mission, show, false);
    hero().EffectsDirty(*mission, show);
  }
}

TEST_F(ProtectiveEffectsTest, HealingIsChangedOrBlocked) {
  // The fixture sets both healing percentages to 50, so 100 becomes 150 or 50.
  struct {
    EffectType type;
    float heal;
  } cases[] = {{EffectType::HealBuff, 150}, {EffectType::HealDebuff, 50}, {EffectType::HealBlock, 0}};
  for (const auto& [type, heal] : cases) {
    Put(hero(), type);
    EXPECT_FLOAT_EQ(hero().CheckHealing(*mission, 100, show), heal);
    hero().ClearEffects(*mission, show, false);
  }
}

TEST_F(ProtectiveEffectsTest, ADeathShieldKeepsOneHealthPoint) {
  Put(hero(), EffectType::DeathShield);
  // The second hit finds the hero at 1 health already, which shows that the shield is not used up
  // by the first.
  for (int i = 0; i < 2; ++i) Hit(hero(), 5000);
  EXPECT_EQ(hero().HP(), 1);
}

TEST_F(ProtectiveEffectsTest, ReflectedDamageGoesBackOnce) {
  Put(hero(), EffectType::Reflect);
  Put(enemy(), EffectType::Reflect);
  Hit(hero(), 100);
  // Of the 100, 30 percent goes back to the enemy. Its own Reflect does not answer that, or the
  // hero would fall below 900.
  EXPECT_FLOAT_EQ(enemy().HP(), 970);
  EXPECT_FLOAT_EQ(hero().HP(), 900);
  Hit(hero(), 3);
  EXPECT_FLOAT_EQ(enemy().HP(), 970) << "less than one point is not reflected";
  // Damage by the unit's own effects is not reflected.
  Tick(*Put(hero(), EffectType::DamageOverTime));
  // The small hit left 897, since 30 percent of 3 is only 0.9 and stays below the limit; the tick
  // then takes 5 percent of 1000.
  EXPECT_FLOAT_EQ(hero().HP(), 847);
}

TEST_F(ProtectiveEffectsTest, AGuardTakesTheHits) {
  Put(hero(), EffectType::Guarded, 3, &ally());
  EXPECT_EQ(DefenderOf(hero()), &ally());
  EXPECT_EQ(Hit(hero(), 100), 0);
  EXPECT_FLOAT_EQ(ally().HP(), 900);

  // A renewed guard continues.
  EXPECT_TRUE(Put(hero(), EffectType::Guarded, 3, &ally()));
  EXPECT_EQ(Hit(hero(), 100), 0);
  EXPECT_FLOAT_EQ(ally().HP(), 800);

  // A stunned guard no longer steps in, so the full hit reaches the hero although the Guarded
  // effect is still there.
  Put(ally(), EffectType::Stun);
  EXPECT_EQ(Hit(hero(), 100), 100);

  // A guard cannot be guarded, and both effects end together.
  Put(ally(), EffectType::Guarded, 3, &hero());
  EXPECT_FALSE(ally().hasEffectOfType(EffectType::Guarded));
  EXPECT_TRUE(ally().hasEffectOfType(EffectType::Guarding));
  // Ending the hero's half of the pair by hand must also remove the Guarding half that the ally
  // holds.
  hero().getEffectOfType(EffectType::Guarded)->duration = 0;
  hero().EffectsDirty(*mission, show);
  EXPECT_FALSE(ally().hasEffectOfType(EffectType::Guarding));
}

TEST_F(ProtectiveEffectsTest, ASynergyLendsAPartOfAStat) {
  Put(hero(), {.type = EffectType::GuardedSynergy, .duration = 3, .data1 = 0.1f, .str1 = EffectText("power")}, &ally());
  EXPECT_FLOAT_EQ(ally().getStatValue(StatType::Power), 1100);
  // The lent part follows the hero's current stat: 0.1 of 1000 gives 100, and 0.1 of the buffed
  // 1250 gives 125.
  Put(hero(), EffectType::PowerBuff);
  EXPECT_FLOAT_EQ(ally().getStatValue(StatType::Power), 1125);
}

TEST_F(ProtectiveEffectsTest, SomePreventOthers) {
  using enum EffectType;
  // Cursed refuses a new buff but leaves an older one alone, and a buff that is not dispellable
  // gets past it. Immutable, in contrast, also removes what was there before. Between two Shields
  // the strength decides, not the duration: 50 for 9 turns is refused next to 50 for 2, while 60
  // for 2 replaces 50 for 9.
  struct {
    EffectRequest first, second;
    bool isAccepted, staysFirst;
  } cases[] = {
      {{.type = Cursed}, {.type = PowerBuff}, false, true},
      {{.type = Cursed}, {.type = PowerBuff, .dispellable = false}, true, true},
      {{.type = PowerBuff}, {.type = Cursed}, true, true},
      {{.type = Immunity}, {.type = Stun}, false, true},
      {{.type = Stun}, {.type = Immunity}, true, true},
      {{.type = Immutable}, {.type = PowerBuff}, false, true},
      {{.type = PowerBuff}, {.type = Immutable}, true, false},
      {{.type = PassiveImmunityToSpecificEffects, .str1 = EffectText("sleep,stun")}, {.type = Stun}, false, true},
      {{.type = PassiveImmunityToSpecificEffects, .str1 = EffectText("sleep,stun")}, {.type = Silence}, true, true},
      {{.type = Shield, .duration = 2, .data1 = 50}, {.type = Shield, .duration = 9, .data1 = 50}, false, true},
      {{.type = Shield, .duration = 9, .data1 = 50}, {.type = Shield, .duration = 2, .data1 = 60}, true, false}};
  for (auto [first, second, isAccepted, staysFirst] : cases) {
    CombatEffect* present = Put(hero(), first);
    EXPECT_EQ(Put(hero(), second) != nullptr, isAccepted) << static_cast<int>(first.type);
    // The first effect may have been replaced by now, so its pointer is just compared and not
    // followed.
    EXPECT_EQ(std::ranges::count(hero().Effects(), present) == 1, staysFirst) << static_cast<int>(first.type);
    for (CombatEffect* effect : hero().Effects()) effect->duration = 0;
    hero().EffectsDirty(*mission, show);
  }
}

}  // namespace
}  // namespace corvane
