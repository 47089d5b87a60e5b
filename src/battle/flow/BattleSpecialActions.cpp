// Extra turns: revenge, counters, free attacks, free turns and resurrections.
#include "battle/abilities/Ability.h"
#include "battle/effects/CombatEffect.h"
#include "battle/flow/BattleTrace.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/BattleEntity.h"
#include "battle/units/HeroAIManager.h"

namespace corvane {

namespace {

constexpr std::pair<SpecialActionType, std::string_view> specialActionNames[] = {
    {SpecialActionType::Revenge, "Revenge"},
    {SpecialActionType::Counterattack, "Counterattack"},
    {SpecialActionType::DelayedResurrection, "DelayedResurrection"},
    {SpecialActionType::FreeAttack, "FreeAttack"},
    {SpecialActionType::FreeAction, "FreeAction"},
    {SpecialActionType::Noop, "Noop"}};

EffectType MarkerOf(SpecialActionType action) {
  switch (action) {
    case SpecialActionType::Revenge:
      return EffectType::RevengeAttacking;
    case SpecialActionType::Counterattack:
      return EffectType::CounterAttacking;
    case SpecialActionType::FreeAttack:
      return EffectType::FreeAttacking;
    default:
      return EffectType::None;
  }
}

}  // namespace

/// Returns null if the action needs no turn or its unit cannot take one.
BattleEntity* MissionInstance::TakeSpecialAction() {
  countsTowardsDuration_ = ++specialActionsInARow_ > LONGEST_FREE_CHAIN;
  specialAction = specialActions_.front();
  specialActions_.erase(specialActions_.begin());
  const SpecialAction& action = specialAction;
  BattleEntity& unit = *action.activator;
  const SpecialActionType type = action.actionType;
  if (type == SpecialActionType::Noop || (unit.Dead && type != SpecialActionType::DelayedResurrection)) return nullptr;

  Show& show = group().At(&unit);
  if (type == SpecialActionType::DelayedResurrection) {
    ResurrectLate(action, show);
    return nullptr;
  }
  if (type == SpecialActionType::FreeAction) {
    unit.SetStatBaseValue(StatType::Initiative, CombatEffect::FORCED_TURN_INITIATIVE);
    for (const BattleEntity* other : allCharacters)
      if (!other->Dead) show.UpdateAttackOrder(*other);
    if (action.floatyTextEnabled)
      show.FloatyText(unit, FloatyTextType::Status, "freeaction_floaty_text", 0, HeroAIManager::forcedTextOffset);
    return &unit;
  }
  if (!unit.ActionAllowed(*this, show)) {
    QueueAnimationGroup();
    return nullptr;
  }
  CombatEffect& marker = CombatEffect::factory(*this, &unit, unit, {.type = MarkerOf(type)});
  unit.AppendEffect(marker);
  return &unit;
}

void MissionInstance::ResurrectLate(const SpecialAction& action, Show& show) {
  BattleEntity& unit = *action.activator;
  if (!unit.isResurrectable() && action.ability) {
    action.ability->cooldownRemaining = 0;
    return;
  }
  AttackRecord record(nullptr, nullptr, &unit);
  CombatEffect& effect = CombatEffect::factory(*this, nullptr, unit, {.type = EffectType::Resurrect});
  if (unit.addEffect(*this, nullptr, effect, show, &record)) effect.start(*this, show, &record);
  if (action.data1)
    unit.HealDamageWithBattleReport(*this, *action.data1 * unit.getStatValue(StatType::HP), nullptr,
                                    "Delayed Resurrection", show, true, false);
  QueueAnimationGroup();
}

void MissionInstance::queueSpecialAction(const SpecialAction& action) {
  for (const SpecialAction& queued : specialActions_)
    if (queued.actionType == action.actionType && queued.activator == action.activator) return;
  const auto isLater = [](const SpecialAction& a, const SpecialAction& b) { return a.actionType < b.actionType; };
  specialActions_.insert(std::upper_bound(specialActions_.begin(), specialActions_.end(), action, isLater), action);
  if (!BattleTrace::attacks) return;
  BattleTrace::Say({"special action queue is now:"});
  for (const SpecialAction& queued : specialActions_)
    BattleTrace::Say({convertToString(queued.actionType, specialActionNames), " ", queued.activator->XmlName()});
}

SpecialActionType MissionInstance::specialActionForCharacter(const BattleEntity& unit) const {
  for (const SpecialAction& queued : specialActions_)
    if (queued.activator == &unit) return queued.actionType;
  return SpecialActionType::None;
}

bool MissionInstance::characterHasSpecialActionType(const BattleEntity& unit, SpecialActionType type) const {
  return std::any_of(specialActions_.begin(), specialActions_.end(), [&](const SpecialAction& queued) {
    return queued.actionType == type && queued.activator == &unit;
  });
}

}  // namespace corvane
