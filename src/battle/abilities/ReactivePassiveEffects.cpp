/*
 * Decides when passive abilities respond to hits, attacks, damage, healing, deaths and effects
 * being applied or purged. Describe binds the settings, and Begin reports side restrictions that
 * make no sense. When an event arrives, its handler compares it with those settings and with the
 * state in PassiveUse, then hands the units involved to the inherited trigger. Phoenix doesn't
 * call trigger: it selects dead units itself, spends the use and queues their resurrection.
 * Handlers are const, so whatever changes from one event to the next belongs in PassiveUse and not
 * in these objects.
 */
#include "battle/abilities/ReactivePassiveEffects.h"

#include "battle/abilities/Ability.h"
#include "battle/abilities/AbilitySecondaryEffect.h"
#include "battle/abilities/UnitList.h"
#include "battle/effects/CombatEffect.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/BattleEntity.h"
#include "foundation/Logger.h"

namespace corvane {

void AbilityPassiveEffect_ReactToHit::reactToHit(PassiveUse& use, MissionInstance& mission, BattleEntity& target,
                                                 AttackPacket& packet, AttackPhase phase, Show& show,
                                                 AttackRecord* record) const {
  // noReact travels with the packet: a DirectDamage effect with `no_react` sets it, so that its
  // damage can't set off reactions to hits.
  if (!ShouldReact(use) || !IsPhase(phase) || !IsAbout(use, &target) || packet.noReact) return;
  // Zero means no requirement. With critCount 2, a packet with one crit is ignored and one with
  // two goes on to the kill check. Both must be met, and only this packet's counts matter.
  if ((critCount != 0 && packet.crits < critCount) || (killCount != 0 && packet.kills < killCount)) return;
  trigger(use, mission, packet.attacker, target, &packet, show, record);
}

void AbilityPassiveEffect_ReactToAttack::Describe(Fields& f) {
  AbilityPassiveEffect_React::Describe(f);
  f({"react_to_freeattacks", "reactToFreeAttacks"}, reactToFreeAttacks);
  f({"react_to_counterattacks", "reactToCounterAttacks"}, reactToCounterAttacks);
  f({"react_to_attacks_only", "reactToAttacksOnly"}, reactToAttacksOnly);
}

void AbilityPassiveEffect_ReactToAttack::reactToAttack(PassiveUse& use, MissionInstance& mission,
                                                       BattleEntity& attacker, AttackPacket& packet, AttackPhase phase,
                                                       Show& show, AttackRecord* record) const {
  // A needed count of -1 tests the packet's flag instead of its count. Other values are minimums:
  // 2 rejects a count of 1, and 0 lets an attack without crits or kills pass.
  const auto hasEnough = [](std::int32_t needed, bool onTarget, std::int32_t count) {
    return needed == -1 ? onTarget : count >= needed;
  };
  // With reactToAttacksOnly, a packet without an ability is rejected too, as nothing shows that it
  // was meant for enemies.
  if (!ShouldReact(use) || (reactToAttacksOnly && !(packet.ability && packet.ability->canHitEnemies()))) return;
  // The two flags are tested independently, so a packet marked as both a free attack and a
  // counterattack needs both settings. By default free attacks pass and counterattacks don't.
  if ((packet.isFreeAttack && !reactToFreeAttacks) || (packet.isCounterAttack && !reactToCounterAttacks)) return;
  // The initialTarget test must stay ahead of the trigger below, which dereferences it.
  if (!IsPhase(phase) || !IsAbout(use, &attacker) || !packet.initialTarget ||
      !hasEnough(critCount, packet.isCritical, packet.crits) ||
      !hasEnough(killCount, packet.killedTarget, packet.kills))
    return;
  trigger(use, mission, packet.attacker, *packet.initialTarget, &packet, show, record);
}

// The attacker in this reaction is the owner or a teammate, so a free attack with the targetting
// `Attacker` goes to the unit that was attacked. Other targettings give null.
BattleEntity* AbilityPassiveEffect_ReactToAttack::TargetOfFreeAttack(BattleEntity*, BattleEntity& target) const {
  return targetting == Targetting::Attacker ? &target : nullptr;
}

// Self counts as valid only where allowsSelf is set, as EffectReaction does for the attacker but
// not for the target.
bool SideRestriction::IsValid() const {
  return side == Targetting::SelfTeam || side == Targetting::EnemyTeam || side == Targetting::DEBUG_None ||
         (allowsSelf && side == Targetting::Self);
}

bool SideRestriction::IsMetBy(const BattleEntity& unit, const BattleEntity& owner) const {
  // This is where an invalid side becomes "None": the stored value stays as it was, but each check
  // passes. Without this line, a Self that isn't allowed would reach the switch and restrict the
  // unit after all.
  if (!IsValid()) return true;
  switch (side) {
    case Targetting::SelfTeam:
      return BattleEntity::IsSameTeam(unit.teamType, owner.teamType);
    case Targetting::EnemyTeam:
      return !BattleEntity::IsSameTeam(unit.teamType, owner.teamType);
    case Targetting::Self:
      // Compares identity, so another unit of the same team or of the same type doesn't count as
      // Self.
      return &unit == &owner;
    default:
      return true;
  }
}

void AbilityPassiveEffect_ReactToDamage::Describe(Fields& f) {
  AbilityPassiveEffect_React::Describe(f);
  f({"target_team_restrict", "targetTeamRestrict"}, targetTeamRestrict.side);
}

// Only reports the problem. The definition is const here and keeps its value; IsMetBy treats it as
// no restriction.
void AbilityPassiveEffect_ReactToDamage::Begin(PassiveUse& use) const {
  AbilityPassiveEffect_React::Begin(use);
  if (!targetTeamRestrict.IsValid())
    Logger::Error(
        "AbilityPassiveEffect_ReactToDamage has invalid targetTeamRestrict.  Allowed values are SelfTeam or EnemyTeam "
        "only.  Changing to None");
}

void AbilityPassiveEffect_ReactToDamage::takeDamage(PassiveUse& use, MissionInstance& mission, BattleEntity& damaged,
                                                    AttackPacket& packet, Show& show) const {
  if (ShouldReact(use) && IsAbout(use, &damaged) && targetTeamRestrict.IsMetBy(damaged, *use.owner))
    trigger(use, mission, packet.attacker, damaged, &packet, show);
}

void AbilityPassiveEffect_HealthThreshold::Describe(Fields& f) {
  AbilityPassiveEffect_React::Describe(f);
  f({"threshold", "healthThreshold"}, healthThreshold);
}

// Triggers on crossing the threshold, not on being below it. With 1000 maximum health and a
// threshold of 0.5, a hit of 200 that leaves 400 triggers, since health went from 0.6 to 0.4. A
// further hit of 100 starts at 0.4 and doesn't, until healing lifts the unit above 0.5 again.
void AbilityPassiveEffect_HealthThreshold::takeDamage(PassiveUse& use, MissionInstance& mission, BattleEntity& damaged,
                                                      AttackPacket& packet, Show& show) const {
  // Compares with the owner directly instead of asking IsAbout, so damage to teammates never
  // counts.
  if (&damaged != use.owner || !ShouldReact(use)) return;
  const float most = damaged.getStatValue(StatType::HP);
  // Health before the hit is rebuilt by adding the damage back, so HP must already be reduced when
  // this runs. The test for a positive maximum comes first to prevent division by zero.
  if (most > 0 && (damaged.HP() + packet.actualDamageDealt) / most > healthThreshold &&
      damaged.HP() / most <= healthThreshold)
    trigger(use, mission, packet.attacker, damaged, &packet, show);
}

// The event names the healer but not the healed unit, so the conditions apply to the healer and
// the owner is passed on as the target. There is no packet to pass, and the amount plays no part.
void AbilityPassiveEffect_ReactToHealing::takeHealing(PassiveUse& use, MissionInstance& mission, BattleEntity* healer,
                                                      float, Show& show) const {
  if (ShouldReact(use) && IsAbout(use, healer)) trigger(use, mission, healer, *use.owner, nullptr, show);
}

void AbilityPassiveEffect_ReactToDeath::Describe(Fields& f) {
  AbilityPassiveEffect_React::Describe(f);
  f("team", team);
  f({"max_living_count", "maxLivingCount"}, maxLivingCount);
  f({"min_living_count", "minLivingCount"}, minLivingCount);
}

bool AbilityPassiveEffect_ReactToDeath::AllowsLivingCount(const PassiveUse& use, const MissionInstance& mission) const {
  // A bound of -1 is switched off. With both off, the team needn't be collected at all.
  if (minLivingCount == -1 && maxLivingCount == -1) return true;
  UnitList living;
  const TeamType own = use.owner->teamType;
  // Only "enemy" counts the opposing team. Any other value, including an empty one, counts the
  // owner's team.
  mission.getEntitiesFromTeam(team == "enemy" ? BaseMissionData::opposingTeam(own) : own, false, true, living);
  const auto count = static_cast<std::int32_t>(living.size());
  // Both bounds are inclusive: a minimum of 1 and a maximum of 2 accept one or two living units,
  // but not none or three.
  return (minLivingCount == -1 || count >= minLivingCount) && (maxLivingCount == -1 || count <= maxLivingCount);
}

void AbilityPassiveEffect_ReactToDeath::characterDied(PassiveUse& use, MissionInstance& mission, BattleEntity& deceased,
                                                      BattleEntity* killer, Show& show, AttackRecord* record) const {
  if (!ShouldReact(use) || !IsAbout(use, &deceased)) return;
  const bool isAlly = BattleEntity::IsSameTeam(deceased.teamType, use.owner->teamType);
  if ((team == "ally" && !isAlly) || (team == "enemy" && isAlly)) return;
  // The living count matters here only if a team is set, while Phoenix checks it in either case.
  if (team.empty() || AllowsLivingCount(use, mission)) trigger(use, mission, killer, deceased, nullptr, show, record);
}

void AbilityPassiveEffect_Phoenix::Describe(Fields& f) {
  AbilityPassiveEffect_ReactToDeath::Describe(f);
  f({"health_perc", "healthPerc"}, healthPerc);
}

void AbilityPassiveEffect_Phoenix::characterDied(PassiveUse& use, MissionInstance& mission, BattleEntity& deceased,
                                                 BattleEntity* killer, Show& show, AttackRecord* record) const {
  // Only deaths in the owner's team count, whatever `team` says; that field merely selects whose
  // living units are counted. The test for a queued DelayedResurrection keeps a second Phoenix
  // from reviving the same unit again.
  if (!BattleEntity::IsSameTeam(deceased.teamType, use.owner->teamType) || !IsAbout(use, &deceased) ||
      !ShouldReact(use) || !deceased.isResurrectable() ||
      mission.characterHasSpecialActionType(deceased, SpecialActionType::DelayedResurrection) ||
      !AllowsLivingCount(use, mission) || !IsDue(use, mission, killer, deceased, record))
    return;
  UnitList units;
  getTargets(use, mission, use.owner, &deceased, units);
  // Leaves before Spend, so a death for which no targets are found doesn't use up the passive.
  // Otherwise one use covers all the units found.
  if (units.empty()) return;
  Spend(use);
  for (BattleEntity* unit : units)
    if (unit->Dead) Revive(use, *unit, mission, show, record);
}

void AbilityPassiveEffect_Phoenix::Revive(PassiveUse& use, BattleEntity& unit, MissionInstance& mission, Show& show,
                                          AttackRecord* record) const {
  // The unit isn't revived here, only queued. It is stored as the activator and the passive's
  // owner as the target, so code that reads this action mustn't swap them.
  mission.queueSpecialAction({.actionType = SpecialActionType::DelayedResurrection,
                              .activator = &unit,
                              .target = use.owner,
                              .ability = use.ability,
                              .data1 = healthPerc});
  // Sets the duration to zero instead of erasing, which leaves the list intact while the loop
  // walks it. EffectsDirty follows once all durations are set.
  for (CombatEffect* effect : unit.Effects())
    if (!effect->persistent) effect->duration = 0;
  unit.EffectsDirty(mission, show);

  // apply needs a record by reference, but the caller may have none. The optional is declared
  // outside the `if` so that a substitute lives until the loop ends.
  std::optional<AttackRecord> empty;
  if (!record) record = &empty.emplace(&unit, use.ability, &unit);
  // The unit is both attacker and target of its effects. They are kept in PostResurrectEffects
  // instead of being added now, while it is still dead. The packet goes back to the pool on every
  // pass, so a `continue` or `return` added here must release it first.
  for (const auto& effect : effects) {
    AttackPacket& packet = mission.GetOrCreatePacket(unit, &unit, ElementType::None, FactionType::None, use.ability);
    if (effect->apply(unit, unit, packet, mission, show, *record) && packet.effect.type != EffectType::None)
      unit.PostResurrectEffects.push_back(&CombatEffect::factory(mission, &unit, unit, packet.effect));
    mission.ReleasePacketToPool(packet);
  }
}

void EffectReaction::Describe(Fields& f) {
  AbilityPassiveEffect_React::Describe(f);
  f({"target_team_restrict", "targetTeamRestrict"}, targetTeamRestrict.side);
  f({"attacker_team_restrict", "attackerTeamRestrict"}, attackerTeamRestrict.side);
  f({"include_positive_effects", "includePositiveEffects"}, includePositiveEffects);
  f({"include_negative_effects", "includeNegativeEffects"}, includeNegativeEffects);
  f({"include_visual_effects_only", "includeVisualEffectsOnly"}, includeVisualEffectsOnly);
  DescribeText(f, {"include_effects", "includedEffectsStr"}, includedEffects);
  DescribeText(f, {"exclude_effects", "excludedEffectsStr"}, excludedEffects);
}

void EffectReaction::Begin(PassiveUse& use) const {
  AbilityPassiveEffect_React::Begin(use);
  const bool isPurged = dynamic_cast<const AbilityPassiveEffect_ReactToEffectPurged*>(this);
  const std::string kind = isPurged ? "AbilityPassiveEffect_ReactToEffectPurged" : "AbilityPassiveEffect_ReactToEffect";
  if (!targetTeamRestrict.IsValid())
    Logger::Error(kind +
                  " has invalid targetTeamRestrict.  Allowed values are SelfTeam or EnemyTeam only.  Changing to None");
  if (!attackerTeamRestrict.IsValid())
    Logger::Error(kind + " has invalid attackerTeamRestrict.  Allowed values are SelfTeam or EnemyTeam " +
                  (isPurged ? "or Self only." : "only or Self.") + "  Changing to None");
}

bool EffectReaction::IsMeant(const PassiveUse& use, const BattleEntity& target, EffectType type) const {
  if (!IsAbout(use, &target) || !targetTeamRestrict.IsMetBy(target, *use.owner)) return false;
  // An empty include list admits all types. Exclusion is tested separately, so a type in both
  // lists is rejected.
  if (!includedEffects.IsEmpty() && !includedEffects.TypeSet().Has(type)) return false;
  if (excludedEffects.TypeSet().Has(type)) return false;
  if (includeVisualEffectsOnly && !CombatEffect::isVisualEffect(type)) return false;
  // Both flags off and both flags on differ: the first skips the polarity test, while the second
  // still rejects effects that are neither positive nor negative.
  if (!includePositiveEffects && !includeNegativeEffects) return true;
  const EffectPolarity polarity = CombatEffect::getEffectPolarity(type);
  return (includePositiveEffects && polarity == EffectPolarity::Positive) ||
         (includeNegativeEffects && polarity == EffectPolarity::Negative);
}

void AbilityPassiveEffect_ReactToEffect::reactToEffect(PassiveUse& use, MissionInstance& mission,
                                                       BattleEntity* attacker, BattleEntity& target,
                                                       CombatEffect& effect, Show& show, AttackRecord* record) const {
  // An effect may have no attacker. It then can't come from the owner, so Self fails, while the
  // other sides let it pass.
  const bool isByRightOne =
      attacker ? attackerTeamRestrict.IsMetBy(*attacker, *use.owner) : attackerTeamRestrict.side != Targetting::Self;
  if (ShouldReact(use) && isByRightOne && IsMeant(use, target, effect.type))
    trigger(use, mission, attacker, target, nullptr, show, record);
}

void AbilityPassiveEffect_ReactToEffectPurged::reactToEffectPurged(PassiveUse& use, MissionInstance& mission,
                                                                   BattleEntity* purger, BattleEntity& target,
                                                                   CombatEffect& effect, Show& show,
                                                                   AttackRecord* record) const {
  // Here an unknown purger passes every attacker restriction, Self included.
  if (ShouldReact(use) && (!purger || attackerTeamRestrict.IsMetBy(*purger, *use.owner)) &&
      IsMeant(use, target, effect.type))
    trigger(use, mission, purger, target, nullptr, show, record);
}

}  // namespace corvane
