#pragma once

#include <cstdint>
#include <string>

#include "gamedata/StatType.h"
#include "protocol/equipment.h"

namespace corvane {

class StatSums;

/// A stat bonus of a piece of equipment or a jewel.
struct EquipmentStat {
  EquipmentStat() = default;
  EquipmentStat(QxEquipment_StatType type, std::int32_t value);

  QxEquipment_StatType equipmentStatType = QxEquipment_StatType::hpFlat;
  StatType targetStat = StatType::Power;
  float data = 0;    ///< amount
  bool perc = true;  ///< true if the amount is a fraction of the base value

  void AddStats(StatSums& sums) const;
  std::string getStatText() const;
  bool sameStatTypeAs(const EquipmentStat& other) const { return equipmentStatType == other.equipmentStatType; }
};

}  // namespace corvane
