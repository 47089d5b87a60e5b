/*
 * Loads a stat comparison from its fields and evaluates it: a scaled stat of one unit against a
 * number or a scaled stat of a second unit. Holds reads neither targetChar nor thresholdChar, so
 * its caller has to pass the matching units.
 */
#include "battle/abilities/StatComparison.h"

#include "battle/units/BattleEntity.h"

namespace corvane {

void StatComparison::Describe(Fields& f) {
  DescribeTargetChar(f, {"target_char", "targetChar"}, targetChar);
  f({"target_stat", "targetStat"}, targetStat);
  f({"target_scale", "targetScalingFactor"}, targetScalingFactor);
  f({"threshold_compare", "thresholdCompare"}, thresholdCompare);
  f({"abs", "absoluteValue"}, absoluteValue);
  DescribeTargetChar(f, {"threshold_char", "thresholdChar"}, thresholdChar);
  f({"threshold_stat", "thresholdStat"}, thresholdStat);
  f({"threshold_scale", "thresholdScalingFactor"}, thresholdScalingFactor);
}

bool StatComparison::Holds(const BattleEntity& unit, const BattleEntity* other) const {
  // A number is taken unscaled; otherwise `other` is dereferenced and must not be null.
  const float threshold = IsWithNumber() ? absoluteValue : other->getStatValue(thresholdStat) * thresholdScalingFactor;
  return DoCompare(thresholdCompare, unit.getStatValue(targetStat) * targetScalingFactor, threshold);
}

}  // namespace corvane
