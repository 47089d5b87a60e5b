/*
 * Hurts the carrier at each tick, by a share of its own HP stat or of the applier's Power. The
 * ticks call the base class first, which counts down the duration, and then deal damage, so the
 * tick that brings the duration to 0 still hurts. Dread also strikes back when it is purged, and
 * Plague tries to infect a teammate after its damage.
 */
#include "battle/effects/EffectKind.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/BattleEntity.h"
#include "foundation/Random.h"

namespace corvane {
namespace {

class CombatEffect_DamageOverTime final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void tick(MissionInstance& mission, Show& show) override {
    CombatEffect::tick(mission, show);
    // Uses the HP stat, not the current HP, so the damage does not shrink as the carrier weakens.
    // With a stat of 10000 and a value_ of 0.05, a tick deals 500.
    DealDamage(mission, *target, *target, DamageType::DamageOverTime, target->getStatValue(StatType::HP) * value_,
               "Damage over Time", show, attacker);
  }
};

/// Also damages and silences units that remove it.
class CombatEffect_Dread final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void tick(MissionInstance& mission, Show& show) override {
    CombatEffect::tick(mission, show);
    DealDamage(mission, *target, *target, DamageType::Dread, Applier().getStatValue(StatType::Power) * value_, "Dread",
               show);
  }
  void purgeEffect(MissionInstance& mission, BattleEntity* purger, AttackRecord* record, Show& show,
                   EffectType purgeType) override {
    CombatEffect::purgeEffect(mission, purger, record, show, purgeType);
    // Without a purger there is nobody to punish.
    if (!purger) return;
    // This share is separate from value_, so the crit factor must be applied here. A share of 0.3
    // with a crit bonus of 0.5 becomes 0.45, which is 450 damage at 1000 Power.
    const float share = EffectShare(mission, "dread_damagePerc_cleanse") * CritFactor();
    DealDamage(mission, *target, *purger, DamageType::Dread, Applier().getStatValue(StatType::Power) * share,
               "Dread Cleanse", show);
    CombatEffect& silence = factory(mission, attacker, *purger, {.type = EffectType::Silence, .duration = 2});
    purger->addEffect(mission, attacker, silence, show, record);
  }
};

/// Can spread to other units of its carrier's team.
class CombatEffect_Plague final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void tick(MissionInstance& mission, Show& show) override {
    CombatEffect::tick(mission, show);
    DealDamage(mission, Applier(), *target, DamageType::Plague, Applier().getStatValue(StatType::Power) * value_,
               "Plague", show);
    Spread(mission, show);
  }

 private:
  /// Returns 0 to 1.
  static float Roll() {
    // A float holds all integers up to 2 to the power of 24 exactly, so no roll is rounded.
    constexpr std::int64_t steps = 1 << 24;
    return static_cast<float>(Random::Between(0, steps)) / steps;
  }
  void Spread(MissionInstance& mission, Show& show) {
    const float chance = EffectShare(mission, "plague_spreadPerc");
    // The first test is needed because a roll can be exactly 0, which would let a chance of 0
    // succeed.
    if (chance <= 0 || chance < Roll()) return;
    std::vector<BattleEntity*> others = mission.getEntitiesFromTeam(target->teamType, false, true);
    std::erase(others, target);
    if (others.empty()) return;
    BattleEntity& next = *others[Random::Index(others.size())];
    // With Aim 1 and Dodge 0.15, rolls up to 0.85 pass and a roll of 0.9 is blocked.
    if (Roll() > Applier().getStatValue(StatType::Aim) - next.getStatValue(StatType::Dodge)) {
      show.FloatyText(next, FloatyTextType::Status, "combat_status_blocked");
      return;
    }
    CombatEffect* copy = clone(mission, next);
    AttackRecord record(attacker, nullptr, target);
    if (copy && next.addEffect(mission, attacker, *copy, show, &record))
      show.FloatyText(next, FloatyTextType::Status, "effectname_plague");
  }
  // A copy starts with the full duration. If a plague made for 3 turns has 1 left, the next unit
  // still gets 3.
  void CopyValues(EffectRequest& copy, BattleEntity*&) const override { copy.duration = made.duration; }
};

using enum EffectType;
// Dread and Plague keep their attacker when copied, because their damage depends on its Power.
// Damage over time depends on the carrier alone and can do without.
constexpr EffectKind damagingKinds[] = {
    Effect<CombatEffect_DamageOverTime>(
        DamageOverTime, ScoreHarm, Copy::Values,
        {.percent = "damageOverTime_damagePerc", .traits = Scales | Stacks | TicksFirst}),
    Effect<CombatEffect_Dread>(Dread, ScoreHarm, Copy::OfAttacker,
                               {.percent = "dread_damagePerc", .traits = Scales | Stacks | TicksFirst}),
    Effect<CombatEffect_Plague>(Plague, ScoreHarm, Copy::OfAttacker,
                                {.percent = "plague_damagePerc", .traits = Scales | Stacks | TicksFirst})};

}  // namespace

constinit const EffectKinds damagingEffects = damagingKinds;

}  // namespace corvane
