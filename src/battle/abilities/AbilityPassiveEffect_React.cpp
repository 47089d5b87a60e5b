/*
 * Turns an event into the effects of a passive. Derived classes define the event and call trigger,
 * which counts it and rolls in IsDue, picks the units, pays through Spend and runs each effect on
 * each unit through React. The counters live in PassiveUse, the cooldown on the ability. trigger
 * doesn't call ShouldReact itself, so a caller has to check that first.
 */
#include "battle/abilities/AbilityPassiveEffect_React.h"

#include "battle/abilities/Ability.h"
#include "battle/abilities/AbilitySecondaryEffect.h"
#include "battle/abilities/UnitList.h"
#include "battle/effects/EffectProcMod.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/BattleEntity.h"
#include "foundation/Random.h"

namespace corvane {

void AbilityPassiveEffect_React::Describe(Fields& f) {
  AbilityPassiveEffect::Describe(f);
  f({"crit_count", "critCount"}, critCount);
  f({"kill_count", "killCount"}, killCount);
  f({"self_only", "selfOnly"}, selfOnly);
  f({"exclude_self", "excludeSelf"}, excludeSelf);
  f({"active_when_dead", "activeWhenDead"}, activeWhenDead);
  f({"phase_restrict", "phaseRestrict"}, phaseRestrict);
  f({"floaty_text", "floatyTextStr"}, floatyTextStr);
  f({"max_uses", "maxUses"}, maxUses);
  f({"max_uses_per_turn", "maxUsesPerTurn"}, maxUsesPerTurn);
  f({"react_threshold", "reactThreshold"}, reactThreshold);
  f({"missed_proc_bonus", "missedProcBonus"}, missedProcBonus);
  f({"reset_bonus_proc_ontrigger", "resetBonusProcOnTrigger"}, resetBonusProcOnTrigger);
  f.List({"effects", "effectBinders"}, effects, secondaryEffectKinds);
  f.List({"proc_mods", "ProcModBinders"}, procMods, effectProcModKinds);
}

// Depends on usesLeft, which Begin fills from maxUses, and on usesThisTurn, which turnBegin
// clears. A derived class that overrides either must keep that step: with usesLeft still 0 the
// passive would never react.
bool AbilityPassiveEffect_React::ShouldReact(const PassiveUse& use) const {
  return use.ability->active && (activeWhenDead || !use.owner->Dead) && use.ability->cooldownRemaining < 1 &&
         use.usesLeft > 0 && use.usesThisTurn < maxUsesPerTurn;
}

bool AbilityPassiveEffect_React::IsDue(PassiveUse& use, MissionInstance& mission, BattleEntity* attacker,
                                       BattleEntity& target, AttackRecord* record) const {
  // Events below the threshold don't roll. With reactThreshold 3 the first two return here and the
  // third rolls. Only Spend clears the count, so after a failed roll the very next event rolls
  // again.
  if (++use.reactCount < reactThreshold) return false;
  float chance = use.proc + use.missedProcBonus;
  for (const auto& mod : procMods) chance += mod->getAppliedMod(mission, attacker, target, record);
  if (chance > Random::rollPercent()) return true;
  // Each miss raises the later chances: with proc 0.2 and missedProcBonus 0.1, successive rolls
  // use 0.2, 0.3 and 0.4 before mods.
  use.missedProcBonus += missedProcBonus;
  return false;
}

void AbilityPassiveEffect_React::Spend(PassiveUse& use) const {
  if (resetBonusProcOnTrigger) use.missedProcBonus = 0;
  use.ability->cooldownRemaining = use.ability->cooldown();
  use.reactCount = 0;
  ++use.usesThisTurn;
  --use.usesLeft;
}

void AbilityPassiveEffect_React::trigger(PassiveUse& use, MissionInstance& mission, BattleEntity* attacker,
                                         BattleEntity& target, AttackPacket* packet, Show& show,
                                         AttackRecord* record) const {
  if (!IsDue(use, mission, attacker, target, record)) return;
  UnitList units;
  getTargets(use, mission, attacker, &target, units);
  // Without a unit to affect, nothing is spent: the count stays at the threshold or above, and no
  // use or cooldown is lost.
  if (units.empty()) return;
  // Paid before the effects run, so an event that they set off already meets the new cooldown and
  // use counts. The price stands even if React then refuses.
  Spend(use);
  for (BattleEntity* unit : units) {
    bool hasReacted = false;
    for (const auto& effect : effects)
      hasReacted |= React(use, *effect, mission, attacker, target, *unit, packet, show, record);
    if (hasReacted && !floatyTextStr.empty()) show.FloatyText(*use.owner, FloatyTextType::Status, floatyTextStr);
  }
}

void AbilityPassiveEffect_React::trigger(PassiveUse& use, MissionInstance& mission, BattleEntity* attacker,
                                         BattleEntity& target, AttackPacket* packet, Show& show) const {
  if (mission.currentAttackRecord)
    return trigger(use, mission, attacker, target, packet, show, mission.currentAttackRecord);
  // This record lives only until the call returns, so nothing may keep its pointer.
  AttackRecord record(attacker, nullptr, use.owner);
  trigger(use, mission, attacker, target, packet, show, &record);
}

bool AbilityPassiveEffect_React::React(PassiveUse& use, const AbilitySecondaryEffect& effect, MissionInstance& mission,
                                       BattleEntity* attacker, BattleEntity& target, BattleEntity& unit,
                                       AttackPacket* packet, Show& show, AttackRecord* record) const {
  BattleEntity& owner = *use.owner;
  const EffectType type = effect.requestedType();
  // A free attack is queued instead of going through applyEffect, so the effect's own chance is
  // rolled here, on top of the roll in IsDue.
  if (type == EffectType::FreeAttack) {
    if (owner.hasEffectOfType(EffectType::FreeAttacking)) return false;
    float chance = effect.proc;
    for (const auto& mod : effect.procMods) chance += mod->getAppliedMod(mission, &owner, unit, record);
    if (Random::rollPercent() >= chance) return false;
    mission.queueSpecialAction({.actionType = SpecialActionType::FreeAttack,
                                .activator = &owner,
                                .target = TargetOfFreeAttack(attacker, target),
                                .str1 = effect.str1,
                                .str2 = effect.str2});
    return true;
  }
  if (type == EffectType::CounterAttackInstant) {
    // A counter goes to the attacker, whichever unit was picked. Refusing reflected damage and
    // counterattacks keeps two units from answering each other without end.
    if (!attacker || !packet || packet->noReact || packet->damageType == DamageType::Reflect || packet->isCounterAttack)
      return false;
    use.ability->applyEffect(mission, effect, owner, *attacker, show, record);
    return true;
  }
  use.ability->applyEffect(mission, effect, owner, unit, show, record);
  return true;
}

BattleEntity* AbilityPassiveEffect_React::TargetOfFreeAttack(BattleEntity* attacker, BattleEntity& target) const {
  return targetting == Targetting::Attacker ? attacker : targetting == Targetting::Target ? &target : nullptr;
}

}  // namespace corvane
