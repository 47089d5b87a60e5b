/*
 * Turns the stats of attacker and target into the starting values of an attack packet.
 * PowerOfStats::Of computes the power, and AbilityBaseDamager_Standard::apply writes it into the
 * packet with the other base values. Modifiers that scale the power must come after apply, because
 * it overwrites initialPower.
 */
#include "battle/abilities/AbilityBaseDamager.h"

#include "battle/units/AttackPacket.h"
#include "battle/units/BattleEntity.h"

namespace corvane {

const Kinds<AbilityBaseDamager> baseDamagerKinds = {Kind<AbilityBaseDamager_Standard>{"standard", 0}};

void PowerOfStats::Describe(Fields& f) {
  f({"primary_stat", "primaryStat"}, primaryStat);
  f({"primary_scale", "primaryScalingFactor"}, primaryScalingFactor);
  DescribeTargetChar(f, {"secondary_stat_source", "secondaryStatSource"}, secondaryStatSource);
  f({"secondary_stat", "secondaryStat"}, secondaryStat);
  f({"secondary_scale", "secondaryScalingFactor"}, secondaryScalingFactor);
  DescribeTargetChar(f, {"secondary_stat_root_source", "secondaryStatRootSource"}, secondaryStatRootSource);
  f({"secondary_stat_root", "secondaryRootStat"}, secondaryRootStat);
}

// The second stat adds to the first, and the third only multiplies the second. With stats of 100
// at scale 1, 50 at scale 0.5 and a third of 2, the result is 100 + 25 * 2 = 150.
float PowerOfStats::Of(const BattleEntity& attacker, const BattleEntity& target) const {
  const float power = attacker.getStatValue(primaryStat) * primaryScalingFactor;
  // A negative scale drops the second term instead of subtracting it.
  if (secondaryStat == StatType::None || secondaryScalingFactor <= 0) return power;
  float further = SourceOf(secondaryStatSource, attacker, target).getStatValue(secondaryStat) * secondaryScalingFactor;
  if (secondaryRootStat != StatType::None)
    further *= SourceOf(secondaryStatRootSource, attacker, target).getStatValue(secondaryRootStat);
  return power + further;
}

void AbilityBaseDamager::Describe(Fields& f) {
  f("aoe", aoe);
  f("hits", hits);
  f.List({"hit_fx", "hitFXBinders"}, hitFX, hitDataKinds);
}

void AbilityBaseDamager_Standard::Describe(Fields& f) {
  AbilityBaseDamager::Describe(f);
  power.Describe(f);
  f({"armor_penetration", "armorPenetration"}, armorPenetration);
  f({"damage_type", "damageType"}, damageType);
}

void AbilityBaseDamager_Standard::apply(const BattleEntity& attacker, const BattleEntity& target,
                                        AttackPacket& packet) const {
  packet.initialPower = power.Of(attacker, target);
  packet.addToStatValue(StatType::ArmorPenetration, armorPenetration);
  packet.damageType = damageType;
  packet.aoe = aoe == 1;
}

}  // namespace corvane
