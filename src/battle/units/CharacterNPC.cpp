/*
 * Adjusts the base stats of NPCs from game data. applyNPCStatMods picks a row by node level and
 * the columns by the entity's statModStrings, whereas applyNPCStatMods_FromCSVData goes through
 * the mod_ columns of a given row. Both hand each value to applyNPCStatMod_Singular, which writes
 * the new base value.
 */
#include "battle/units/Character.h"
#include "foundation/EnumTable.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"

namespace corvane {

enum class Character::StatModType { MultPercentAdditive, MultPercent, Mult, AddPercent, Add };

void Character::applyNPCStatMod_Singular(StatType stat, float mod, StatModType type) {
  const float base = getBaseValue(stat, true, true);
  // With base 200 and mod 50 the cases give, in order, 300, 100, 10000, 200.5 and 250.
  switch (type) {
    case StatModType::MultPercentAdditive:
      SetStatBaseValue(stat, (mod / 100 + 1) * base);
      break;
    case StatModType::MultPercent:
      SetStatBaseValue(stat, base * mod / 100);
      break;
    case StatModType::Mult:
      SetStatBaseValue(stat, base * mod);
      break;
    case StatModType::AddPercent:
      SetStatBaseValue(stat, mod / 100 + base);
      break;
    case StatModType::Add:
      SetStatBaseValue(stat, base + mod);
      break;
  }
  // Current HP is a separate stat and would keep its old value. It becomes the new HP times
  // HPPercent, so 300 HP at 0.5 gives 150.
  if (stat == StatType::HP)
    SetStatBaseValue(StatType::CurrentHP, getStatValue(StatType::HP) * getStatValue(StatType::HPPercent));
}

void Character::applyNPCStatMods(std::int32_t nodeLevel) {
  struct Column {
    std::string_view name;
    StatType stat;
    StatModType type;
  };
  // The types differ in their neutral value: 0 changes nothing for MultPercentAdditive and
  // AddPercent, but MultPercent needs 100.
  static constexpr Column columns[] = {{"powerPercent", StatType::Power, StatModType::MultPercentAdditive},
                                       {"armorPercent", StatType::Armor, StatModType::MultPercentAdditive},
                                       {"hpPercent", StatType::HP, StatModType::MultPercentAdditive},
                                       {"critPercent", StatType::Crit, StatModType::MultPercent},
                                       {"ampPercent", StatType::Amp, StatModType::MultPercent},
                                       {"dodgePercent", StatType::Dodge, StatModType::MultPercent},
                                       {"speedPercent", StatType::Speed, StatModType::MultPercent},
                                       {"aimFlat", StatType::Aim, StatModType::AddPercent}};

  const GameData& data = GameData::Current();
  // The node level is used directly as a row position, so a value outside the table leaves the
  // stats as they are.
  if (nodeLevel < 0 || static_cast<std::size_t>(nodeLevel) >= data.nodeLevelsData.Size()) return;
  const std::string key = data.nodeLevelsData[static_cast<std::size_t>(nodeLevel)].GetOr("statModKey", "");
  if (key.empty()) return;
  const Row mods = data.npcStatModData.Find(key);
  if (!mods) {
    Logger::Error("Invalid row requested from npc_stat_mods: " + key, Logger::LocalAndRemote);
    return;
  }
  for (const std::string& text : EntityData().statModStrings) {
    if (text.empty()) continue;
    // A string without a dash gets the "med-" prefix: hpPercent reads column med-hpPercent, and a
    // string such as high-hpPercent is used as it is. The part after the first dash selects the
    // stat. It is a view into column, so column must outlive it.
    const std::string column = text.find('-') == text.npos ? "med-" + text : text;
    const std::string_view type = std::string_view(column).substr(column.find('-') + 1);
    if (const auto found = std::ranges::find(columns, type, &Column::name); found != std::end(columns))
      applyNPCStatMod_Singular(found->stat, mods.GetOr(column, 0.0f), found->type);
    else
      Logger::Error("nonexistent modType " + std::string(type));
  }
}

void Character::applyNPCStatMods_FromCSVData(const Row& row) {
  for (const auto& [stat, name] : statTypeNames)
    if (const std::string column = "mod_" + LowerCase(name); row.Has(column))
      applyNPCStatMod_Singular(stat, row.GetOr(column, 1.0f),
                               stat == StatType::DamageLimit ? StatModType::Add : StatModType::Mult);
}

bool Character::meetsOrExceedsTemplate(const Character& other) const {
  // Stars outrank level: 4 stars at level 1 exceed 3 stars at level 40. Level decides only between
  // equal stars.
  if (BaseXMLName != other.BaseXMLName || Stars < other.Stars) return false;
  if (Stars == other.Stars && Level() < other.Level()) return false;
  return IsAscended || !other.IsAscended;
}

}  // namespace corvane
