#pragma once

#include <cstdint>
#include <string>

#include "gamedata/StatType.h"
#include "protocol/equipment.h"

namespace corvane {

class StatSums;

/// A stat that a piece of equipment or a jewel gives to the hero who wears it.
struct EquipmentStat {
  EquipmentStat() = default;
  EquipmentStat(QxEquipment_StatType type, std::int32_t value);

  QxEquipment_StatType equipmentStatType = QxEquipment_StatType::hpFlat;
  StatType targetStat = StatType::Power;
  float data = 0;    ///< the amount
  bool perc = true;  ///< it is a part of the stat's base value

  void AddStats(StatSums& sums) const;
  std::string getStatText() const;
  bool sameStatTypeAs(const EquipmentStat& other) const { return equipmentStatType == other.equipmentStatType; }
};

}  // namespace corvane
