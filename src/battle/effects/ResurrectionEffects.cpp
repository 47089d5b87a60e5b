/*
 * Brings dead units back, at once or through a queued special action. ResurrectingEffect::start
 * decides whether the target qualifies and then calls the private Resurrect hook, in which one
 * subclass revives the unit directly and the other queues a delayed resurrection. PhoenixBuff
 * stands apart: it heals its carrier on every tick and queues the same action when the carrier
 * dies.
 */
#include "battle/effects/EffectKind.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/BattleEntity.h"

namespace corvane {
namespace {

/// Its first text can limit it to units with certain AI names.
class ResurrectingEffect : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  // Marked final so that subclasses supply only Resurrect and cannot skip the checks.
  void start(MissionInstance& mission, Show& show, AttackRecord* record) final {
    CombatEffect::start(mission, show, record);
    addToAttackRecord = IsFor(*target) && target->HP() <= 0;
    // The duration drops to 0 for a matching unit even if it is alive, so the effect does not wait
    // for a later death.
    if (IsFor(*target)) duration = 0;
    if (addToAttackRecord) Resurrect(mission, show);
  }

 private:
  virtual void Resurrect(MissionInstance& mission, Show& show) = 0;
  bool IsFor(const BattleEntity& unit) const {
    if (!unit.isResurrectable()) return false;
    // An empty list admits every resurrectable unit. Otherwise one entry must equal AIName.
    const std::vector<std::string_view> names = Split(made.str1.Text(), ',');
    return names.empty() || std::ranges::find(names, unit.AIName) != names.end();
  }
};

class CombatEffect_Resurrect final : public ResurrectingEffect {
 public:
  using ResurrectingEffect::ResurrectingEffect;

 private:
  void Resurrect(MissionInstance& mission, Show& show) override {
    show.FloatyText(*target, FloatyTextType::Status, "resurrection_floaty_text");
    show.ResurrectCharacter(*target, mission.numbers.defaultDeathFadeDelay + 0.5f);
    AttackRecord record(target, nullptr, target);
    // The unit has to be back before it is healed below.
    target->Resurrect(mission, show, &record);
    ShowVisual(show, *target, EffectVisual::Respawn);
    // The healing passes through CheckHealing, so healing effects can change it. With an HP stat
    // of 1000 and a value_ of 0.3 it starts as 300, and if it ends at 0 the unit keeps the health
    // that Resurrect gave it.
    const float heal = target->CheckHealing(mission, target->getStatValue(StatType::HP) * value_, show);
    if (heal > 0) target->HealDamageWithBattleReport(mission, heal, attacker, "Resurrecting", show, true, false);
  }
};

// Only puts the action in the mission's queue. The unit is both activator and target, and data1
// carries the share of health.
void QueueResurrection(MissionInstance& mission, BattleEntity& unit, float healthShare) {
  SpecialAction action;
  action.actionType = SpecialActionType::DelayedResurrection;
  action.activator = action.target = &unit;
  action.data1 = healthShare;
  mission.queueSpecialAction(action);
}

class CombatEffect_ResurrectDelayed final : public ResurrectingEffect {
 public:
  using ResurrectingEffect::ResurrectingEffect;

 private:
  void Resurrect(MissionInstance& mission, Show&) override { QueueResurrection(mission, *target, value_); }
};

/// Heals each turn and resurrects its carrier. The second number is the health after resurrection.
class CombatEffect_PhoenixBuff final : public CombatEffect {
 public:
  using CombatEffect::CombatEffect;
  void tick(MissionInstance& mission, Show& show) override {
    CombatEffect::tick(mission, show);
    Regenerate(mission, target->getStatValue(StatType::HP) * value_, "PhoenixBuff (HoT)", show);
  }
  void characterDied(MissionInstance& mission, BattleEntity& deceased, BattleEntity*, Show&) override {
    // The hook can report the death of another unit, hence the comparison. A second number of 0.3
    // with a CritFactor() of 1.5 queues a share of 0.45.
    if (&deceased == target) QueueResurrection(mission, *target, made.data2 * CritFactor());
  }
};

std::int32_t ScoreResurrect(const EffectScoring& it) {
  return it.target.Dead && it.target.isResurrectable() ? 1000 : 0;
}
// A unit that cannot be resurrected scores 0, although the healing per turn would still work on
// it.
std::int32_t ScorePhoenixBuff(const EffectScoring& it) {
  return it.target.isResurrectable() ? ScoreRegeneration(it) : 0;
}

using enum EffectType;
// Both resurrecting effects have a fixed duration of 1, while PhoenixBuff sets none here.
constexpr EffectKind resurrectionKinds[] = {
    Effect<CombatEffect_Resurrect>(Resurrect, ScoreResurrect, Copy::None, {.duration = 1}),
    Effect<CombatEffect_ResurrectDelayed>(ResurrectDelayed, ScoreResurrect, Copy::None, {.duration = 1}),
    Effect<CombatEffect_PhoenixBuff>(PhoenixBuff, ScorePhoenixBuff, Copy::Values,
                                     {.traits = Scales | Stacks | TicksFirst, .visual = EffectVisual::GenericBuff})};

}  // namespace

constinit const EffectKinds resurrectionEffects = resurrectionKinds;

}  // namespace corvane
