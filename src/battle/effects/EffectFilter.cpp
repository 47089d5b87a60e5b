/*
 * Decides whether a type of effect counts for a rule, by a list of types and by flags for buffs
 * and debuffs.
 */
#include "battle/effects/EffectFilter.h"

#include "battle/effects/CombatEffect.h"

namespace corvane {

void EffectFilter::Describe(Fields& f) {
  DescribePolarities(f);
  DescribeText(f, {"specific_effects", "specificEffects"}, specificEffects);
}

void EffectFilter::DescribePolarities(Fields& f) {
  f({"include_positive_effects", "includePositive"}, includePositive);
  f({"include_negative_effects", "includeNegative"}, includeNegative);
  f({"include_visual_effects_only", "includeVisualEffectsOnly"}, includeVisualEffectsOnly);
}

bool EffectFilter::Has(EffectType type) const {
  // Listed types pass whatever the flags say, even neutral ones or those without an icon. With an
  // empty list and both polarity flags off, nothing passes.
  if (specificEffects.TypeSet().Has(type)) return true;
  if (includeVisualEffectsOnly && !CombatEffect::isVisualEffect(type)) return false;
  const EffectPolarity polarity = CombatEffect::getEffectPolarity(type);
  return (includePositive && polarity == EffectPolarity::Positive) ||
         (includeNegative && polarity == EffectPolarity::Negative);
}

}  // namespace corvane
