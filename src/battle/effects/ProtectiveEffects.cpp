/*
 * Takes damage off hits, answers them or keeps the carrier alive. The checkDamage hooks can lower
 * packet.actualDamageDealt, so effects asked later see only the rest, while the takeDamage hooks
 * react to the hit without changing the packet. Shield treats value_ as a pool that runs dry,
 * whereas HealthWard and Evasion spend their duration as charges and mark the target's effects
 * dirty after each one. The table at the end binds the types to these classes and their scores.
 */
#include "battle/effects/EffectKind.h"
#include "battle/flow/BattleDetail.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackPacket.h"
#include "battle/units/BattleEntity.h"
#include "foundation/Numbers.h"

namespace corvane {
namespace {

/// Absorbs an amount of damage. If its first text is "true", each hit extends it.
class CombatEffect_Shield final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  /// Can only be replaced by a stronger one, regardless of the duration.
  bool allowEffect(MissionInstance&, CombatEffect& effect, Show&) override {
    if (effect.type != type) return true;
    // Compares with what is left, not with the original amount. A shield of 500 worn down to 200
    // refuses a new 200 but gives way to a new 300.
    if (static_cast<const CombatEffect_Shield&>(effect).value_ <= value_) return false;
    duration = 0;
    return true;
  }
  void checkDamage(MissionInstance& mission, AttackPacket& packet, Show& show) override {
    // A used-up shield may still be asked, and must then neither extend itself nor end and report
    // a second time.
    if (value_ <= 0) return;
    // Counts every hit that arrives while something is left, including the one that uses up the
    // shield.
    if (made.str1 == "true") ++duration;
    // With 300 left, a hit of 120 is absorbed whole and leaves 180. A following hit of 250 loses
    // 180, and 70 goes through. In that case std::min returns value_ itself, so the subtraction
    // gives exactly 0 and End runs.
    const float prevented = std::min(value_, packet.actualDamageDealt);
    value_ -= prevented;
    packet.actualDamageDealt -= prevented;
    if (value_ <= 0) End(mission, show);
    ReportPrevented(mission, prevented, "Damage Prevented (Shield)");
  }
  bool ReportBattleDetail_Effect(BattleDetail& detail) const override {
    // Reports the part that has not been used up, with fractions cut off.
    detail = {BattleDetail::Type::OverallContribution, TruncateToInt64(value_), attacker, target, "Shield"};
    return true;
  }

 private:
  // A copy starts with the remaining amount, so copying does not refill the shield.
  void CopyValues(EffectRequest& copy, BattleEntity*&) const override { copy.data1 = value_; }
};

/// Each hit heals its carrier. The duration is also the number of hits.
class CombatEffect_HealthWard final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void checkDamage(MissionInstance& mission, AttackPacket& packet, Show& show) override {
    // Indirect damage and hits already brought down to 0 cost no charge.
    if (IsIndirect(packet.damageType) || packet.actualDamageDealt <= 0 || duration < 1) return;
    --duration;
    // The charge is spent first, so the last one still heals. The amount depends on maximum health
    // and not on the hit: 0.05 of 2000 heals 100.
    Regenerate(mission, target->getStatValue(StatType::HP) * value_, "Heal Over Time", show);
    target->EffectsDirty(mission, show);
  }
};

/// Prevents its carrier from dying.
class CombatEffect_DeathShield final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  // Also checks at the start, so a unit that is at 0 health but not yet marked Dead can still be
  // saved.
  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    CombatEffect::start(mission, show, record);
    Save(show);
  }
  void takeDamage(MissionInstance&, AttackPacket&, Show& show) override { Save(show); }

 private:
  void Save(Show& show) {
    // A unit already marked Dead stays dead, since this effect prevents death and does not
    // resurrect. Nothing here uses up the effect, so it can save its carrier again while it lasts.
    if (target->HP() > 0 || target->Dead) return;
    target->SetCurrentHP(1);
    show.FloatyText(*target, FloatyTextType::Status, "deathshield_floaty_text");
  }
};

