#include "battle/effects/CombatEffect.h"
#include "battle/flow/BattleTrace.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/BattleEntity.h"

namespace corvane {

bool BattleEntity::addEffect(MissionInstance& mission, BattleEntity* attacker, CombatEffect& effect, Show& show,
                             AttackRecord* record) {
  bool isAllowed = true;
  {
    EffectList::Walk walk(effects_);
    while (CombatEffect* present = isAllowed ? walk.Next() : nullptr)
      isAllowed = present->allowEffect(mission, effect, show);
  }
  UnlockEffects(mission, show);
  if (!isAllowed) return false;

  if (effect.duration >= 1) {
    static const EffectTypes toleratesOthers = {EffectType::Evasion, EffectType::EvasionEmpowered, EffectType::Immunity,
                                                EffectType::Cursed, EffectType::CursedEmpowered};
    if (!toleratesOthers.Has(effect.type)) {
      EffectList::Walk walk(effects_);
      while (CombatEffect* present = walk.Next())
        if (!effect.allowEffect(mission, *present, show)) present->duration = 0;
    }
    AppendEffect(effect);
    EffectsChanged(mission);
  }
  if (BattleTrace::attacks)
    BattleTrace::Say({"added effect ", convertToString(effect.type, effectTypeMembers), " ",
                      effect.tickAtFront ? "True" : "False", " ", effect.duration});
  mission.reportEffect(attacker, *this, effect, show, record);
  EffectsDirty(mission, show);
  return true;
}

void BattleEntity::AppendEffect(CombatEffect& effect) {
  effects_.Append(effect);
  hasNewEffects_ = true;
  StatsChanged();
}

void BattleEntity::QueueAddEffect(CombatEffect& effect) { queuedEffects_.push_back(&effect); }

void BattleEntity::EffectsChanged(MissionInstance& mission) {
  StatsChanged();
  // Effects that it has applied are suspended during its amnesia.
  if (hasAmnesia_ == hasEffectOfType(EffectType::Amnesia)) return;
  hasAmnesia_ = !hasAmnesia_;
  for (BattleEntity* unit : mission.allCharacters) unit->StatsChanged();
}

void BattleEntity::EffectsDirty(MissionInstance& mission, Show& show) {
  isDirty_ = false;
  const bool wasStunned = IsStunnedOrAsleep();
  for (std::size_t i = 0; i < Effects().size();) {
    CombatEffect& effect = *Effects()[i];
    if (effect.duration >= 1) {
      ++i;
    } else if (effects_.IsLocked()) {
      isDirty_ = true;
      ++i;
    } else {
      if (!effect.finished) effect.finish(mission, show, nullptr, true);
      effects_.Remove(effect);
      hasNewEffects_ = true;
      i = 0;  // start again, because its end may have changed the list
    }
  }
  EffectsChanged(mission);
  static const EffectTypes silences = {EffectType::Silence, EffectType::SilenceEmpowered};
  IsSilenced = HasEffectOfAnyType(silences);
  effects_.Sort();

  ++EffectsSig;
  if (hasNewEffects_ || !mission.numbers.eliminatesSameEffectUpdates) {
    hasNewEffects_ = false;
    show.UpdateEffects(*this, effectUpdates_++);
  }
  if (wasStunned && !IsStunnedOrAsleep()) show.SetStunned(*this, false);
}

void BattleEntity::ClearEffects(MissionInstance& mission, Show& show, bool allowBuffsToStay) {
  for (CombatEffect* effect : Effects()) {
    const bool isBuff = CombatEffect::getEffectPolarity(effect->type) != EffectPolarity::Negative;
    if (effect->persistent || (allowBuffsToStay && isBuff)) continue;
    effect->duration = 0;
    effect->finished = true;  // removed without further consequences
  }
  EffectsDirty(mission, show);
  SetCurrentHP(HP());  // the maximum may have changed
}

void BattleEntity::ForgetEffects() {
  effects_.Clear();
  queuedEffects_.clear();
  StatsChanged();
}

// --- queries ---

CombatEffect* BattleEntity::getEffectOfType(EffectType type) const {
  if (!effects_.Has(type)) return nullptr;
  return *std::ranges::find(Effects(), type, &CombatEffect::type);
}

bool BattleEntity::IsStunnedOrAsleep() const {
  static const EffectTypes types = {EffectType::Stun, EffectType::StunEmpowered, EffectType::Sleep,
                                    EffectType::SleepEmpowered};
  return HasEffectOfAnyType(types);
}

bool BattleEntity::HasEffectOfPolarity(EffectPolarity polarity) const {
  return std::ranges::any_of(
      Effects(), [=](const CombatEffect* effect) { return CombatEffect::getEffectPolarity(effect->type) == polarity; });
}

}  // namespace corvane
