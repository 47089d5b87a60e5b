/*
 * Builds the attribute table from the combat_effects rows, finding each type by its definition
 * name and storing its record at the type's slot. Problems are collected as texts instead of
 * stopping the load, and a type without a row keeps the default attributes.
 */
#include "battle/effects/EffectTypeAttribute.h"

#include "foundation/EnumTable.h"
#include "gamedata/GameData.h"

namespace corvane {

EffectTypeAttributes::EffectTypeAttributes(const GameData& data) {
  for (const auto& [type, name] : effectTypeNames) {
    // Skipped before the lookup, so that a table without a row for None reports no fault.
    if (type == EffectType::None) continue;
    const Row row = data.combatEffectsData.Find(name);
    if (!row) {
      faults_.push_back("Combat effect type " + std::string(name) + " is missing its EffectTypeAttribute data!");
      continue;
    }
    EffectTypeAttribute& record = records_[SlotOf(type)];
    // An unknown polarity is reported and leaves the record Neutral, while the other columns are
    // still read.
    const std::string polarity = row.GetOr("effectPolarity", "");
    if (const auto member = FindEnum(polarity, effectPolarityNames))
      record.effectPolarity = *member;
    else
      faults_.push_back("combat_effects: '" + std::string(name) + "' has the polarity '" + polarity + "'.");
    row.Read("enabled", record.enabled);
    row.Read("priority", record.priority);
    row.Read("curseable", record.curseable);
    row.Read("transferable", record.transferable);
    row.Read("spreadable", record.spreadable);
    row.Read("purgeable", record.purgeable);
    row.Read("evadable", record.evadable);
    row.Read("hasCritEffect", record.hasCritEffect);
    row.Read("critBonus", record.critBonus);
    row.Read("iconPath", record.iconPath);
    row.Read("iconEffect", record.iconEffect);
    row.Read("nameStringID", record.nameStringID);
    row.Read("displayCategory", record.displayCategory);
    row.Read("descStringID", record.descStringID);
    // Must follow the reads above, as it needs both columns.
    if (record.enabled && !record.iconPath.empty()) allActiveEffects_.push_back(type);
  }
}

}  // namespace corvane
