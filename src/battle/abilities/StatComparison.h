#pragma once

#include "battle/abilities/TargetChar.h"
#include "battle/abilities/Targetting.h"
#include "gamedata/StatType.h"

namespace corvane {

class BattleEntity;

/// A stat against a number or another stat. Whose they are is for the rule to find out.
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
  /// The other unit is only needed without a number.
  bool Holds(const BattleEntity& unit, const BattleEntity* other) const;
};

}  // namespace corvane
