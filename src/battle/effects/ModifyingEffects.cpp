/*
 * Changes the numbers that combat works with: stat sums, initiative, healing and damage. The
 * shared CombatEffect constructor sets up the strength in value_, some classes convert it once
 * more in their own constructor, and the overridden hooks then apply it when a number is asked
 * for. The hooks add to the sums, return a new amount or alter the packet in place, so several
 * active effects combine. Fortify also moves current health when it starts and finishes, because
 * it changes the maximum. The table at the end binds effect types to a class, a scoring function,
 * a copy mode and details such as the percent key.
 */
#include "battle/effects/EffectKind.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackPacket.h"
#include "battle/units/BattleEntity.h"

namespace corvane {
namespace {

// Shifts six stats and initiative by one shared fraction. Initiative has no entry in the stat sums
// used here, so it needs the separate hook.
class CombatEffect_AllStatMult final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void AddStats(StatSums& sums) const override {
    for (const StatType stat :
         {StatType::Power, StatType::Armor, StatType::Dodge, StatType::Aim, StatType::Crit, StatType::Amp})
      sums[stat].mult += value_;
  }
  // With a value_ of -0.25, an initiative of 200 becomes 150.
  float checkInit(MissionInstance&, float amount, Show&) override { return amount * (1 + value_); }
};

class CombatEffect_InitiativeMod final : public CombatEffect {
 public:
  explicit CombatEffect_InitiativeMod(const EffectMaking& making) : CombatEffect(making) {
    // Only a critical effect is scaled and passed through CheckMod; otherwise value_ stays as the
    // base constructor left it. In checkInit a value_ of -1 gives an initiative of 0, and 2 gives
    // three times the amount.
    if (critical) value_ = target->CheckMod(value_ * CritFactor(), -1, 2);
  }
  float checkInit(MissionInstance&, float amount, Show&) override { return amount * (1 + value_); }
};

// Ignores value_ and reads seven separate losses from the mission's effect numbers instead. They
// are fixed at construction, so the hooks only add or multiply. The initialisers may call Loss
// because the base class, on which CritFactor() depends, is complete by then.
class CombatEffect_Decay final : public CombatEffect {
 public:
  explicit CombatEffect_Decay(const EffectMaking& making)
      : CombatEffect(making),
        power(Loss(making, "decay_debuff_perc_power")),
        armor(Loss(making, "decay_debuff_perc_armor")),
        dodge(Loss(making, "decay_debuff_perc_dodge")),
        aim(Loss(making, "decay_debuff_perc_aim")),
        crit(Loss(making, "decay_debuff_perc_crit")),
        amp(Loss(making, "decay_debuff_perc_amp")),
        initiative(Loss(making, "decay_debuff_perc_init")) {}
  // Power and armor lose a fraction through the factor, while the other four lose a flat amount. A
  // dodge loss of 0.1 therefore takes 0.1 off the sum, however high dodge is.
  void AddStats(StatSums& sums) const override {
    sums[StatType::Power].mult += power;
    sums[StatType::Armor].mult += armor;
    sums[StatType::Dodge].add += dodge;
    sums[StatType::Aim].add += aim;
    sums[StatType::Crit].add += crit;
    sums[StatType::Amp].add += amp;
  }
  float checkInit(MissionInstance&, float amount, Show&) override { return amount * (1 + initiative); }

