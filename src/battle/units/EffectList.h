#pragma once

#include <span>
#include <vector>

#include "battle/Hooks.h"
#include "battle/effects/EffectType.h"

namespace corvane {

class CombatEffect;

/// The effects that lie on a unit. They belong to the battle's memory. While they are called, others may come and go.
class EffectList {
 public:
  std::span<CombatEffect* const> All() const { return effects_; }
  bool Has(EffectType type) const { return types_.Has(type); }
  bool HasAnyOf(const EffectTypes& types) const { return types_.HasAnyOf(types); }
  bool Answers(Hook hook) const { return hooks_.Has(hook); }

  void Append(CombatEffect& effect);
  void Remove(const CombatEffect& effect);
  void Clear();
  /// Higher priorities first, then by type, else as they came. Waits until no walk is under way.
  void Sort();

  /// While locked, no effect is ended.
  bool IsLocked() const { return isLocked_; }
  void Unlock() { isLocked_ = false; }

  /// Goes through the list and locks it: no effect is left out and none comes twice. The end of any walk unlocks it,
  /// also for those around it.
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
  Walk* walk_ = nullptr;  // the innermost
  bool isLocked_ = false;
  bool isUnsorted_ = false;
};

}  // namespace corvane
