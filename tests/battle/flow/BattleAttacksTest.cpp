/*
 * Follows whole attacks from the power put into a packet to the health, effects and deaths that
 * result. Hit prepares the packet and passes it to evaluateAttack, with a record that is shared by
 * the hits of a test. The tests vary stats, elements, effects and further units around that one
 * call, and take the modifiers from the mission's numbers where they can.
 */
#include "battle/abilities/SmallBattle.h"

namespace corvane {
namespace {

class BattleAttacksTest : public SmallBattle {
 protected:
  /// By default a hit of 1000, which leaves a health of 9000 if nothing changes it.
  AttackPacket& Hit(float power = 1000, ElementType element = ElementType::None, const EffectRequest& effect = {}) {
    // The mission may return a packet it already holds, so power and effect are set again for
    // every hit, including the empty default effect.
    AttackPacket& packet = mission.GetOrCreatePacket(hero, &foe, element, FactionType::None, nullptr);
    packet.initialPower = power;
    packet.effect = effect;
    return mission.evaluateAttack(hero, foe, packet, show, &record);
  }

  // The order matters: record takes the addresses of hero and foe, so both references must be
  // bound before it.
  BattleEntity& hero = Friend();
  BattleEntity& foe = Foe();
  AttackRecord record{&hero, nullptr, &foe};
};

TEST_F(BattleAttacksTest, StatsAndElementsChangeTheDamage) {
  struct Case {
    const char* what;
    StatType stat;
    float value;
    bool ofHero;
    ElementType element;
    float damage;
  };
  using enum StatType;
  const BattleNumbers& n = mission.numbers;
  hero.SetStatBaseValue(Amp, 1.5f);
  const float strong = 1000 * (1 + n.elementAdvantageDamageMod);
  for (const Case& it : std::initializer_list<Case>{
           {"nothing", Power, 1, true, ElementType::None, 1000},
           {"a sure crit", Crit, 1, true, ElementType::None, 1500},
           {"a resisted crit", CritResist, 1, false, ElementType::None, 1000},
           {"a sure weak hit", Dodge, 1, false, ElementType::None, 1000 * (1 + n.weakHitDamageMod)},
           {"the better element", Power, 1, true, ElementType::Water, strong},
           {"the worse element", Power, 1, true, ElementType::Nature, 1000 * (1 + n.elementDisadvantageDamageMod)},
           {"armour that halves it", Armor, n.armorDilutionFactor, false, ElementType::None, 500},
           {"a limit", DamageLimit, 300, false, ElementType::None, 300}}) {
    BattleEntity& unit = it.ofHero ? hero : foe;
    const float before = unit.getBaseValue(it.stat);
    unit.SetStatBaseValue(it.stat, it.value);
    // A resisted crit proves something only if the hero would otherwise land one for certain.
    if (it.stat == CritResist) hero.SetStatBaseValue(Crit, 1);
    foe.SetCurrentHP(10000);
    // Elements also change the chances of critical and weak hits, so rule both out.
    if (it.element != ElementType::None) foe.SetStatBaseValue(CritResist, 1);
    if (it.element == ElementType::Nature) hero.SetStatBaseValue(Aim, 1);
    EXPECT_NEAR(Hit(1000, it.element).actualDamageDealt, it.damage, 0.1f) << it.what;
    EXPECT_NEAR(foe.HP(), 10000 - it.damage, 1) << it.what;
    // Undoing the case's stat keeps it from adding to the next one, whereas Amp stays at 1.5
    // throughout and shows only in critical hits.
    unit.SetStatBaseValue(it.stat, before);
    foe.SetStatBaseValue(CritResist, 0);
    for (const StatType stat : {Aim, Crit}) hero.SetStatBaseValue(stat, 0);
  }
}

TEST_F(BattleAttacksTest, GuardiansShareTheDamage) {
  BattleEntity& strong = Foe();
  BattleEntity& weak = Foe();
  strong.SetStatBaseValue(StatType::Guardian, 0.3f);
  weak.SetStatBaseValue(StatType::Guardian, 0.2f);
  Hit();
  // The larger Guardian counts in full and the smaller one is scaled by the penalty. The share is
  // then split by the plain stats, 0.3 to 0.2, hence 0.6 and 0.4. With a penalty of 0.5, for
  // example, the share is 0.4: the foe loses 600, the guardians 240 and 160.
  const float share = 0.3f + mission.numbers.guardianStackPenalty * 0.2f;
  EXPECT_NEAR(foe.HP(), 10000 - 1000 * (1 - share), 1);
  EXPECT_NEAR(strong.HP(), 10000 - 1000 * share * 0.6f, 1);
  EXPECT_NEAR(weak.HP(), 10000 - 1000 * share * 0.4f, 1);
}

TEST_F(BattleAttacksTest, ReflectedDamageIsNotReflectedAgain) {
  for (BattleEntity* unit : {&hero, &foe}) unit->SetStatBaseValue(StatType::Reflection, 0.5f);
  Hit();
  EXPECT_EQ(foe.HP(), 9000);
  // Half of the 1000 comes back once. A second reflection would take another 250 from the foe.
  EXPECT_EQ(hero.HP(), 9500);
}

TEST_F(BattleAttacksTest, EffectsNeedNoDamageAndCanHitTheAttacker) {
  Hit(0, ElementType::None, {.type = EffectType::Taunt, .duration = 2});
  EXPECT_TRUE(foe.hasEffectOfType(EffectType::Taunt));
  EXPECT_EQ(foe.HP(), 10000);
  // The word "reverse" in str1 sends the effect to the attacker instead of the one attacked.
  Hit(0, ElementType::None, {.type = EffectType::Silence, .duration = 2, .str1 = EffectText("reverse")});
  EXPECT_TRUE(hero.hasEffectOfType(EffectType::Silence));
  EXPECT_FALSE(foe.hasEffectOfType(EffectType::Silence));
}

TEST_F(BattleAttacksTest, UnitsWithoutHealthDieUnlessShieldedFromDeath) {
  Put(EffectType::DeathShield, foe);
  Hit(20000);
  EXPECT_FALSE(foe.Dead);
  foe.ClearEffects(mission, show, false);
  // Queued so that the last check can show that a unit's death also drops the special action
  // waiting for it.
  mission.queueSpecialAction({.actionType = SpecialActionType::Revenge, .activator = &foe});
  EXPECT_EQ(Hit(20000).kills, 1);
  EXPECT_TRUE(foe.Dead);
  EXPECT_TRUE(record.killedHero(foe));
  EXPECT_EQ(foe.HP(), 0);
  EXPECT_EQ(mission.specialActionForCharacter(foe), SpecialActionType::None);
}

}  // namespace
}  // namespace corvane
