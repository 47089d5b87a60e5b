/*
 * Turns a stat type and a whole number into a bonus that can be added to a unit's sums or shown as
 * text. The constructor finds the type in a table, which gives the target stat and tells whether
 * the number is a percentage. Adding and formatting both rely on that result.
 */
#include "account/items/EquipmentStat.h"

#include "account/items/ItemTexts.h"
#include "battle/units/StatSums.h"

namespace corvane {
namespace {

using Type = QxEquipment_StatType;

struct Target {
  Type type;
  StatType stat;
  bool perc = true;
};
constexpr Target targets[] = {
    {Type::powerFlat, StatType::Power, false}, {Type::powerPercent, StatType::Power},
    {Type::armorFlat, StatType::Armor, false}, {Type::armorPercent, StatType::Armor},
    {Type::hpFlat, StatType::HP, false},       {Type::hpPercent, StatType::HP},
    {Type::speedFlat, StatType::Speed, false}, {Type::speedPercent, StatType::Speed},
    {Type::critPercent, StatType::Crit},       {Type::ampPercent, StatType::Amp},
    {Type::aimPercent, StatType::Aim},         {Type::dodgePercent, StatType::Dodge},
};

}  // namespace

EquipmentStat::EquipmentStat(QxEquipment_StatType type, std::int32_t value) : equipmentStatType(type) {
  for (const Target& target : targets) {
    if (target.type != type) continue;
    targetStat = target.stat;
    perc = target.perc;
  }
  // Percentages are kept as fractions: 15 becomes 0.15 for powerPercent but stays 15 for
  // powerFlat. A type without a row in the table keeps the header's defaults, a percentage of
  // Power.
  data = perc ? static_cast<float>(value) / 100 : static_cast<float>(value);
}

void EquipmentStat::AddStats(StatSums& sums) const {
  if (perc)
    sums.AddPart(targetStat, data);
  else
    sums[targetStat].add += data;
}

std::string EquipmentStat::getStatText() const {
  return Localized(perc ? "equipment_bonus_percent_amount" : "equipment_bonus_amount", {data});
}

}  // namespace corvane
