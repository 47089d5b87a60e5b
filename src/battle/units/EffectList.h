#pragma once

#include <span>
#include <vector>

#include "battle/Hooks.h"
#include "battle/effects/EffectType.h"

namespace corvane {

class CombatEffect;

/// The effects on a unit, which the battle's memory owns. Effects may be added and removed while others are called.
class EffectList {
 public:
  std::span<CombatEffect* const> All() const { return effects_; }
  bool Has(EffectType type) const { return types_.Has(type); }
  bool HasAnyOf(const EffectTypes& types) const { return types_.HasAnyOf(types); }
  bool Answers(Hook hook) const { return hooks_.Has(hook); }

  void Append(CombatEffect& effect);
  void Remove(const CombatEffect& effect);
  void Clear();
  /// Sorts by priority, then by type. Equal ones keep their order. Waits until no loop is running.
  void Sort();

  /// No effect ends while the list is locked.
  bool IsLocked() const { return isLocked_; }
  void Unlock() { isLocked_ = false; }

  /// Iterates over the list and locks it. Visits each effect exactly once. The end of any loop unlocks the list, even
  /// inside another one.
  class Walk {
   public:
    explicit Walk(EffectList& list);
    ~Walk();
    Walk(const Walk&) = delete;
    CombatEffect* Next();  ///< null at the end
    CombatEffect* Next(Hook hook);

   private:
    friend EffectList;
    EffectList& list_;
    Walk* const outer_;
    std::size_t next_ = 0;
  };

 private:
  std::vector<CombatEffect*> effects_;
  EffectTypes types_;
  Hooks hooks_;
  Walk* walk_ = nullptr;  // innermost loop
  bool isLocked_ = false;
  bool isUnsorted_ = false;
};

}  // namespace corvane
