#pragma once

#include "battle/effects/EffectText.h"

namespace corvane {

/// Which effects a rule counts: those it lists, and with them the good or the bad ones.
struct EffectFilter {
  bool includePositive = false;
  bool includeNegative = false;
  bool includeVisualEffectsOnly = false;  ///< of the good and the bad ones only those with an icon
  EffectText specificEffects;

  void Describe(Fields& f);
  void DescribePolarities(Fields& f);  ///< without the list
  bool Has(EffectType type) const;
};

}  // namespace corvane
