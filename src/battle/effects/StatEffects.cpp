/*
 * Raises and lowers stats with a few generic classes, while the table supplies what differs
 * between effect types. The stat in a table row reaches the constructor through
 * making.kind.its.stat, so a further effect of this sort needs only a row. Small constexpr helpers
 * build the rows, one for each way of adding, and fill in the class, score function and traits
 * they have in common. MakeLeaderStatEffect does the same at run time for a stat chosen by its
 * caller.
 */
#include "battle/effects/EffectKind.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/BattleEntity.h"

namespace corvane {
namespace {

/// Changes a stat by a fraction of its base value, or by percentage points for stats in percent.
class CombatEffect_StatMod : public CombatEffect {
 public:
  explicit CombatEffect_StatMod(const EffectMaking& making) : CombatEffect(making), targetStat(making.kind.its.stat) {}
  void AddStats(StatSums& sums) const override {
    // Disenchantment is checked whenever stats are summed, so it suspends the change and does not
    // end the effect.
    if (!isDisenchanted()) sums.AddPart(targetStat, value_);
  }

 private:
  StatType targetStat;
};

// Always works on the factor, whether or not the stat is in percent. Contributions are added
// before they take effect, so two of 0.1 give 0.2 and not 0.21.
class CombatEffect_StatMult final : public CombatEffect {
 public:
  explicit CombatEffect_StatMult(const EffectMaking& making) : CombatEffect(making), targetStat(making.kind.its.stat) {}
  void AddStats(StatSums& sums) const override {
    if (!isDisenchanted()) sums[targetStat].mult += value_;
  }

