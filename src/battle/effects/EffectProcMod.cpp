/*
 * Computes a number from the attacker, the target and the record of an action; for many kinds it
 * is the configured mod if a condition holds and 0 otherwise. getAppliedMod() handles Amnesia and
 * the required criticals and kills, then leaves the rest to the kind's virtual Check(). Kinds that
 * test one unit build on UnitProcMod, which finds the unit and asks Holds(), while those that
 * count or scale replace Check() itself. Where a kind has evaluateTarget(), the AI gets its number
 * in hundredths, without a record.
 */
#include "battle/effects/EffectProcMod.h"

#include "battle/abilities/Ability.h"
#include "battle/effects/CombatEffect.h"
#include "battle/effects/EffectFilter.h"
#include "battle/effects/EffectQueries.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/BattleEntity.h"

namespace corvane {

void EffectProcMod::Describe(Fields& f) {
  f("mod", mod);
  f({"use_mult", "useMult"}, useMult);
  f({"crit_count", "critCount"}, critCount);
  f({"kill_count", "killCount"}, killCount);
  f("tag", tag);
  f({"disenchant_sensitive", "disenchantSensitive"}, disenchantSensitive);
}

float EffectProcMod::getAppliedMod(const MissionInstance& mission, BattleEntity* attacker, BattleEntity& target,
                                   const AttackRecord* record) const {
  // Amnesia on the attacker cancels only the modifiers marked as sensitive to it.
  if (disenchantSensitive && attacker && attacker->hasEffectOfType(EffectType::Amnesia)) return 0;
  if (NeedsCritsAndKills()) {  // one of each fulfils any required number
    // A missing record cannot fulfil a requirement, so the result is 0 if a critical hit or kill
    // is needed.
    if (critCount >= 1 && (!record || record->totalCrits() < 1)) return 0;
    if (killCount >= 1 && (!record || record->totalKills() < 1)) return 0;
  }
  return Check({mission, attacker, target, record});
}

void EffectProcMod_BasedOnStat::Describe(Fields& f) {
  EffectProcMod::Describe(f);
  StatComparison::Describe(f);
}

bool EffectProcMod_BasedOnStat::Passes(BattleEntity* attacker, BattleEntity& target, const AttackRecord* record) const {
  // For rules about the attacker, "target" in the threshold also means the attacker.
  BattleEntity* subject = targetChar == TargetChar::Attacker ? attacker : &target;
  // Only a rule about the attacker can fail here, when there is none.
  if (!subject) return false;
  const BattleEntity* unit = getCharacter(targetChar, attacker, subject, record);
  if (!unit) return false;
  // A fixed threshold needs no second unit, so null is normal then. When comparing with a unit,
  // null means that it was not found, and the next line rejects it.
  const BattleEntity* other = IsWithNumber() ? nullptr : getCharacter(thresholdChar, attacker, subject, record);
  return (other || IsWithNumber()) && Holds(*unit, other);
}

float EffectProcMod_BasedOnStat::Check(const Situation& now) const {
  return Passes(now.attacker, now.target, now.record) ? mod : 0;
}

// Runs the same test as Check() but without a record. The score is cut to a whole number: a mod of
// 0.25 gives 25 and 0.125 gives 12.
std::int32_t EffectProcMod_BasedOnStat::evaluateTarget(BattleEntity& attacker, BattleEntity& target) const {
  return Passes(&attacker, target, nullptr) ? static_cast<std::int32_t>(mod * 100) : 0;
}

namespace {

struct EffectProcMod_BasedOnAbilityTargetting final : EffectProcMod {
  std::vector<Targetting> abilityTargetTypes;
  void Describe(Fields& f) override {
    EffectProcMod::Describe(f);
    f({"ability_target_types", "abilityTargetTypesString"}, abilityTargetTypes);
  }
  // Makes getAppliedMod() skip critCount and killCount for this kind, so only the targetting of
  // the ability matters.
  bool NeedsCritsAndKills() const override { return false; }
  float Check(const Situation& now) const override {
    // Reads the base ability of the recorded action; without a record or an ability the result is
    // 0.
    return now.record && now.record->baseAbility && now.record->baseAbility->AimsAtAny(abilityTargetTypes) ? mod : 0;
  }
};

/// Checks a single unit.
struct UnitProcMod : EffectProcMod {
  TargetChar targetChar = TargetChar::Target;
  void Describe(Fields& f) override {
    EffectProcMod::Describe(f);
    DescribeTargetChar(f, {"target_char", "targetChar"}, targetChar, TargetChar::Target);
  }
  // A unit that cannot be found gives 0, so Holds() can rely on getting a real one.
  float Check(const Situation& now) const override {
    BattleEntity* unit = now.Find(targetChar);
    return unit && Holds(*unit, now) ? mod : 0;
  }
  // False by default, because kinds with their own Check() may have no use for it.
  virtual bool Holds(BattleEntity& /*unit*/, const Situation&) const { return false; }
};

struct EffectProcMod_BasedOnEffect final : UnitProcMod {
  EffectType effect = EffectType::None;
  void Describe(Fields& f) override {
    UnitProcMod::Describe(f);
    f("effect", effect);
  }
  bool Holds(BattleEntity& unit, const Situation&) const override { return unit.hasEffectOfType(effect); }
  std::int32_t evaluateTarget(BattleEntity& attacker, BattleEntity& target) const override {
    // Selections other than the attacker are treated as the target in this estimate.
    const BattleEntity& unit = targetChar == TargetChar::Attacker ? attacker : target;
    return unit.hasEffectOfType(effect) ? static_cast<std::int32_t>(mod * 100) : 0;
  }
};

struct EffectProcMod_BasedOnNumberOfEffects final : UnitProcMod {
  EffectFilter counted;
  float baseCount = 0;
  float countMult = 1;
  // Both limits apply to the count before it is multiplied by mod.
  float countMin = 0;
  float countMax = 100;
  void Describe(Fields& f) override {
    UnitProcMod::Describe(f);
    counted.Describe(f);
    f({"base_count", "baseCount"}, baseCount);
    f({"count_mult", "countMult"}, countMult);
    f({"count_min", "countMin"}, countMin);
    f({"count_max", "countMax"}, countMax);
  }
  // A missing unit yields baseCount, so Check() does not necessarily return 0 then. Otherwise each
  // matching effect that is not persistent adds countMult: five of them with a multiplier of 1 and
  // a countMax of 3 count as 3, and a mod of 0.25 makes that 0.75.
  float Count(const BattleEntity* unit) const {
    if (!unit) return baseCount;
    float count = baseCount;
    for (const CombatEffect* effect : unit->Effects())
      if (!effect->persistent && counted.Has(effect->type)) count += countMult;
    return count < countMin ? countMin : count > countMax ? countMax : count;
  }
  float Check(const Situation& now) const override { return Count(now.Find(targetChar)) * mod; }
  std::int32_t evaluateTarget(BattleEntity& attacker, BattleEntity& target) const override {
    return static_cast<std::int32_t>(Count(getCharacter(targetChar, &attacker, &target, &target)) * mod * 100);
  }
};

struct EffectProcMod_BasedOnTeamMemberCount final : UnitProcMod {
  std::int32_t minCount = 10;  ///< 10 or more: no minimum
  std::int32_t maxCount = -1;  ///< below 1: no maximum
  EffectProcMod_BasedOnTeamMemberCount() { targetChar = TargetChar::Attacker; }
  void Describe(Fields& f) override {
    UnitProcMod::Describe(f);
    f({"min_count", "minCount"}, minCount);
    f({"max_count", "maxCount"}, maxCount);
  }
  // Counts the living members of the unit's team, including the unit itself if it has health left.
  // The limits are inclusive: 2 and 3 accept two or three living members.
  bool Holds(BattleEntity& unit, const Situation& now) const override {
    std::int32_t living = 0;
    for (const BattleEntity* other : now.mission.allCharacters)
      living += BattleEntity::IsSameTeam(other->teamType, unit.teamType) && other->HP() > 0;
    return (minCount >= 10 || living >= minCount) && (maxCount < 1 || living <= maxCount);
  }
};

struct EffectProcMod_EffectLanded final : UnitProcMod {
  EffectType targetEffect = EffectType::None;
  void Describe(Fields& f) override {
    UnitProcMod::Describe(f);
    f({"effect", "targetEffect"}, targetEffect);
  }
  float Check(const Situation& now) const override {
    // Must come before the call to UnitProcMod::Check(), since Holds() uses the record without
    // testing it.
    if (!now.record) return 0;
    // With no unit selected, it is enough that the effect landed on anyone in the action.
    if (targetChar == TargetChar::Empty) return now.record->landedEffectOfTypeCount(targetEffect) > 0 ? mod : 0;
    return UnitProcMod::Check(now);
  }
  bool Holds(BattleEntity& unit, const Situation& now) const override {
    const AttackRecord::HeroAttackEntry* entry = now.record->getEntryFor(unit);
    return entry && entry->landedEffectOfTypeCount(targetEffect) > 0;
  }
};

struct EffectProcMod_EffectLandedCount final : UnitProcMod {
  bool includeEnemies = true;
  bool includeAllies = false;
  EffectFilter counted;
  EffectType targetEffect = EffectType::None;  ///< count only this effect, if set
  EffectProcMod_EffectLandedCount() { targetChar = TargetChar::Empty; }
  void Describe(Fields& f) override {
    UnitProcMod::Describe(f);
    f({"include_enemies", "includeEnemies"}, includeEnemies);
    f({"include_allies", "includeAllies"}, includeAllies);
    counted.DescribePolarities(f);
    f({"effect", "targetEffect"}, targetEffect);
  }
  float CountOf(const AttackRecord::HeroAttackEntry& entry) const {
    return static_cast<float>(std::ranges::count_if(entry.effectEntries, [this](const AttackRecord::EffectEntry& it) {
      return targetEffect == EffectType::None ? counted.Has(it.effectType) : it.effectType == targetEffect;
    }));
  }
  float Check(const Situation& now) const override {
    if (!now.record) return 0;
    // A single unit is counted only if both team flags are off. As includeEnemies is on by
    // default, it has to be switched off for this; otherwise targetChar has no influence on the
    // count.
    if (targetChar != TargetChar::Empty && !includeAllies && !includeEnemies) {
      const BattleEntity* unit = now.Find(targetChar);
      const AttackRecord::HeroAttackEntry* entry = unit ? now.record->getEntryFor(*unit) : nullptr;
      return entry ? mod * CountOf(*entry) : 0;
    }
    // Allies and enemies are told apart by the attacker's team, so nothing can be counted without
    // an attacker.
    if (!now.attacker) return 0;
    float count = 0;
    // The team comparison chooses which flag applies. An entry for the attacker itself falls under
    // includeAllies.
    for (const AttackRecord::HeroAttackEntry& entry : now.record->entries())
      if (entry.hero->teamType == now.attacker->teamType ? includeAllies : includeEnemies) count += CountOf(entry);
    // Three matching effects with a mod of 0.25 give 0.75 with useMult, and 0.25 without it.
    return count == 0 ? 0 : useMult ? count * mod : mod;
  }
};

struct EffectProcMod_HasArtifactEquipped final : UnitProcMod {
  bool Holds(BattleEntity& unit, const Situation&) const override { return unit.IsArtifactEquipped; }
};

struct EffectProcMod_IsGuardedAlly final : UnitProcMod {
  bool Holds(BattleEntity& unit, const Situation& now) const override {
    // The first test keeps a missing attacker from matching a unit that has no defender.
    return now.attacker && DefenderOf(unit) == now.attacker;
  }
};

struct EffectProcMod_IsImmuneToEffect final : UnitProcMod {
  EffectType effectType = EffectType::None;
  void Describe(Fields& f) override {
    UnitProcMod::Describe(f);
    f({"effect", "effectType"}, effectType);
  }
  bool Holds(BattleEntity& unit, const Situation&) const override { return IsImmuneTo(unit, effectType); }
};

struct EffectProcMod_ScaleOnStat final : UnitProcMod {
  StatType targetStat = StatType::None;
  float targetScalingFactor = 1;
  void Describe(Fields& f) override {
    UnitProcMod::Describe(f);
    f({"target_stat", "targetStat"}, targetStat);
    f({"target_scale", "targetScalingFactor"}, targetScalingFactor);
  }
  // The result follows the stat directly and mod plays no part: a stat of 200 with a factor of 0.5
  // gives 100. The tests in getAppliedMod() still come first.
  float Check(const Situation& now) const override {
    const BattleEntity* unit = now.Find(targetChar);
    return unit ? unit->getStatValue(targetStat) * targetScalingFactor : 0;
  }
};

}  // namespace

// The numbers belong to this table alone: "artifact" is 7 here but 1 among the apply modifiers.
const Kinds<EffectProcMod> effectProcModKinds = {
    Kind<EffectProcMod_BasedOnAbilityTargetting>{"basedontargetting", 0},
    Kind<EffectProcMod_BasedOnEffect>{"basedoneffect", 1},
    Kind<EffectProcMod_BasedOnNumberOfEffects>{"basedoneffectcount", 2},
    Kind<EffectProcMod_BasedOnStat>{"basedonstat", 3},
    Kind<EffectProcMod_BasedOnTeamMemberCount>{"basedonteammembercount", 4},
    Kind<EffectProcMod_EffectLanded>{"basedoneffect_landed", 5},
    Kind<EffectProcMod_EffectLandedCount>{"basedoneffectcount_landed", 6},
    Kind<EffectProcMod_HasArtifactEquipped>{"artifact", 7},
    Kind<EffectProcMod_IsGuardedAlly>{"guardedally", 8},
    Kind<EffectProcMod_IsImmuneToEffect>{"immunetoeffect", 9},
    Kind<EffectProcMod_ScaleOnStat>{"scaleonstat", 10}};

}  // namespace corvane
