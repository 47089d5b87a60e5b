#pragma once

#include "battle/abilities/TargetChar.h"
#include "battle/abilities/Targetting.h"
#include "gamedata/StatType.h"

namespace corvane {

class BattleEntity;

/// Compares a stat with a number or another stat. The rule decides which units are compared.
struct StatComparison {
  static constexpr float noAbsoluteValue = -1000000;

  TargetChar targetChar = TargetChar::Target;
  StatType targetStat = StatType::None;
  float targetScalingFactor = 1;
  Compare thresholdCompare = Compare::LessThanOrEqual;
  float absoluteValue = noAbsoluteValue;
  TargetChar thresholdChar = TargetChar::Target;
  StatType thresholdStat = StatType::None;
  float thresholdScalingFactor = 1;

  void Describe(Fields& f);
  bool IsWithNumber() const { return absoluteValue != noAbsoluteValue; }
  /// `other` may be null if the comparison uses a number.
  bool Holds(const BattleEntity& unit, const BattleEntity* other) const;
};

}  // namespace corvane