 private:
  StatType targetStat;
};

/// Its first text can contain "exclusive=false".
class CombatEffect_StatModWithSettings final : public CombatEffect_StatMod {
 public:
  explicit CombatEffect_StatModWithSettings(const EffectMaking& making) : CombatEffect_StatMod(making) {
    // Without settings, exclusive keeps the value from the base class.
    ForEachSetting(made.str1, [&](std::string_view key, std::string_view value) {
      // The key must match exactly, while the value ignores case. Anything other than "true"
      // counts as false, so a misspelt value also switches exclusive off. Unknown keys are logged
      // and otherwise ignored, and the effect still applies.
      if (key == "exclusive")
        exclusive = EqualsIgnoringCase(value, "true");
      else
        Logger::Error("invalid stat mod key", Logger::LocalAndRemote,
                      {{"key", std::string(key)},
                       {"value", std::string(value)},
                       {"effectTye", std::string(convertToString(type, effectTypeMembers))},
                       {"statType", std::string(convertToString(making.kind.its.stat, statTypeMembers))}});
    });
  }
};

/// Prevents weak hits.
class CombatEffect_Strengthened final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void AddStats(StatSums& sums) const override {
    // The amount is far larger than a chance can be, so additions from effects such as Weakened do
    // not bring weak hits back.
    if (!isDisenchanted()) sums[StatType::WeakHitChance].add -= 100000;
  }
};

// Tells the score functions that the effect would be suppressed from the start. Both conditions
// are needed: the request must care about disenchanting and the attacker must have Amnesia.
bool WouldBeDisenchanted(const EffectScoring& it) {
  return it.request.caresAboutDisenchant && it.attacker.hasEffectOfType(EffectType::Amnesia);
}
std::int32_t ScoreStatMult(const EffectScoring& it) {
  // No effect exists yet at this point, so the value is worked out from the kind and the request.
  // Its sign picks the score: -0.2 is rated as a debuff, 0.2 as a buff, and exactly 0 gets a flat
  // 10.
  const float value = it.kind.Value(*it.mission.data, it.request);
  return value < 0 ? ScoreDebuff(it) : value > 0 ? ScoreBuff(it) : 10;
}
std::int32_t ScoreStatMod(const EffectScoring& it) { return WouldBeDisenchanted(it) ? 0 : ScoreStatMult(it); }
std::int32_t ScoreStrengthened(const EffectScoring& it) { return WouldBeDisenchanted(it) ? 0 : ScoreDebuff(it); }

using enum EffectType;
using Look = EffectVisual;

/// Adds a fraction from the effects table, where it is in percent.
constexpr EffectKind Adds(EffectType type, StatType stat, const char* percent, Look visual,
                          EffectTraits traits = RightSigned) {
  // The cast is needed because the | operator yields a wider integer, which braces do not accept
  // for a narrower member. The values are given by position and must keep the order percent,
  // traits, visual, duration, stat. asRequested leaves the duration to the request.
  return Effect<CombatEffect_StatMod>(
      type, ScoreStatMod, Copy::Values,
      {percent, static_cast<EffectTraits>(traits | Scales | FineVisual), visual, asRequested, stat});
}
/// Adds to the factor for the whole stat.
constexpr EffectKind Multiplies(EffectType type, StatType stat, const char* percent, Look visual,
                                EffectTraits traits = RightSigned) {
  // Same layout as in Adds; the class and the score function are what differ.
  return Effect<CombatEffect_StatMult>(
      type, ScoreStatMult, Copy::Values,
      {percent, static_cast<EffectTraits>(traits | Scales | FineVisual), visual, asRequested, stat});
}
// Takes no traits or visual, so both rows built with it share the AttackBuff look and lack
// RightSigned.
constexpr EffectKind AddsWithSettings(EffectType type, StatType stat, const char* percent) {
  return Effect<CombatEffect_StatModWithSettings>(type, ScoreStatMod, Copy::Values,
                                                  {percent, Scales | FineVisual, Look::AttackBuff, asRequested, stat});
}
/// Adds the amount in the request.
constexpr EffectKind AddsGiven(EffectType type, StatType stat) {
  // Has no percent key, so there is no table value to fall back on. NeverCritical keeps the given
  // amount from being raised by a critical.
  return Effect<CombatEffect_StatMod>(type, ScoreStatMod, Copy::Values, {.traits = NeverCritical, .stat = stat});
}

// Replaces the default traits of Adds and Multiplies in the rows that reduce a stat.
constexpr EffectTraits Loss = Lowers | RightSigned;

// Weakened passes 0 and not Loss, because it harms its carrier by raising a stat, the chance of
// weak hits. The Passive rows take their amounts from the request.
constexpr EffectKind statKinds[] = {
    Adds(AimBuff, StatType::Aim, "aimBuff_aimPerc", Look::GenericBuff),
    Multiplies(AimBuffMult, StatType::Aim, "aimBuffMult_aimPerc", Look::GenericBuff),
    Adds(ArmorBuff, StatType::Armor, "armorBuff_armorPerc", Look::Shield),
    Multiplies(ArmorBuffMult, StatType::Armor, "armorBuffMult_armorPerc", Look::Shield),
    Adds(CritBuff, StatType::Crit, "critBuff_critPerc", Look::AttackBuff),
    Adds(CritMultiplierBuff, StatType::Amp, "critMultBuff_ampPerc", Look::GenericBuff),
    Adds(CritResistBuff, StatType::CritResist, "critResistBuff_resistPerc", Look::GenericBuff),
    Adds(DodgeBuff, StatType::Dodge, "dodgeBuff_dodgePerc", Look::GenericBuff),
    Multiplies(DodgeBuffMult, StatType::Dodge, "dodgeBuffMult_dodgePerc", Look::GenericBuff),
    Adds(PowerBuff, StatType::Power, "powerBuff_powerPerc", Look::AttackBuff),
    Multiplies(PowerBuffMult, StatType::Power, "powerBuffMult_powerPerc", Look::AttackBuff),
    Effect<CombatEffect_Strengthened>(Strengthened, ScoreStrengthened, Copy::Values),

    Adds(AimDebuff, StatType::Aim, "aimDebuff_aimPerc", Look::None, Loss),
    Multiplies(AimDebuffMult, StatType::Aim, "aimDebuffMult_aimPerc", Look::None, Loss),
    Adds(ArmorDebuff, StatType::Armor, "armorDebuff_armorPerc", Look::ShieldDebuff, Loss),
    Multiplies(ArmorDebuffMult, StatType::Armor, "armorDebuffMult_armorPerc", Look::ShieldDebuff, Loss),
    Adds(CritDebuff, StatType::Crit, "critDebuff_critPerc", Look::None, Loss),
    Adds(CritResistDebuff, StatType::CritResist, "critResistDebuff_resistPerc", Look::None, Loss),
    Adds(DodgeDebuff, StatType::Dodge, "dodgeDebuff_dodgePerc", Look::None, Loss),
    Multiplies(DodgeDebuffMult, StatType::Dodge, "dodgeDebuffMult_dodgePerc", Look::None, Loss),
    Adds(PowerDebuff, StatType::Power, "powerDebuff_powerPerc", Look::None, Loss),
    Multiplies(PowerDebuffMult, StatType::Power, "powerDebuffMult_powerPerc", Look::None, Loss),
    Adds(Weakened, StatType::WeakHitChance, "weakenDebuff_weakHitPerc", Look::None, 0),

    AddsWithSettings(AllDamageBuff, StatType::AllDamage, "allDamageBuff_percent"),
    AddsWithSettings(DamageReductionBuff, StatType::DamageReduction, "damageReductionBuff_percent"),
    AddsGiven(PassiveAimBuff, StatType::Aim),
    AddsGiven(PassiveAllDamageBuff, StatType::AllDamage),
    AddsGiven(PassiveAllDamageReduction, StatType::DamageReduction),
    AddsGiven(PassiveArmorBuff, StatType::Armor),
    AddsGiven(PassiveCritBuff, StatType::Crit),
    AddsGiven(PassiveDodgeBuff, StatType::Dodge),
    AddsGiven(PassivePowerBuff, StatType::Power),
    AddsGiven(PassiveSpeedBuff, StatType::Speed)};

}  // namespace

constinit const EffectKinds statEffects = statKinds;

// Gives a unit a lasting stat change of a given amount. The stat varies from call to call, so the
// kind is built here and is not a row in the table.
CombatEffect& MakeLeaderStatEffect(MissionInstance& mission, BattleEntity& unit, StatType stat, float amount) {
  const EffectKind kind = Effect<CombatEffect_StatMod>(LeaderStatEffect, nullptr, Copy::None,
                                                       {.traits = NeverCritical | Persists, .stat = stat});
  // The long duration and dispellable = false keep the effect from running out early or being
  // dispelled.
  const EffectRequest request = {.type = LeaderStatEffect, .duration = 5000, .data1 = amount, .dispellable = false};
  // The unit is passed as both the applier and the carrier.
  return kind.make({kind, mission, &unit, unit, request, false});
}

}  // namespace corvane
