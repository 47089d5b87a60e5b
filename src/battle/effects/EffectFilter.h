#pragma once

#include "battle/effects/EffectText.h"

namespace corvane {

/// Selects effects by type and by whether they are buffs or debuffs.
struct EffectFilter {
  bool includePositive = false;
  bool includeNegative = false;
  bool includeVisualEffectsOnly = false;  ///< of the buffs and debuffs, only those with an icon
  EffectText specificEffects;

  void Describe(Fields& f);
  void DescribePolarities(Fields& f);  ///< without the list of types
  bool Has(EffectType type) const;
};

}  // namespace corvane
