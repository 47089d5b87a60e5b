#pragma once

#include <memory>
#include <string>

#include "protocol/equipment.h"

namespace corvane {

class Ability;
class BattleEntity;
class StatSums;

/// What wearing a full set of equipment gives: stats, and with some sets an ability that works by itself.
class EnhancementBonus {
 public:
  /// Null for a set that there is not, which is reported.
  static std::shared_ptr<EnhancementBonus> factory(QxEquipment_SetType set, BattleEntity& owner);

  const QxEquipment_SetType setType;
  std::shared_ptr<Ability> passive;  ///< null with most sets

  void AddStats(StatSums& sums) const;
  std::string getDesc() const { return DescriptionOf(setType); }
  static std::string DescriptionOf(QxEquipment_SetType set);

 private:
  explicit EnhancementBonus(QxEquipment_SetType set) : setType(set) {}
};

}  // namespace corvane