/// Evades hits and effects. The duration is also their number.
class CombatEffect_Evasion final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  // Effects and hits draw on the same charges: with a duration of 2, one refused effect leaves one
  // evaded hit. Once the charges are gone, or if the effect cannot be evaded, the base class
  // decides.
  bool allowEffect(MissionInstance& mission, CombatEffect& effect, Show& show) override {
    if (duration < 1 || !effect.isEvadable()) return CombatEffect::allowEffect(mission, effect, show);
    --duration;
    target->EffectsDirty(mission, show);
    return false;
  }
  void checkDamage(MissionInstance& mission, AttackPacket& packet, Show& show) override {
    if (IsIndirect(packet.damageType) || packet.actualDamageDealt <= 0 || duration < 1) return;
    // Must come before the damage is set to 0, or the report would show nothing prevented.
    ReportPrevented(mission, packet.actualDamageDealt, "Evasion");
    --duration;
    packet.actualDamageDealt = 0;
    target->EffectsDirty(mission, show);
  }
};

/// Returns a fraction of the damage to the attacker, except for damage over time.
class CombatEffect_Reflect final : public CombatEffect {
 public:
  explicit CombatEffect_Reflect(const EffectMaking& making) : CombatEffect(making) {
    // A value_ of 0 means that the request named no fraction, so the default from the effect
    // numbers is used. CritFactor() applies to either source.
    if (value_ == 0) value_ = EffectShare(making.mission, "reflectBuff_reflectPerc");
    value_ *= CritFactor();
  }
  void takeDamage(MissionInstance& mission, AttackPacket& packet, Show& show) override {
    // The null check has to precede the use of *packet.attacker below. Damage the carrier did to
    // itself is not returned either.
    if (packet.noReact || !packet.attacker || packet.attacker == target || packet.damageType == DamageType::Plague ||
        packet.damageType == DamageType::Dread)
      return;
    const float returned = packet.actualDamageDealt * value_;
    // The carrier is the source of the returned damage. Amounts below 1 are dropped: 0.15 of 200
    // returns 30, but 0.15 of 6 returns nothing.
    if (returned >= 1) DealDamage(mission, *target, *packet.attacker, DamageType::Reflect, returned, "Reflect", show);
  }

 private:
  void CopyValues(EffectRequest& copy, BattleEntity*&) const override { copy.data1 = value_; }
};

// Health of 0.15 scores 1000, 0.4 scores 10, and 0.5 or more scores 0. A cursed target scores 0 at
// any health.
std::int32_t ScoreDeathShield(const EffectScoring& it) {
  const float health = it.target.getStatValue(StatType::HPPercent);
  return IsCursed(it.target) ? 0 : health < 0.2f ? 1000 : health < 0.5f ? 10 : 0;
}
std::int32_t ScoreEvasion(const EffectScoring& it) {
  return !IsCursed(it.target) && it.target.getStatValue(StatType::HPPercent) < 0.5f ? 1000 : 0;
}

using enum EffectType;
// Both evasion types use one class that does not look at its own type, so they spend charges in
// the same way.
constexpr EffectKind protectiveKinds[] = {
    Effect<CombatEffect_Shield>(Shield, ScoreBuff, Copy::Values,
                                {.traits = Scales, .visual = EffectVisual::BubbleShield}),
    Effect<CombatEffect_HealthWard>(
        HealthWard, ScoreRegeneration, Copy::Values,
        {.percent = "healWard_healPerc", .traits = Scales | Stacks, .visual = EffectVisual::GenericBuff}),
    Effect<CombatEffect_DeathShield>(DeathShield, ScoreDeathShield, Copy::Values, {.visual = EffectVisual::Shield}),
    Effect<CombatEffect_Evasion>(Evasion, ScoreEvasion, Copy::Values),
    Effect<CombatEffect_Evasion>(EvasionEmpowered, ScoreEvasion, Copy::Values),
    Effect<CombatEffect_Reflect>(Reflect, ScoreBuff, Copy::OfAttacker, {.visual = EffectVisual::Shield})};

}  // namespace

constinit const EffectKinds protectiveEffects = protectiveKinds;

}  // namespace corvane
