#pragma once

#include <memory>
#include <string>

#include "protocol/equipment.h"

namespace corvane {

class Ability;
class BattleEntity;
class StatSums;

/// The bonus of a complete equipment set: stats, and for some sets a passive ability.
class EnhancementBonus {
 public:
  /// Reports unknown sets and returns null.
  static std::shared_ptr<EnhancementBonus> factory(QxEquipment_SetType set, BattleEntity& owner);

  const QxEquipment_SetType setType;
  std::shared_ptr<Ability> passive;  ///< null for most sets

  void AddStats(StatSums& sums) const;
  std::string getDesc() const { return DescriptionOf(setType); }
  static std::string DescriptionOf(QxEquipment_SetType set);

 private:
  explicit EnhancementBonus(QxEquipment_SetType set) : setType(set) {}
};

}  // namespace corvane
