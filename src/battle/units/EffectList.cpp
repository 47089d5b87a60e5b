/*
 * Keeps a unit's effects in order, together with the combined types and hooks that answer the
 * quick queries. Running walks form a stack through outer_; Remove corrects their positions and
 * Sort waits for them.
 */
#include "battle/units/EffectList.h"

#include "battle/effects/CombatEffect.h"

namespace corvane {

void EffectList::Append(CombatEffect& effect) {
  effects_.push_back(&effect);
  types_.Add(effect.type);
  hooks_ |= effect.hooks;
}

void EffectList::Remove(const CombatEffect& effect) {
  const auto found = std::ranges::find(effects_, &effect);
  if (found == effects_.end()) return;
  // Walks already past the effect step back by one: at next_ 3, removing index 1 gives 2, so no
  // effect is skipped. This must precede erase, which invalidates found.
  for (Walk* walk = walk_; walk; walk = walk->outer_)
    if (found < effects_.begin() + static_cast<std::ptrdiff_t>(walk->next_)) --walk->next_;
  effects_.erase(found);

  // Other effects may share the removed type or hooks, so both are rebuilt from what is left.
  types_ = {};
  hooks_ = {};
  for (const CombatEffect* left : effects_) {
    types_.Add(left->type);
    hooks_ |= left->hooks;
  }
}

void EffectList::Clear() {
  while (!effects_.empty()) Remove(*effects_.back());
}

void EffectList::Sort() {
  isUnsorted_ = walk_ != nullptr;
  if (walk_) return;
  const auto comesBefore = [](const CombatEffect* a, const CombatEffect* b) {
    return a->priority != b->priority ? a->priority > b->priority : a->type < b->type;
  };
  // A stable insertion sort: upper_bound places each effect behind its equals.
  for (auto end = effects_.begin(); end != effects_.end(); ++end)
    std::rotate(std::upper_bound(effects_.begin(), end, *end, comesBefore), end, end + 1);
}

EffectList::Walk::Walk(EffectList& list) : list_(list), outer_(list.walk_) {
  list.walk_ = this;
  list.isLocked_ = true;
}

EffectList::Walk::~Walk() {
  // Must come before Sort, which would otherwise still see this walk and wait. Inside an outer
  // walk it keeps waiting.
  list_.walk_ = outer_;
  list_.isLocked_ = false;
  if (list_.isUnsorted_) list_.Sort();
}

CombatEffect* EffectList::Walk::Next() { return next_ < list_.effects_.size() ? list_.effects_[next_++] : nullptr; }

CombatEffect* EffectList::Walk::Next(Hook hook) {
  CombatEffect* effect = Next();
  while (effect && !effect->hooks.Has(hook)) effect = Next();
  return effect;
}

}  // namespace corvane
