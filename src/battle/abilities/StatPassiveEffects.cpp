/*
 * Passive abilities that change stats, apply effects or limit damage when the battle calls their
 * hooks. The hooks are const, so what changes during a battle lives in the PassiveUse: Begin puts
 * the starting number into its value, and the later hooks of the stat buff and the damage limit
 * narrow or multiply it. Buffs act at the start of missions, stages and turns, while the damage
 * rules lower actualDamageDealt in the packet itself, so each one works on what earlier ones left.
 * Ferret keeps no state of its own and derives its stance from the owner's current health.
 */
#include "battle/abilities/StatPassiveEffects.h"

#include "battle/abilities/Ability.h"
#include "battle/abilities/AbilityActivationRestriction.h"
#include "battle/abilities/AbilitySecondaryEffect.h"
#include "battle/abilities/UnitList.h"
#include "battle/effects/CombatEffect.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/BattleEntity.h"

namespace corvane {

using BuffEffect = AbilityPassiveEffect_BuffEffect;
constexpr std::pair<BuffEffect::RefreshInterval, std::string_view> intervalNames[] = {
    {BuffEffect::RefreshInterval::MissionBegin, "mission_begin"},
    {BuffEffect::RefreshInterval::StageBegin, "stage_begin"},
    {BuffEffect::RefreshInterval::TurnBegin, "turn_begin"},
    {BuffEffect::RefreshInterval::StageTurnBegin, "stage_turn_begin"}};
// The parameter only selects the overload by its type; its value is not read.
constexpr const auto& XmlNames(BuffEffect::RefreshInterval) { return intervalNames; }

constexpr std::pair<StageBeginPhase, std::string_view> phaseNames[] = {{StageBeginPhase::NeutralBuffs, "neutral"},
                                                                       {StageBeginPhase::Buffs, "positive"},
                                                                       {StageBeginPhase::Debuffs, "negative"}};
constexpr const auto& XmlNames(StageBeginPhase) { return phaseNames; }

void AbilityPassiveEffect_BuffEffect::Describe(Fields& f) {
  AbilityPassiveEffect::Describe(f);
  f.List({"effects", "effectBinders"}, effects, secondaryEffectKinds);
  f({"refresh", "refreshInterval"}, refreshInterval);
  f({"application_phase", "applicationPhase"}, applicationPhase);
  f({"refresh_on_resurrect", "refreshOnResurrect"}, refreshOnResurrect);
}

// Applies all effects to one unit before moving to the next, with the owner as their source.
// Timing and the owner's death are not checked here, so each hook does that before the call.
void AbilityPassiveEffect_BuffEffect::attachToTargets(PassiveUse& use, MissionInstance& mission, Show& show,
                                                      AttackRecord* record) const {
  UnitList units;
  getTargets(use, mission, use.owner, nullptr, units);
  for (BattleEntity* unit : units)
    if (canAttachToCharacter(use, mission, *unit))
      for (const auto& effect : effects) use.ability->applyEffect(mission, *effect, *use.owner, *unit, show, record);
}

void AbilityPassiveEffect_BuffEffect::missionBegin(PassiveUse& use, MissionInstance& mission, Show& show) const {
  if (use.owner->Dead || refreshInterval != RefreshInterval::MissionBegin) return;
  // This hook is given no record, so it makes one that lives only for this call.
  AttackRecord record(use.owner, use.ability, nullptr);
  attachToTargets(use, mission, show, &record);
}

// Acts only in the phase that equals applicationPhase, so a stage start that goes through several
// phases applies the effects once. StageTurnBegin is accepted here and in selfTurnBegin.
void AbilityPassiveEffect_BuffEffect::stageBegin(PassiveUse& use, MissionInstance& mission, int, Show& show,
                                                 AttackRecord* record, StageBeginPhase phase) const {
  if (phase == applicationPhase && !use.owner->Dead &&
      (refreshInterval == RefreshInterval::StageBegin || refreshInterval == RefreshInterval::StageTurnBegin))
    attachToTargets(use, mission, show, record);
}

// The cooldown is checked only at this point: with StageTurnBegin, an ability that is cooling down
// still applies at the stage start but skips the turn.
void AbilityPassiveEffect_BuffEffect::selfTurnBegin(PassiveUse& use, MissionInstance& mission, Show& show,
                                                    AttackRecord* record) const {
  if (use.ability->cooldownRemaining < 1 && !use.owner->Dead &&
      (refreshInterval == RefreshInterval::TurnBegin || refreshInterval == RefreshInterval::StageTurnBegin))
    attachToTargets(use, mission, show, record);
}

// Repeats the application that the interval would normally give. StageBegin is handled directly
// because stageBegin would also demand a matching phase. For the other intervals both hooks are
// called, and their own interval checks let at most one act. Those hooks ignore a dead owner, so
// Dead must be cleared before this runs.
void AbilityPassiveEffect_BuffEffect::resurrect(PassiveUse& use, MissionInstance& mission, Show& show,
                                                AttackRecord* record) const {
  if (!refreshOnResurrect) return;
  if (refreshInterval == RefreshInterval::StageBegin) return attachToTargets(use, mission, show, record);
  selfTurnBegin(use, mission, show, record);
  missionBegin(use, mission, show);
}

void AbilityPassiveEffect_StatBuff::Describe(Fields& f) {
  AbilityPassiveEffect::Describe(f);
  f("stat", stat);
  f("perc", perc);
  f("party", party);
  f({"based_on_xmls", "basedonXMLString"}, basedonXMLs);
  f({"use_mult", "useMult"}, useMult);
  f({"is_additive", "isAdditive"}, isAdditive);
  f({"base_count", "baseCount"}, baseCount);
}

// Needs Begin to have set use.value to perc, and multiplies it in place, so it should run once per
// Begin. With perc 0.1, baseCount 1 and two matching units the count is 3: useMult gives 0.3,
// otherwise the value stays 0.1. A count of 0 gives 0 in both cases.
void AbilityPassiveEffect_StatBuff::missionBegin(PassiveUse& use, MissionInstance& mission, Show&) const {
  UnitList side;
  mission.getEntitiesFromTeam(use.owner->teamType, false, true, side);
  if (!basedonXMLs.empty()) {
    // Counts units, not definitions: two units with the same listed name count twice, while a name
    // listed twice adds nothing.
    const float count = baseCount + static_cast<float>(std::ranges::count_if(side, [this](const BattleEntity* unit) {
                          return std::ranges::count(basedonXMLs, unit->XmlName()) > 0;
                        }));
    use.value *= useMult ? count : count == 0 ? 0 : 1;
  }
  if (use.value == 0) return;
  // The count above needs the whole team, so the list is narrowed to the owner only now.
  if (!party) side.assign({use.owner});
  for (BattleEntity* unit : side) {
    if (!canAttachToCharacter(use, mission, *unit)) continue;
    unit->AddPassiveMod(stat, use.value * use.ability->effectiveness, isAdditive);
    // Read after the modifier is added, so that these units start with the raised maximum. Others
    // keep their current health.
    if (stat == StatType::HP && unit->maxHPOnMissionBegin) unit->SetCurrentHP(unit->getStatValue(StatType::HP));
  }
}

void AbilityPassiveEffect_StatMod::Describe(Fields& f) {
  AbilityPassiveEffect::Describe(f);
  f({"mod_stat", "modifiedStat"}, modifiedStat);
  f({"base_stat", "baseStat"}, baseStat);
  f("perc", perc);
  f("max", max);
}

// Used when baseStat is None; otherwise Answers asks for getStatMod instead. A percentage stat
// gets perc itself, another stat gets that share of its base value: perc 0.2 of 500 adds 100, or
// 80 if max is 80.
void AbilityPassiveEffect_StatMod::AddStats(const PassiveUse& use, StatSums& sums) const {
  if (!use.ability->IsActiveWithRestrictions(AreaRestriction::None, nullptr)) return;
  const float share = isStatPercentage(modifiedStat) ? 1 : use.owner->getBaseValue(modifiedStat, true, true);
  sums[modifiedStat].add += std::min(share * perc, max);
}

// Computed from the owner's current baseStat at each read, so it follows later changes of that
// stat. Returns 0 for stats other than modifiedStat.
float AbilityPassiveEffect_StatMod::getStatMod(const PassiveUse& use, StatType stat) const {
  if (stat != modifiedStat || !use.ability->IsActiveWithRestrictions(AreaRestriction::None, nullptr)) return 0;
  return std::min(use.owner->getStatValue(baseStat) * perc, max);
}

// None accepts any element or faction; if both are set, the packet has to match both.
bool AttackRestriction::IsMeant(const PassiveUse& use, const AttackPacket& packet) const {
  return use.ability->active && (elementRestrict == ElementType::None || elementRestrict == packet.element) &&
         (factionRestrict == FactionType::None || factionRestrict == packet.faction);
}

void AbilityPassiveEffect_DamageReduction::Describe(Fields& f) {
  AbilityPassiveEffect::Describe(f);
  f({"amt", "amount"}, amount);
  DescribeTargetChar(f, {"target_char", "targetChar"}, targetChar);
  f({"target_stat", "targetStat"}, targetStat);
  f({"target_scale", "targetScalingFactor"}, targetScalingFactor);
  f({"threshold_compare", "thresholdCompare"}, thresholdCompare);
  DescribeTargetChar(f, {"threshold_char", "thresholdChar"}, thresholdChar);
  f({"threshold_stat", "thresholdStat"}, thresholdStat);
  f({"threshold_scale", "thresholdScalingFactor"}, thresholdScalingFactor);
}

void AbilityPassiveEffect_DamageReduction::AddStats(const PassiveUse&, StatSums& sums) const {
  if (targetChar == TargetChar::Self) sums[StatType::DamageReduction].add += amount;
}

void AbilityPassiveEffect_DamageReduction::checkDamage(PassiveUse& use, MissionInstance&, AttackPacket& packet,
                                                       Show&) const {
  if (!IsMeant(use, packet)) return;
  // Without a targetStat there is no condition, and each hit that passed IsMeant is reduced.
  if (targetStat != StatType::None) {
    const BattleEntity& unit = SourceOf(targetChar, *packet.attacker, *use.owner);
    if (!DoCompare(thresholdCompare, unit.getStatValue(targetStat) * targetScalingFactor,
                   unit.getStatValue(thresholdStat) * thresholdScalingFactor))
      return;
  }
  // Reductions multiply instead of adding up: two of 0.25 turn 200 into 150 and then 112.5.
  packet.actualDamageDealt *= 1 - amount;
}

void AbilityPassiveEffect_DamageLimit::Describe(Fields& f) {
  AbilityPassiveEffect::Describe(f);
  f({"flat_limit", "flatLimit"}, flatLimit);
  f({"percent_limit", "percentlimit"}, percentlimit);
  f({"floaty_text", "floatyTextStr"}, floatyTextStr);
}

// use.value holds the cap, starting at flatLimit. A percentlimit below 1 can only lower it: 0.3 of
// 1000 health caps hits at 300, and the cap stays 300 if the stat later grows to 1500, but falls
// to 240 if it drops to 800.
void AbilityPassiveEffect_DamageLimit::checkFinalDamage(PassiveUse& use, MissionInstance&, AttackPacket& packet,
                                                        Show& show) const {
  if (!IsMeant(use, packet)) return;
  if (percentlimit < 1) use.value = std::min(use.value, use.owner->getStatValue(StatType::HP) * percentlimit);
  if (packet.actualDamageDealt <= use.value) return;
  packet.actualDamageDealt = use.value;
  if (!floatyTextStr.empty()) show.FloatyText(*use.owner, FloatyTextType::Status, floatyTextStr);
}

void AbilityPassiveEffect_DamageThresholdLimit::Describe(Fields& f) {
  AbilityPassiveEffect::Describe(f);
  f("limit", limit);
  DescribeTargetChar(f, {"target_char", "targetChar"}, targetChar);
  f({"target_scale", "targetScalingFactor"}, targetScalingFactor);
  f({"threshold_compare", "thresholdCompare"}, thresholdCompare);
  DescribeTargetChar(f, {"threshold_char", "thresholdChar"}, thresholdChar);
  f({"threshold_scale", "thresholdScalingFactor"}, thresholdScalingFactor);
  f({"floaty_text", "floatyTextStr"}, floatyTextStr);
}

void AbilityPassiveEffect_DamageThresholdLimit::checkFinalDamage(PassiveUse& use, MissionInstance&,
                                                                 AttackPacket& packet, Show& show) const {
  if (!IsMeant(use, packet)) return;
  const BattleEntity& unit = SourceOf(targetChar, *packet.attacker, *use.owner);
  const float most = unit.getStatValue(StatType::HP);
  if (!DoCompare(thresholdCompare, unit.HP() * targetScalingFactor, most * thresholdScalingFactor)) return;
  // With a health stat of 1000, limit 0.25 and 600 health left, 350 damage is allowed, so a hit of
  // 500 leaves 250.
  const float left = unit.HP() - most * limit;  // remaining damage that is allowed
  if (packet.actualDamageDealt <= left) return;
  // A unit already below the limit has a negative rest; the clamp makes the hit do 0 instead of
  // negative damage.
  packet.actualDamageDealt = std::max(left, 0.0f);
  if (!floatyTextStr.empty()) show.FloatyText(*use.owner, FloatyTextType::Status, floatyTextStr);
}

void AbilityPassiveEffect_Ferret::Describe(Fields& f) {
  AbilityPassiveEffect::Describe(f);
  f("threshold", threshold);
}

// Strictly above: with a health stat of 1000 and threshold 0.5, 501 health means attack and 500
// means defence.
bool AbilityPassiveEffect_Ferret::IsInAttackMode(const BattleEntity& owner) const {
  return owner.HP() > owner.getStatValue(StatType::HP) * threshold;
}

// Cheap to call after every health change, as it returns at once while the right stance is held. A
// switch adds the new stance, expires the old one and only then reports the changed effects.
void AbilityPassiveEffect_Ferret::SetMode(const PassiveUse& use, MissionInstance& mission, Show& show,
                                          AttackRecord* record) const {
  BattleEntity& owner = *use.owner;
  const bool attacks = IsInAttackMode(owner);
  const EffectType stance = attacks ? EffectType::AttackMode : EffectType::DefenseMode;
  const EffectType other = attacks ? EffectType::DefenseMode : EffectType::AttackMode;
  if (owner.hasEffectOfType(stance)) return;
  CombatEffect& effect = CombatEffect::factory(mission, &owner, owner, {.type = stance, .duration = 99});
  if (owner.addEffect(mission, &owner, effect, show, record)) effect.start(mission, show, record);
  // The old stance is only marked as expired, which leaves the list intact while it is being
  // walked.
  for (CombatEffect* held : owner.Effects())
    if (held->type == other) held->duration = 0;
  owner.EffectsDirty(mission, show);
}

void AbilityPassiveEffect_Ferret::stageBegin(PassiveUse& use, MissionInstance& mission, int, Show& show,
                                             AttackRecord* record, StageBeginPhase phase) const {
  if (phase == StageBeginPhase::NeutralBuffs) SetMode(use, mission, show, record);
}

// The stance follows the health at the time of the call, so the hit must already be deducted to
// count. Damage to other units is ignored.
void AbilityPassiveEffect_Ferret::takeDamage(PassiveUse& use, MissionInstance& mission, BattleEntity& damaged,
                                             AttackPacket& packet, Show& show) const {
  if (&damaged != use.owner) return;
  AttackRecord record(packet.attacker, nullptr, use.owner);
  SetMode(use, mission, show, &record);
}

// Healer and amount don't matter, only the resulting health; this is how the owner can return to
// attack mode during a stage.
void AbilityPassiveEffect_Ferret::takeHealing(PassiveUse& use, MissionInstance& mission, BattleEntity*, float,
                                              Show& show) const {
  AttackRecord record(use.owner, nullptr, use.owner);
  SetMode(use, mission, show, &record);
}

// checkInit multiplies by 1 + mod, so 0.2 turns an initiative of 100 into 120, and a negative mod
// lowers it.
void AbilityPassiveEffect_InitiativeMod::Describe(Fields& f) {
  AbilityPassiveEffect::Describe(f);
  f("mod", mod);
}

}  // namespace corvane
