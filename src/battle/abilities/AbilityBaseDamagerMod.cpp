/*
 * Adjusts an attack packet before its hit is evaluated, or steers the course of hits. In the
 * standard kinds, apply first asks ShouldApplyMod, then Weight, which calls Weigh for one unit or
 * a team, and the result decides how much is added to the packet. Kinds that override apply keep
 * the first check but skip the weighing and compute extra power themselves. They share the packet,
 * so order matters: a percentage acts on the power left by earlier modifiers.
 */
#include "battle/abilities/AbilityBaseDamagerMod.h"

#include "battle/abilities/PassiveCounters.h"
#include "battle/abilities/UnitList.h"
#include "battle/effects/CombatEffect.h"
#include "battle/effects/EffectProcMod.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/Passives.h"
#include "foundation/EnumTable.h"
#include "foundation/Random.h"

namespace corvane {
namespace {

using Standard = AbilityBaseDamagerMod_Standard;
constexpr std::pair<Standard::Team, std::string_view> teamNames[] = {{Standard::Team::None, ""},
                                                                     {Standard::Team::All, "all"},
                                                                     {Standard::Team::Attacker, "attacker"},
                                                                     {Standard::Team::Target, "target"},
                                                                     {Standard::Team::Other, "other"}};

}  // namespace

const Kinds<AbilityBaseDamagerMod> baseDamagerModKinds = {
    Kind<AbilityBaseDamagerMod_AddMoreHits>{"addmorehits", 0},
    Kind<AbilityBaseDamagerMod_RandomHitsMod>{"randomhits", 1},
    Kind<AbilityBaseDamagerMod_ShortenCooldown>{"shortencooldown", 2},
    Kind<AbilityBaseDamagerMod_Standard>{"standard", 3},
    Kind<AbilityBaseDamagerMod_BasedOnDamage>{"basedondamage", 4},
    Kind<AbilityBaseDamagerMod_Standard_Artifact>{"artifact", 5},
    Kind<AbilityBaseDamagerMod_Standard_BasedOnCounter>{"basedoncounter", 6},
    Kind<AbilityBaseDamagerMod_Standard_BasedOnEffect>{"basedoneffect", 7},
    Kind<AbilityBaseDamagerMod_Standard_BasedOnEffect_Landed>{"basedoneffect_landed", 8},
    Kind<AbilityBaseDamagerMod_Standard_BasedOnInstantHealing>{"basedoninstanthealing", 9},
    Kind<AbilityBaseDamagerMod_Standard_BasedOnNumberOfEffects>{"basedoneffectcount", 10},
    Kind<AbilityBaseDamagerMod_Standard_BasedOnNumberOfEffects_Landed>{"basedoneffectcount_landed", 11},
    Kind<AbilityBaseDamagerMod_Standard_BasedOnStat>{"basedonstat", 12},
    Kind<AbilityBaseDamagerMod_Standard_BasedOnUses>{"basedonuses", 13},
    Kind<AbilityBaseDamagerMod_Standard_DamageScaleOnStat>{"damagescaleonstat", 14}};

void AbilityBaseDamagerMod::Describe(Fields& f) {
  f("tag", tag);
  f({"crit_count", "critCount"}, critCount);
  f({"kill_count", "killCount"}, killCount);
  f({"artifact_required", "artifactRequired"}, artifactRequired);
  f("proc", proc);
  f({"upgrade_min", "upgradeMin"}, upgradeMin);
  f({"min_hits_proc", "minHitsForProc"}, minHitsForProc);
  f({"max_hits_proc", "maxHitsForProc"}, maxHitsForProc);
  f.List({"mods", "modBinders"}, mods, effectProcModKinds);
}

// Each modifier loses its fraction before the sum, so 1.5 and 1.5 give 2, while 0.6 and 0.6 give
// 0.
float AbilityBaseDamagerMod::WholeMods(const Hit& hit) const {
  float sum = 0;
  for (const auto& mod : mods)
    sum += std::trunc(mod->getAppliedMod(hit.mission, &hit.attacker, hit.target, &hit.record));
  return sum;
}

void AbilityBaseDamagerMod_AddMoreHits::Describe(Fields& f) {
  AbilityBaseDamagerMod::Describe(f);
  f("hits", hits);
  f({"max_hits", "maxExtraHits"}, maxExtraHits);
  f({"cap_at_original_hits", "capAtOriginalHits"}, capAtOriginalHits);
}

// Extends the course while it runs. With 3 own hits, 1 added each time and maxExtraHits 2, hits 1
// and 2 raise the total to 5 and hit 3 adds nothing.
void AbilityBaseDamagerMod_AddMoreHits::afterHit(const Hit& hit, Course& course) const {
  constexpr std::int32_t last = 30;  // last hit that can add further ones
  // Without capAtOriginalHits added hits can add more, so the fixed last hit bounds the course
  // even if maxExtraHits is huge.
  if (hit.number > last || (capAtOriginalHits && hit.number > course.ownHits)) return;
  // The limit is compared with the extra hits so far, not with the sum after adding: steps of 2
  // with a limit of 3 give 2, then 4 extra hits.
  if (static_cast<float>(course.hits - course.ownHits) < maxExtraHits)
    course.hits += hits + static_cast<std::int32_t>(WholeMods(hit));
}

// The current target can be drawn again. An empty side gives null, which keeps the current target
// and avoids indexing an empty list.
BattleEntity* AbilityBaseDamagerMod_RandomHitsMod::chooseTarget(MissionInstance& mission, BattleEntity& target) const {
  UnitList side;
  mission.getEntitiesFromTeam(target.teamType, false, true, side);
  return side.empty() ? nullptr : side[Random::Index(side.size())];
}

void AbilityBaseDamagerMod_ShortenCooldown::Describe(Fields& f) {
  AbilityBaseDamagerMod::Describe(f);
  f("amt", amt);
}

// Changes the ability's own cooldown, so repeated calls add up: from 5 with amt 1, three calls
// leave 2. The result stops at 0.
void AbilityBaseDamagerMod_ShortenCooldown::afterHit(const Hit&, Course& course) const {
  std::int32_t& remaining = course.ability.cooldownRemaining;
  if (course.ability.allowsCooldownMod) remaining = std::max(remaining - amt, 0);
}

void AbilityBaseDamagerMod_Standard::Describe(Fields& f) {
  AbilityBaseDamagerMod::Describe(f);
  f({"crit_mod", "critMod"}, critMod);
  f({"damage_mod", "damageMod"}, damageMod);
  f({"armor_penetration", "armorPenetration"}, armorPenetration);
  f("lifesteal", lifesteal);
  f("aoe", aoe);
  // The enum passes through f as text and is read back afterwards. An unknown name becomes Other,
  // for which Weight returns 0, so apply adds nothing.
  std::string team(convertToString(targetTeam, teamNames));
  f({"target_team", "targetTeam"}, team);
  targetTeam = FindEnum(team, teamNames).value_or(Team::Other);
  f({"use_mult", "useMult"}, useMult);
}

// All conditions must hold. The roll is compared first, so a random number is drawn on each call
// even if the hit is not critical; moving it would change how many are drawn.
bool AbilityBaseDamagerMod_Standard::ShouldApplyMod(const Hit& hit) const {
  const float chance = proc + WholeMods(hit);
  return chance > Random::rollPercent() && (critCount < 1 || hit.packet.isCritical) &&
         (killCount < 1 || hit.packet.killedTarget) && (!artifactRequired || hit.attacker.IsArtifactEquipped) &&
         ActsOnHit(hit.number);
}

// Without useMult one positive weight is enough and the scan ends there; with it, the weights of
// all scanned units are summed. For All, with weights 0 and 1 on the attacker's side and 2 on the
// target's, the result is 1 without useMult and 3 with it.
float AbilityBaseDamagerMod_Standard::Weight(const Hit& hit) const {
  if (targetTeam == Team::None) return Weigh(hit, hit.target);
  float weight = 0;
  const auto addSideOf = [&](const BattleEntity& unit) {
    UnitList side;
    hit.mission.getEntitiesFromTeam(unit.teamType, false, true, side);
    for (BattleEntity* member : side) {
      weight += Weigh(hit, *member);
      if (!useMult && weight > 0) return;
    }
  };
  if (targetTeam == Team::All || targetTeam == Team::Attacker) addSideOf(hit.attacker);
  // Under All, the target's side is skipped once the attacker's side has given the one positive
  // weight that is needed.
  if (targetTeam == Team::Target || (targetTeam == Team::All && (useMult || weight <= 0))) addSideOf(hit.target);
  return weight;
}

void AbilityBaseDamagerMod_Standard::apply(const Hit& hit) const {
  if (!ShouldApplyMod(hit)) return;
  const float weight = Weight(hit);
  // A weight near or below zero leaves the whole packet unchanged, including its aoe flag.
  if (weight <= 0.001f) return;
  const float times = useMult ? weight : 1;
  AttackPacket& packet = hit.packet;
  if (aoe == 1) packet.aoe = true;
  packet.addToStatValue(StatType::Crit, times * critMod);
  // The fraction applies to the current power: 100 with damageMod 0.2 becomes 120, or 160 with
  // useMult and a weight of 3.
  packet.initialPower += times * (packet.initialPower * damageMod);
  packet.addToStatValue(StatType::ArmorPenetration, times * armorPenetration);
  packet.addToStatValue(StatType::Lifesteal, times * lifesteal);
}

// Here damageMod is a fraction of the recorded damage, not of the packet's power: 200 damage at
// 0.5 adds 100. Team and weight play no part.
void AbilityBaseDamagerMod_BasedOnDamage::apply(const Hit& hit) const {
  if (ShouldApplyMod(hit)) hit.packet.initialPower += static_cast<float>(hit.record.totalDamage()) * damageMod;
}

void AbilityBaseDamagerMod_Standard_Artifact::Describe(Fields& f) {
  Standard::Describe(f);
  DescribeTargetChar(f, {"target_char", "targetChar"}, targetChar);
}

float AbilityBaseDamagerMod_Standard_Artifact::Weigh(const Hit& hit, BattleEntity& unit) const {
  return getCharacter(targetChar, &hit.attacker, &unit, &hit.record)->IsArtifactEquipped ? 1 : 0;
}

void AbilityBaseDamagerMod_Standard_BasedOnCounter::Describe(Fields& f) {
  Standard::Describe(f);
  f({"counter_type", "counterType"}, counterType);
  f({"consume_counter", "consumeCounter"}, consumeCounter);
  f({"primary_scale", "primaryScalingFactor"}, primaryScalingFactor);
}

// The check comes before ReadCounter because reading can reset the counter, so a hit that fails
// the check keeps it. A count of 3 at scale 0.5 raises a power of 100 to 250.
void AbilityBaseDamagerMod_Standard_BasedOnCounter::apply(const Hit& hit) const {
  if (!ShouldApplyMod(hit) || counterType.empty()) return;
  const std::int32_t count = ReadCounter(hit.attacker, counterType, consumeCounter, hit.mission, hit.show);
  hit.packet.initialPower += static_cast<float>(count) * (hit.packet.initialPower * primaryScalingFactor);
}

void AbilityBaseDamagerMod_Standard_BasedOnEffect::Describe(Fields& f) {
  Standard::Describe(f);
  DescribeTargetChar(f, {"target_char", "targetChar"}, targetChar);
  f("effect", effect);
}

// Every instance counts, so an effect held 3 times weighs 3 with useMult; without it, one instance
// has the same result as three.
float AbilityBaseDamagerMod_Standard_BasedOnEffect::Weigh(const Hit& hit, BattleEntity& unit) const {
  const BattleEntity& holder = *getCharacter(targetChar, &hit.attacker, &unit, &hit.record);
  if (!holder.hasEffectOfType(effect)) return 0;
  return static_cast<float>(std::ranges::count(holder.Effects(), effect, &CombatEffect::type));
}

void AbilityBaseDamagerMod_Standard_BasedOnEffect_Landed::Describe(Fields& f) {
  Standard::Describe(f);
  DescribeTargetChar(f, {"target_char", "targetChar"}, targetChar);
  f("effect", effect);
}

// A unit without an entry in the record weighs 0.
float AbilityBaseDamagerMod_Standard_BasedOnEffect_Landed::Weigh(const Hit& hit, BattleEntity& unit) const {
  const auto* entry = hit.record.getEntryFor(*getCharacter(targetChar, &hit.attacker, &unit, &hit.target));
  return entry ? static_cast<float>(entry->landedEffectOfTypeCount(effect)) : 0;
}

void AbilityBaseDamagerMod_Standard_BasedOnInstantHealing::Describe(Fields& f) {
  Standard::Describe(f);
  f({"primary_scale", "primaryScalingFactor"}, primaryScalingFactor);
}

// Adds a flat amount that does not depend on the current power: 300 healed at scale 0.5 adds 150.
void AbilityBaseDamagerMod_Standard_BasedOnInstantHealing::apply(const Hit& hit) const {
  if (ShouldApplyMod(hit))
    hit.packet.initialPower += static_cast<float>(hit.record.totalInstantHeal()) * primaryScalingFactor;
}

void AbilityBaseDamagerMod_Standard_BasedOnNumberOfEffects::Describe(Fields& f) {
  Standard::Describe(f);
  DescribeTargetChar(f, {"target_char", "targetChar"}, targetChar);
  effects.Describe(f);
  f({"base_count", "baseCount"}, baseCount);
  f({"count_mult", "countMult"}, countMult);
  f({"count_min", "countMin"}, countMin);
  f({"count_max", "countMax"}, countMax);
}

// Adds countMult to baseCount for each matching effect that is not persistent, then limits the
// sum. A baseCount of 1, countMult 0.5 and 3 effects give 2.5. With a countMin above 0.001 the
// modifier can act even if no effect matches.
float AbilityBaseDamagerMod_Standard_BasedOnNumberOfEffects::Weigh(const Hit& hit, BattleEntity& unit) const {
  float count = baseCount;
  for (const CombatEffect* effect : getCharacter(targetChar, &hit.attacker, &unit, &hit.record)->Effects())
    if (!effect->persistent && effects.Has(effect->type)) count += countMult;
  return count < countMin ? countMin : std::min(count, countMax);
}

void AbilityBaseDamagerMod_Standard_BasedOnNumberOfEffects_Landed::Describe(Fields& f) {
  Standard::Describe(f);
  effects.DescribePolarities(f);
  f("effect", effect);
}

float AbilityBaseDamagerMod_Standard_BasedOnNumberOfEffects_Landed::Weigh(const Hit& hit, BattleEntity& unit) const {
  const auto* entry = hit.record.getEntryFor(unit);
  if (!entry) return 0;
  return static_cast<float>(std::ranges::count_if(entry->effectEntries, [this](const AttackRecord::EffectEntry& it) {
    return effect != EffectType::None ? it.effectType == effect : effects.Has(it.effectType);
  }));
}

void AbilityBaseDamagerMod_Standard_BasedOnStat::Describe(Fields& f) {
  Standard::Describe(f);
  StatComparison::Describe(f);
}

// Gives 1 or 0, so with useMult and a team the total is the number of units for which the
// comparison holds.
float AbilityBaseDamagerMod_Standard_BasedOnStat::Weigh(const Hit& hit, BattleEntity& unit) const {
  const BattleEntity& other = SourceOf(thresholdChar, hit.attacker, unit);
  return Holds(*getCharacter(targetChar, &hit.attacker, &unit, &hit.record), &other) ? 1 : 0;
}

void AbilityBaseDamagerMod_Standard_BasedOnUses::Describe(Fields& f) {
  Standard::Describe(f);
  f({"primary_scale", "primaryScalingFactor"}, primaryScalingFactor);
  f({"primary_scale_max", "primaryScaleMax"}, primaryScaleMax);
}

void AbilityBaseDamagerMod_Standard_BasedOnUses::apply(const Hit& hit) const {
  if (!ShouldApplyMod(hit) || !hit.packet.ability) return;
  const auto uses = static_cast<float>(hit.packet.ability->uses);
  hit.packet.initialPower += std::min(primaryScalingFactor * uses, primaryScaleMax) * hit.packet.initialPower;
}

void AbilityBaseDamagerMod_Standard_DamageScaleOnStat::Describe(Fields& f) {
  Standard::Describe(f);
  power.Describe(f);
}

// Adds a flat amount on top of the current power; a percentage modifier that runs later scales it,
// too.
void AbilityBaseDamagerMod_Standard_DamageScaleOnStat::apply(const Hit& hit) const {
  if (ShouldApplyMod(hit)) hit.packet.initialPower += power.Of(hit.attacker, hit.target);
}

}  // namespace corvane
