#include "battle/effects/CombatEffect.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/BattleEntity.h"

namespace corvane {

// --- walks ---

BattleEntity::EffectWalk::EffectWalk(BattleEntity& unit) : unit_(unit), outer_(unit.walk_) {
  unit.walk_ = this;
  unit.effectsLocked_ = true;
}

BattleEntity::EffectWalk::~EffectWalk() {
  unit_.walk_ = outer_;
  unit_.effectsLocked_ = false;
  if (unit_.isUnsorted_) unit_.SortEffects();
}

CombatEffect* BattleEntity::EffectWalk::Next() {
  return next_ < unit_.effects_.size() ? unit_.effects_[next_++] : nullptr;
}

CombatEffect* BattleEntity::EffectWalk::Next(Hook hook) {
  CombatEffect* effect = Next();
  while (effect && !effect->hooks.Has(hook)) effect = Next();
  return effect;
}

void BattleEntity::EffectWalk::Removed(std::size_t position) {
  if (position < next_) --next_;
  if (outer_) outer_->Removed(position);
}

// --- the list ---

bool BattleEntity::addEffect(MissionInstance& mission, BattleEntity* attacker, CombatEffect& effect, Show& show,
                             AttackRecord* record) {
  bool isAllowed = true;
  {
    EffectWalk walk(*this);
    while (CombatEffect* present = isAllowed ? walk.Next() : nullptr)
      isAllowed = present->allowEffect(mission, effect, show);
  }
  UnlockEffects(mission, show);
  if (!isAllowed) return false;

  if (effect.duration >= 1) {
    static const EffectTypes toleratesOthers = {EffectType::Evasion, EffectType::EvasionEmpowered, EffectType::Immunity,
                                                EffectType::Cursed, EffectType::CursedEmpowered};
    if (!toleratesOthers.Has(effect.type)) {
      EffectWalk walk(*this);
      while (CombatEffect* present = walk.Next())
        if (!effect.allowEffect(mission, *present, show)) present->duration = 0;
    }
    AppendEffect(effect);
    EffectsChanged(mission);
  }
  mission.reportEffect(attacker, *this, effect, show, record);
  EffectsDirty(mission, show);
  return true;
}

void BattleEntity::AppendEffect(CombatEffect& effect) {
  effects_.push_back(&effect);
  held_.Add(effect.type);
  effectHooks_ |= effect.hooks;
  hasNewEffects_ = true;
  StatsChanged();
}

void BattleEntity::QueueAddEffect(CombatEffect& effect) { queuedEffects_.push_back(&effect); }

void BattleEntity::RemoveEffect(const CombatEffect& effect) {
  const auto found = std::ranges::find(effects_, &effect);
  if (found == effects_.end()) return;  // its end has led to another look through the list
  if (walk_) walk_->Removed(static_cast<std::size_t>(found - effects_.begin()));
  effects_.erase(found);
  hasNewEffects_ = true;
}

void BattleEntity::EffectsChanged(MissionInstance& mission) {
  held_ = {};
  effectHooks_ = {};
  for (const CombatEffect* effect : effects_) {
    held_.Add(effect->type);
    effectHooks_ |= effect->hooks;
  }
  StatsChanged();

  // What it has put on others counts for nothing while it does not remember.
  if (hasAmnesia_ == hasEffectOfType(EffectType::Amnesia)) return;
  hasAmnesia_ = !hasAmnesia_;
  for (BattleEntity* unit : mission.allCharacters) unit->StatsChanged();
}

void BattleEntity::EffectsDirty(MissionInstance& mission, Show& show) {
  isDirty_ = false;
  const bool wasStunned = IsStunnedOrAsleep();
  for (std::size_t i = 0; i < effects_.size();) {
    CombatEffect& effect = *effects_[i];
    if (effect.duration >= 1) {
      ++i;
    } else if (effectsLocked_) {
      isDirty_ = true;
      ++i;
    } else {
      if (!effect.finished) effect.finish(mission, show, nullptr, true);
      RemoveEffect(effect);
      i = 0;  // its end may have changed anything
    }
  }
  EffectsChanged(mission);
  static const EffectTypes silences = {EffectType::Silence, EffectType::SilenceEmpowered};
  IsSilenced = HasEffectOfAnyType(silences);
  SortEffects();

  ++EffectsSig;
  if (hasNewEffects_ || !mission.numbers.eliminatesSameEffectUpdates) {
    hasNewEffects_ = false;
    show.UpdateEffects(*this, effectUpdates_++);
  }
  if (wasStunned && !IsStunnedOrAsleep()) show.SetStunned(*this, false);
}

/// Higher priorities first, then by type; else as they came.
void BattleEntity::SortEffects() {
  isUnsorted_ = walk_ != nullptr;
  if (walk_) return;  // it would lose its place
  const auto comesBefore = [](const CombatEffect* a, const CombatEffect* b) {
    return a->priority != b->priority ? a->priority > b->priority : a->type < b->type;
  };
  for (auto end = effects_.begin(); end != effects_.end(); ++end)
    std::rotate(std::upper_bound(effects_.begin(), end, *end, comesBefore), end, end + 1);
}

void BattleEntity::ClearEffects(MissionInstance& mission, Show& show, bool allowBuffsToStay) {
  const std::vector<CombatEffect*> present = effects_;
  for (const CombatEffect* effect : present)
    if (!effect->persistent &&
        !(allowBuffsToStay && CombatEffect::getEffectPolarity(effect->type) != EffectPolarity::Negative))
      RemoveEffect(*effect);
  EffectsDirty(mission, show);
}

void BattleEntity::ForgetEffects() {
  effects_.clear();
  queuedEffects_.clear();
  held_ = {};
  effectHooks_ = {};
  StatsChanged();
}

// --- questions ---

CombatEffect* BattleEntity::getEffectOfType(EffectType type) const {
  if (!held_.Has(type)) return nullptr;
  const auto found = std::ranges::find(effects_, type, &CombatEffect::type);
  return found == effects_.end() ? nullptr : *found;
}

bool BattleEntity::IsStunnedOrAsleep() const {
  static const EffectTypes types = {EffectType::Stun, EffectType::StunEmpowered, EffectType::Sleep,
                                    EffectType::SleepEmpowered};
  return HasEffectOfAnyType(types);
}

bool BattleEntity::HasEffectOfPolarity(EffectPolarity polarity) const {
  return std::ranges::any_of(
      effects_, [=](const CombatEffect* effect) { return CombatEffect::getEffectPolarity(effect->type) == polarity; });
}

}  // namespace corvane