 private:
  float Loss(const EffectMaking& making, const char* key) const {
    // Negated here so that the callers can simply add the result. A share of 0.1 with a
    // CritFactor() of 1.5 gives -0.15, and checkInit then turns 100 into 85.
    return -EffectShare(making.mission, key) * CritFactor();
  }
  float power, armor, dodge, aim, crit, amp, initiative;
};

// Raises maximum health and hands out the matching current health, then brings current health back
// in line at the end.
class CombatEffect_Fortify final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void AddStats(StatSums& sums) const override {
    // The boost stops counting as soon as the duration is below 1, even if finish has not run yet.
    // allowEffect relies on this when it gives way to a stronger effect.
    if (duration >= 1) sums[StatType::HP].mult += value_;
  }
  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    CombatEffect::start(mission, show, record);
    // Without this the unit would only get a higher ceiling. With a value_ of 0.2 and an HP stat
    // of 1000, current health rises by 200.
    target->SetCurrentHP(target->HP() + value_ * target->getStatValue(StatType::HP));
    show.UpdateHP(*target);
  }
  /// Can only be replaced by a stronger one, regardless of the duration.
  bool allowEffect(MissionInstance&, CombatEffect& effect, Show&) override {
    if (effect.type != type) return true;
    // The equal type makes the cast valid, since the table creates this type only with this class.
    // Equal strength is refused as well: against an active 0.3, a new 0.3 is turned away and a new
    // 0.4 gets in.
    if (static_cast<const CombatEffect_Fortify&>(effect).value_ <= value_) return false;
    // Makes AddStats skip this effect, so the old and the new boost do not add up.
    duration = 0;
    return true;
  }
  void finish(MissionInstance& mission, Show& show, AttackRecord* record, bool purged) override {
    CombatEffect::finish(mission, show, record, purged);
    target->SetCurrentHP(target->HP());  // the maximum may now be lower
    show.UpdateHP(*target);
  }
};

// Raises healing by a fraction: with a value_ of 0.25, 80 becomes 100.
class CombatEffect_HealBuff final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  float checkHealing(MissionInstance&, float amount, Show&) override { return amount + value_ * amount; }
};

/// Reduces healing. A critical effect lets more through.
class CombatEffect_HealDebuff final : public CombatEffect {
 public:
  explicit CombatEffect_HealDebuff(const EffectMaking& making) : CombatEffect(making) {
    // From here on value_ is the share of healing that gets through, no longer the reduction. A
    // requested 0.4 becomes 0.6 before CritFactor() is applied, and HealBlock lets nothing
    // through, whatever was requested.
    value_ = type == EffectType::HealBlock ? 0 : (1 - value_) * CritFactor();
  }
  // Zero and negative amounts pass unchanged, so the effect cannot shrink something that is not
  // healing.
  float checkHealing(MissionInstance&, float amount, Show&) override { return amount > 0 ? amount * value_ : amount; }
};

// Makes its carrier take more damage from hits. Damage types for which IsTick holds are left
// alone, and a value_ of 0.25 turns a hit of 200 into 250.
class CombatEffect_Marked final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void checkDamage(MissionInstance&, AttackPacket& packet, Show&) override {
    if (!IsTick(packet.damageType)) packet.actualDamageDealt *= 1 + value_;
  }
};

/// Reduces damage from one element, faction or damage type.
template <auto member, const auto& names>
class DamageReduction final : public CombatEffect {
 public:
  // If NamedIn finds no match for the text, against_ stays empty. An empty optional equals no
  // concrete element or faction, so the effect then leaves such damage unchanged.
  explicit DamageReduction(const EffectMaking& making) : CombatEffect(making), against_(NamedIn(names, made.str1)) {}
  void checkDamage(MissionInstance&, AttackPacket& packet, Show&) override {
    // Disenchantment is checked on every hit, so it suspends the reduction without ending the
    // effect. Reductions multiply: two of 0.5 leave a quarter of the damage, not zero.
    if (packet.*member == against_ && !isDisenchanted()) packet.actualDamageDealt *= 1 - value_;
  }

 private:
  std::optional<EnumOf<decltype(names)>> against_;
};
using CombatEffect_PassiveDamageReductionElement = DamageReduction<&AttackPacket::element, elementNames>;
using CombatEffect_PassiveDamageReductionFaction = DamageReduction<&AttackPacket::faction, factionNames>;

// Works like DamageReduction, but an unknown name falls back to DamageType::Default, and the
// effect then reduces damage of that type.
class CombatEffect_PassiveDamageTypeResist final : public CombatEffect {
 public:
  explicit CombatEffect_PassiveDamageTypeResist(const EffectMaking& making)
      : CombatEffect(making), damageType_(FindEnum(made.str1.Text(), damageTypeNames).value_or(DamageType::Default)) {}
  void checkDamage(MissionInstance&, AttackPacket& packet, Show&) override {
    if (packet.damageType == damageType_ && !isDisenchanted()) packet.actualDamageDealt *= 1 - value_;
  }

