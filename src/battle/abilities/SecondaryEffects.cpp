/*
 * Carries out what an ability does beyond its base damage: effects, further damage, healing and
 * shields. A typical apply prepares the packet, lets the mods change it, asks checkForProc whether
 * the effect happens, and then writes the result into the packet and returns true. Stat boosts,
 * and stat damage without a damage stat, add their effect to the target themselves and return
 * false. Many amounts derive from damage in the AttackRecord, so that damage must be recorded
 * before apply runs. The evaluateTarget methods rate a unit as a target without changing it.
 */
#include "battle/abilities/SecondaryEffects.h"

#include "battle/abilities/Ability.h"
#include "battle/abilities/AbilityBaseDamagerMod.h"
#include "battle/abilities/UnitList.h"
#include "battle/effects/CombatEffect.h"
#include "battle/effects/EffectApplyMod.h"
#include "battle/effects/EffectProcMod.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/BattleEntity.h"
#include "foundation/Logger.h"

namespace corvane {

namespace {

/// Returns the damage to the first target of the action.
float DamageOn(const AttackRecord& record, bool total) {
  // Without an original target the damage counts as 0, so healing, shields or damage based on it
  // come to nothing instead of failing.
  return record.originalTarget ? static_cast<float>(record.getDamageOnHero(*record.originalTarget, total)) : 0;
}

/// Returns settings that prevent critical healing and the healing over time of equipment sets.
EffectText HealLimits(bool canCrit, bool canHOT) {
  static const EffectText limits[] = {EffectText("nocritnohot"), EffectText("nocrit"), EffectText("nohot"),
                                      EffectText()};
  // The index must match the order of the array: canCrit adds 2 and canHOT adds 1. A heal that can
  // crit but has no healing over time gets index 2, "nohot"; one with both gets the empty text at
  // 3.
  return limits[(canCrit ? 2 : 0) + (canHOT ? 1 : 0)];
}

// Leaves data2 and str2 alone; Heal fills them afterwards for overhealing. It replaces str1, so
// anything stored there earlier is lost.
void RequestHeal(AttackPacket& packet, float amount, bool canCrit, bool canHOT) {
  packet.effect.type = EffectType::InstantHeal;
  packet.effect.duration = CombatEffect::INSTANT_DURATION;
  packet.effect.data1 = amount;
  packet.effect.str1 = HealLimits(canCrit, canHOT);
}

}  // namespace

void AbilitySecondaryEffect_CombatEffect::Describe(Fields& f) {
  AbilitySecondaryEffect::Describe(f);
  f({"effect", "effectType"}, effectType);
  f({"force_crit", "forceCrit"}, forceCrit);
}

bool AbilitySecondaryEffect_CombatEffect::apply(BattleEntity& attacker, BattleEntity& target, AttackPacket& packet,
                                                MissionInstance& mission, Show& show, AttackRecord& record) const {
  initPacket(packet);
  // Scales data1 and data2 but not the duration. An effectiveness of 1.5 turns a data1 of 200 into
  // 300. A packet without an ability uses the values as defined.
  const float strength = packet.ability ? packet.ability->effectiveness : 1;
  packet.effect.type = effectType;
  packet.effect.data1 = data1 * strength;
  packet.effect.data2 = data2 * strength;
  packet.effect.str1 = str1;
  packet.effect.str2 = str2;
  packet.effect.caresAboutDisenchant = caresAboutDisenchant;
  packet.effect.forceCrit = forceCrit;
  // Runs after the fields are filled, so mods work on the final values. If it ran earlier, the
  // assignments above would overwrite their changes.
  ApplyMods(attacker, target, packet, record);
  return checkForProc(mission, attacker, target, packet, show, record);
}

bool AbilitySecondaryEffect_CombatEffect::useAimBlock() const {
  return CombatEffect::getEffectPolarity(effectType) == EffectPolarity::Negative;
}

bool AbilitySecondaryEffect_CombatEffect::canTargetDead() const { return CombatEffect::canTargetDead(effectType); }

// Rates the effect with data1 as defined, without the ability's effectiveness, and passes on
// neither data2 nor str2.
std::int32_t AbilitySecondaryEffect_CombatEffect::evaluateTarget(BattleEntity& attacker, BattleEntity& target,
                                                                 MissionInstance& mission) const {
  const EffectRequest request{.type = effectType,
                              .duration = duration,
                              .data1 = data1,
                              .str1 = str1,
                              .caresAboutDisenchant = caresAboutDisenchant};
  return CombatEffect::evaluateTarget(request, attacker, target, mission);
}

void AbilitySecondaryEffect_BossTech_BoostStats::Describe(Fields& f) {
  AbilitySecondaryEffect::Describe(f);
  f({"stat", "targetStat"}, targetStat);
  f("perc", perc);
}

bool AbilitySecondaryEffect_BossTech_BoostStats::apply(BattleEntity& attacker, BattleEntity& target, AttackPacket&,
                                                       MissionInstance& mission, Show& show,
                                                       AttackRecord& record) const {
  CombatEffect& boost = MakeLeaderStatEffect(mission, target, targetStat, perc);
  // An effect that the target doesn't accept must not be started. The packet isn't used, hence the
  // return value of false below.
  if (target.addEffect(mission, &attacker, boost, show, &record)) boost.start(mission, show, &record);
  return false;
}

void AbilitySecondaryEffect_DirectDamage::Describe(Fields& f) {
  AbilitySecondaryEffect::Describe(f);
  DescribeTargetChar(f, {"damage_stat_source", "damageSource"}, damageSource);
  f({"damage_stat", "damageStat"}, damageStat);
  f({"damage_scale", "scalingFactor"}, scalingFactor);
  f({"damage_crit_mod", "damageCritMod"}, damageCritMod);
  f({"armor_penetration", "armorPenetration"}, armorPenetration);
  f({"no_react", "noReact"}, noReact);
  f({"damage_type", "damageType"}, damageType);
  f.List({"base_damager_mods", "baseDamagerModBinders"}, baseDamagerMods, baseDamagerModKinds);
}

// Without a damage stat, the base is the total damage already done to the original target: a scale
// of 0.5 after 400 damage gives 200. With one, it is that stat of the unit selected by
// damageSource.
float AbilitySecondaryEffect_DirectDamage::Amount(const BattleEntity& attacker, const BattleEntity& target,
                                                  const AttackRecord& record) const {
  return scalingFactor * (damageStat == StatType::None
                              ? DamageOn(record, true)
                              : SourceOf(damageSource, attacker, target).getStatValue(damageStat));
}

bool AbilitySecondaryEffect_DirectDamage::apply(BattleEntity& attacker, BattleEntity& target, AttackPacket& packet,
                                                MissionInstance& mission, Show& show, AttackRecord& record) const {
  initPacket(packet);
  ApplyMods(attacker, target, packet, record);
  UnitList targets;
  // Only the first of these units is used, as the target that the damager mods see. The amount is
  // still based on the `target` parameter.
  getTargets(targets, mission, target, attacker, targetting, targetCount, false, {}, &record);
  if (targets.empty()) {
    Logger::Warning("got an AbilitySecondaryEffect_DirectDamage that had no valid targets!", Logger::LocalAndRemote,
                    {{"attacker", attacker.XmlName()}});
    return true;
  }
  if (!checkForProc(mission, attacker, target, packet, show, record)) return false;
  // Adds to the power instead of setting it, which keeps whatever the packet already holds.
  packet.initialPower += Amount(attacker, target, record);
  packet.addToStatValue(StatType::Crit, damageCritMod);
  packet.addToStatValue(StatType::ArmorPenetration, armorPenetration);
  // Only ever switches the flag on, so a packet that already had it keeps it even if this effect
  // allows reactions.
  if (noReact) packet.noReact = true;
  // Built once power, crit and penetration are in the packet, because the mods receive that packet
  // and may build on these values.
  const AbilityBaseDamagerMod::Hit hit{mission, attacker, *targets.front(), 0, packet, record, show};
  for (const auto& mod : baseDamagerMods) mod->apply(hit);
  // Comes after the mods, so the damage type from the definition wins over one set by a mod.
  packet.damageType = damageType;
  return true;
}

std::int32_t AbilitySecondaryEffect_DirectDamage::evaluateTarget(BattleEntity&, BattleEntity& target,
                                                                 MissionInstance&) const {
  return target.hasEffectOfType(EffectType::Immunity) ? 0 : 10;
}

// Uses the amount of DirectDamage but stores it in a Bomb effect instead of adding it to the
// packet's power. The crit bonus, armor penetration and damager mods of the base class aren't
// applied here.
bool AbilitySecondaryEffect_Bomb::apply(BattleEntity& attacker, BattleEntity& target, AttackPacket& packet,
                                        MissionInstance& mission, Show& show, AttackRecord& record) const {
  initPacket(packet);
  ApplyMods(attacker, target, packet, record);
  if (!checkForProc(mission, attacker, target, packet, show, record)) return false;
  packet.effect.type = EffectType::Bomb;
  packet.effect.data1 = Amount(attacker, target, record);
  return true;
}

void AbilitySecondaryEffect_StatDamage::Describe(Fields& f) {
  AbilitySecondaryEffect_DirectDamage::Describe(f);
  f({"stat_damage_stattype", "statDamageStatType"}, statDamageStatType);
  f({"stat_damage_scale", "statDamageScale"}, statDamageScale);
  f({"use_last_hit", "useLastHit"}, useLastHit);
}

bool AbilitySecondaryEffect_StatDamage::apply(BattleEntity& attacker, BattleEntity& target, AttackPacket& packet,
                                              MissionInstance& mission, Show& show, AttackRecord& record) const {
  // Works in two ways. With a damage stat, the base class deals damage first and
  // checkActualResults changes the stat once the outcome is known. Without one, damage already
  // recorded for this target is used at once, and false tells the caller that the packet has
  // nothing to apply.
  if (damageStat != StatType::None)
    return AbilitySecondaryEffect_DirectDamage::apply(attacker, target, packet, mission, show, record);
  if (checkForProc(mission, attacker, target, packet, show, record))
    doDamage(static_cast<float>(record.getDamageOnHero(target, !useLastHit)), attacker, target, mission, show, record);
  return false;
}

void AbilitySecondaryEffect_StatDamage::checkActualResults(BattleEntity& attacker, BattleEntity& target,
                                                           MissionInstance& mission, Show& show,
                                                           const AttackPacket& packet, AttackRecord& record) const {
  // Repeats the damageStat test so that the two ways never both act. A hit that did no damage
  // leaves the stat alone.
  if (damageStat != StatType::None && packet.actualDamageDealt > 0)
    doDamage(packet.actualDamageDealt, attacker, target, mission, show, record);
}

void AbilitySecondaryEffect_StatDamage::doDamage(float damage, BattleEntity& attacker, BattleEntity& target,
                                                 MissionInstance& mission, Show& show, AttackRecord& record) const {
  // The effect takes its stat as text, so all names are converted once and then looked up by the
  // stat's value. Every value in statTypeNames must be smaller than the number of entries, or this
  // writes past the end of the array.
  static const auto names = [] {
    std::array<EffectText, std::size(statTypeNames)> texts;
    for (const auto& [stat, name] : statTypeNames) texts[static_cast<std::size_t>(stat)] = EffectText(name);
    return texts;
  }();
  // The change is absolute: 300 damage with a scale of 0.1 gives 30, whatever the size of the
  // stat.
  CombatEffect& effect = CombatEffect::factory(mission, &attacker, target,
                                               {.type = EffectType::StatDamageAbsolute,
                                                .duration = 100,
                                                .data1 = damage * statDamageScale,
                                                .str1 = names[static_cast<std::size_t>(statDamageStatType)]});
  if (target.addEffect(mission, &attacker, effect, show, &record)) effect.start(mission, show, &record);
}

void AbilitySecondaryEffect_Heal::Describe(Fields& f) {
  AbilitySecondaryEffect::Describe(f);
  DescribeTargetChar(f, {"heal_source", "healSource"}, healSource);
  f({"heal_stat", "healStat"}, healStat);
  f({"heal_scale", "scalingFactor"}, scalingFactor);
  f({"can_crit", "canCrit"}, canCrit);
  f({"can_HOT", "canHOT"}, canHOT);
  f({"overheal_mult", "overHealMult"}, overHealMult);
  DescribeText(f, {"overheal_type", "overHealType"}, overHealType);
  f.List({"heal_mods", "healModBinders"}, healMods, effectProcModKinds);
  f.List({"heal_apply_mods", "healApplyModBinders"}, healApplyMods, effectApplyModKinds);
}

bool AbilitySecondaryEffect_Heal::apply(BattleEntity& attacker, BattleEntity& target, AttackPacket& packet,
                                        MissionInstance& mission, Show& show, AttackRecord& record) const {
  if (target.Dead || !checkForProc(mission, attacker, target, packet, show, record)) return false;
  float amount = scalingFactor;
  // Mods add to the scale before it is multiplied by the stat. A scale of 0.25 with a mod of 0.25
  // and a stat of 2000 heals 1000, not 500 plus a fraction.
  for (const auto& mod : healMods) amount += mod->getAppliedMod(mission, &attacker, target, &record);
  amount *= healStat == StatType::None ? DamageOn(record, true)
                                       : SourceOf(healSource, attacker, target).getStatValue(healStat);
  // Without crits the heal stays as it is instead of dropping to zero. With a multiplier of 2 and
  // three crits it grows sixfold, and the kill multiplier below then applies to that result.
  if (critCountMult > 0 && record.totalCrits() > 0) amount *= static_cast<float>(critCountMult * record.totalCrits());
  if (killCountMult > 0 && record.totalKills() > 0) amount *= static_cast<float>(killCountMult * record.totalKills());
  RequestHeal(packet, amount, canCrit, canHOT);
  packet.effect.data2 = overHealMult;
  packet.effect.str2 = overHealType;
  // These mods come last because they adjust the finished heal request, unlike healMods, which
  // change the scale.
  for (const auto& mod : healApplyMods) mod->apply(&attacker, target, packet, &record);
  return true;
}

float AbilitySecondaryEffect_Heal::estimateHealing(const BattleEntity& attacker, const BattleEntity& target) const {
  // Such a heal depends on damage that hasn't been done yet, so the attacker's power stands in for
  // it.
  if (healStat == StatType::None) return attacker.getStatValue(StatType::Power) * scalingFactor;
  return SourceOf(healSource, attacker, target).getStatValue(healStat) * scalingFactor *
         attacker.getStatValue(StatType::HealingOutputBoost);
}

std::int32_t AbilitySecondaryEffect_Heal::evaluateTarget(BattleEntity& attacker, BattleEntity& target,
                                                         MissionInstance&) const {
  const float health = target.getStatValue(StatType::HPPercent);
  if (health > 0.8f || target.hasEffectOfType(EffectType::HealBlock)) return 0;
  // Units below half health get more than 250, for example 275 at a quarter of their health. The
  // cases below give at most 100, so badly hurt units always come first.
  if (health < 0.5f) return static_cast<std::int32_t>((1 - health) * 100) + 200;
  const float estimate = estimateHealing(attacker, target);
  // The part of the heal that would exceed full health. With an estimate of 400 for a unit at 700
  // of 1000, 100 is wasted; that is a quarter, so the score is 75. If more than half is wasted,
  // the score is 0.
  const float over = estimate + target.HP() - target.getStatValue(StatType::HP);
  // Also keeps the division below from seeing an estimate of 0, as long as health isn't above its
  // maximum.
  if (over <= 0) return 100;
  return over / estimate > 0.5f ? 0 : static_cast<std::int32_t>((1 - over / estimate) * 100);
}

void AbilitySecondaryEffect_Leech::Describe(Fields& f) {
  AbilitySecondaryEffect::Describe(f);
  f({"total_damage", "useTotalDamage"}, useTotalDamage);
  f({"can_crit", "canCrit"}, canCrit, true);
  f({"can_HOT", "canHOT"}, canHOT, true);
  DescribeTargetChar(f, {"leech_source", "leechSource"}, leechSource);
}

bool AbilitySecondaryEffect_Leech::apply(BattleEntity& attacker, BattleEntity& target, AttackPacket& packet,
                                         MissionInstance& mission, Show& show, AttackRecord& record) const {
  initPacket(packet);
  ApplyMods(attacker, target, packet, record);
  if (!checkForProc(mission, attacker, target, packet, show, record)) return false;
  // The unit that receives the heal becomes the packet's initial target, while the amount depends
  // on the damage to the record's original target. With 800 damage and a data1 of 0.25, it is
  // healed by 200.
  packet.initialTarget = &target;
  RequestHeal(packet, DamageOn(record, useTotalDamage) * data1, canCrit, canHOT);
  return true;
}

std::int32_t AbilitySecondaryEffect_Leech::evaluateTarget(BattleEntity&, BattleEntity& target, MissionInstance&) const {
  return target.hasEffectOfType(EffectType::Invincibility) ? 0 : 10;
}

void AbilitySecondaryEffect_Shield::Describe(Fields& f) {
  AbilitySecondaryEffect::Describe(f);
  DescribeTargetChar(f, {"shield_source", "shieldSource"}, shieldSource);
  f({"shield_stat", "shieldStat"}, shieldStat);
  f({"use_total_damage", "useTotalDamage"}, useTotalDamage);
  f({"shield_scale", "scalingFactor"}, scalingFactor);
  f({"duration_bump_on_damage", "durationBumpOnDamage"}, durationBumpOnDamage);
}

bool AbilitySecondaryEffect_Shield::apply(BattleEntity& attacker, BattleEntity& target, AttackPacket& packet,
                                          MissionInstance& mission, Show& show, AttackRecord& record) const {
  // Indexed by the bool itself, so "false" must stay first. The flag travels as text because str1
  // holds no other type.
  static const EffectText bumps[] = {EffectText("false"), EffectText("true")};
  initPacket(packet);
  ApplyMods(attacker, target, packet, record);
  if (!checkForProc(mission, attacker, target, packet, show, record)) return false;
  // A shield stat takes precedence, and useTotalDamage matters only without one. Here that flag
  // selects the total of the whole record; in Leech it selects which damage to the original target
  // counts.
  const float base = shieldStat != StatType::None ? SourceOf(shieldSource, attacker, target).getStatValue(shieldStat)
                     : useTotalDamage             ? static_cast<float>(record.totalDamage())
                                                  : DamageOn(record, true);
  packet.effect.type = EffectType::Shield;
  packet.effect.data1 = base * scalingFactor;
  packet.effect.str1 = bumps[durationBumpOnDamage];
  return true;
}

std::int32_t AbilitySecondaryEffect_Shield::evaluateTarget(BattleEntity&, BattleEntity& target,
                                                           MissionInstance&) const {
  if (target.HasEffectOfAnyType({EffectType::Cursed, EffectType::CursedEmpowered})) return 0;
  // The added 1 keeps an unhurt unit above the 0 of a cursed one, so it can still be preferred. A
  // unit that lost a quarter of its health gets 26.
  return static_cast<std::int32_t>(target.getStatValue(StatType::HPPercentLost) * 100) + 1;
}

}  // namespace corvane
