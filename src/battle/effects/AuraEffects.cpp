/*
 * Implements auras, which give their carrier a bonus and pass the same value to the caster's
 * living teammates through separate link effects. Starting an aura creates the links and remembers
 * them; its finish or its carrier's death ends them. The stat in the effect's table entry decides
 * whether the value raises a stat or heals on each tick.
 */
#include "battle/effects/EffectKind.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/BattleEntity.h"

namespace corvane {
namespace {

/// The bonus of an aura for its carrier and, through links, for other units: a stat or healing.
class AuraBonus : public CombatEffect {
 public:
  explicit AuraBonus(const EffectMaking& making) : CombatEffect(making), stat_(making.kind.its.stat) {}
  void AddStats(StatSums& sums) const override {
    if (!isDisenchanted()) sums[stat_].mult += value_;
  }
  void tick(MissionInstance& mission, Show& show) override {
    const bool heals = stat_ == StatType::None;
    if (heals && isDisenchanted()) return;  // it does not count down either
    CombatEffect::tick(mission, show);
    // The value is a fraction of the HP stat: with 200 HP and a value of 0.1, the amount is 20.
    // The base tick has already run by then.
    if (heals) Regenerate(mission, target->getStatValue(StatType::HP) * value_, "Heal Over Time", show);
  }

 private:
  StatType stat_;
};

class CombatEffect_AuraLink final : public AuraBonus {
 public:
  using AuraBonus::AuraBonus;
  /// The last one applied wins.
  bool allowEffect(MissionInstance&, CombatEffect& effect, Show&) override {
    // Ends this link in favour of the new one, which is always admitted. An incoming effect that
    // has no duration left must not displace it.
    if (effect.type == type && effect.duration > 0) duration = 0;
    return true;
  }
};

class CombatEffect_Aura final : public AuraBonus {
 public:
  using AuraBonus::AuraBonus;
  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    CombatEffect::start(mission, show, record);
    // If the base start already led to the aura's removal, removeAura has run and would have
    // missed links created now.
    if (isRemoved_) return;
    const EffectType linkType = type == EffectType::AuraDamage            ? EffectType::AuraDamageTarget
                                : type == EffectType::AuraDamageReduction ? EffectType::AuraDamageReductionTarget
                                                                          : EffectType::AuraHealingTarget;
    // The links do not copy the aura's remaining duration, as removeAura is what ends them with
    // it.
    const EffectRequest request = {.type = linkType, .duration = 100, .data1 = value_};
    BattleEntity& caster = Applier();
    // Links are handed out once, to the teammates alive at this moment. Units that join or revive
    // later get none from here.
    for (BattleEntity* unit : mission.getEntitiesFromTeam(caster.teamType, false, true)) {
      if (unit == &caster) continue;
      if (CombatEffect* link = GiveEffect(mission, &caster, *unit, request, show, record)) links_.push_back(link);
    }
  }
  void finish(MissionInstance& mission, Show& show, AttackRecord* record, bool purged) override {
    CombatEffect::finish(mission, show, record, purged);
    removeAura(mission, show);
  }
  // The links end as soon as the carrier dies, without waiting for the aura's own finish. Other
  // deaths do not matter.
  void characterDied(MissionInstance& mission, BattleEntity& deceased, BattleEntity*, Show& show) override {
    if (&deceased == target) removeAura(mission, show);
  }
  /// A unit can carry only one aura, the last one applied.
  bool allowEffect(MissionInstance&, CombatEffect& effect, Show&) override {
    static const EffectTypes auras = {EffectType::AuraDamage, EffectType::AuraDamageReduction, EffectType::AuraHealing};
    if (auras.Has(effect.type) && effect.duration > 0) duration = 0;
    return true;
  }

 private:
  void removeAura(MissionInstance& mission, Show& show) {
    isRemoved_ = true;
    // The list is emptied before the loop, so a repeated call, such as finish after the carrier's
    // death, finds nothing to do.
    for (CombatEffect* link : std::exchange(links_, {})) {
      // The duration must be 0 before the link's unit is told that its effects changed.
      link->duration = 0;
      link->target->EffectsDirty(mission, show);
    }
  }

  // Effects on other units, which this class does not delete. The pointers must stay valid until
  // removeAura writes through them.
  std::vector<CombatEffect*> links_;
  bool isRemoved_ = false;
};

std::int32_t ScoreAura(const EffectScoring& it) { return it.target.hasEffectOfType(EffectType::AuraDamage) ? 0 : 10; }

using enum EffectType;
constexpr EffectKind Aura(EffectType type, std::int32_t (*score)(const EffectScoring&), StatType stat) {
  return Effect<CombatEffect_Aura>(
      type, score, Copy::Values,
      {.traits = TicksFirst | AlwaysDisenchants, .visual = EffectVisual::GenericBuff, .stat = stat});
}
constexpr EffectKind Link(EffectType type, StatType stat, EffectTraits traits = 0) {
  return Effect<CombatEffect_AuraLink>(type, nullptr, Copy::None,
                                       {.traits = static_cast<EffectTraits>(traits | NeverCritical | AlwaysDisenchants),
                                        .visual = EffectVisual::GenericBuff,
                                        .stat = stat});
}
// StatType::None makes AuraBonus heal, so only the healing rows use it. Each aura needs a link row
// with the same stat, and start must choose that link's type.
constexpr EffectKind auraKinds[] = {Aura(AuraDamage, ScoreAura, StatType::AllDamage),
                                    Aura(AuraDamageReduction, ScoreAura, StatType::DamageReduction),
                                    Aura(AuraHealing, ScoreRegeneration, StatType::None),
                                    Link(AuraDamageTarget, StatType::AllDamage),
                                    Link(AuraDamageReductionTarget, StatType::DamageReduction),
                                    Link(AuraHealingTarget, StatType::None, TicksFirst)};

}  // namespace

// The table is complete before any dynamic initialization, so other static objects can read it.
constinit const EffectKinds auraEffects = auraKinds;

}  // namespace corvane