 private:
  DamageType damageType_;
};

// Healing matters most to a target close to death, so the score climbs as health falls: 0.15 gives
// 1000, 0.3 gives 100, 0.7 gives 1 and 0.95 gives 0. Immunity or an existing HealBlock gives 0 at
// once.
std::int32_t ScoreHealDebuff(const EffectScoring& it) {
  if (it.target.hasEffectOfType(EffectType::Immunity) || it.target.hasEffectOfType(EffectType::HealBlock)) return 0;
  const float health = it.target.getStatValue(StatType::HPPercent);
  return health < 0.2f ? 1000 : health < 0.5f ? 100 : health > 0.9f ? 0 : 1;
}
std::int32_t ScoreFocusPoint(const EffectScoring& it) {
  return it.attacker.hasEffectOfType(EffectType::Cursed) || it.target.hasEffectOfType(EffectType::CursedEmpowered) ? 0
                                                                                                                   : 10;
}

using enum EffectType;
// HealDebuff and HealBlock share a class that tells them apart by type in its constructor. The
// last four rows use plain CombatEffect, so they add no hooks of their own and matter by being
// present on a unit. Rows with nullptr have no scoring function.
constexpr EffectKind modifyingKinds[] = {
    Effect<CombatEffect_AllStatMult>(AllStatDebuff, ScoreDebuff, Copy::Values,
                                     {.percent = "all_stat_debuff_perc", .traits = Scales | Lowers | RightSigned}),
    Effect<CombatEffect_InitiativeMod>(
        SpeedBuff, ScoreBuff, Copy::Values,
        {.percent = "speedBuff_speedPerc", .traits = RightSigned, .visual = EffectVisual::GenericBuff}),
    Effect<CombatEffect_InitiativeMod>(SpeedDebuff, ScoreBuff, Copy::Values,
                                       {.percent = "speedDebuff_speedPerc", .traits = Lowers | RightSigned}),
    Effect<CombatEffect_Decay>(Decay, ScoreDebuff, Copy::Values),
    Effect<CombatEffect_Fortify>(
        Fortify, ScoreBuff, Copy::Values,
        {.percent = "fortify_fortifyPerc", .traits = Scales, .visual = EffectVisual::BubbleShield}),
    Effect<CombatEffect_HealBuff>(
        HealBuff, ScoreBuff, Copy::Values,
        {.percent = "healBuff_healPerc", .traits = Scales, .visual = EffectVisual::GenericBuff}),
    Effect<CombatEffect_HealDebuff>(HealDebuff, ScoreHealDebuff, Copy::Values, {.percent = "healDebuff_debuffPerc"}),
    Effect<CombatEffect_HealDebuff>(HealBlock, ScoreHealDebuff, Copy::Values),
    Effect<CombatEffect_Marked>(Marked, ScoreHarm, Copy::Values,
                                {.percent = "markDebuff_damagePerc", .traits = Scales, .visual = EffectVisual::Marked}),
    Effect<CombatEffect_PassiveDamageReductionElement>(PassiveDamageReductionElement, nullptr, Copy::None,
                                                       {.traits = Stacks | NeverCritical}),
    Effect<CombatEffect_PassiveDamageReductionFaction>(PassiveDamageReductionFaction, nullptr, Copy::None,
                                                       {.traits = Stacks | NeverCritical}),
    Effect<CombatEffect_PassiveDamageTypeResist>(PassiveDamageTypeResist, nullptr, Copy::None,
                                                 {.traits = Stacks | NeverCritical}),
    Effect<CombatEffect>(AttackMode, nullptr, Copy::None, {.traits = NeverCritical}),
    Effect<CombatEffect>(DefenseMode, nullptr, Copy::None, {.traits = NeverCritical}),
    Effect<CombatEffect>(FocusPoint, ScoreFocusPoint, Copy::OfHolder, {.traits = Stacks}),
    Effect<CombatEffect>(ComboPoint, nullptr, Copy::OfHolder, {.traits = Stacks})};

}  // namespace

// constinit guarantees initialisation at compile time, so static objects in other files can read
// the table whatever their initialisation order.
constinit const EffectKinds modifyingEffects = modifyingKinds;

}  // namespace corvane
