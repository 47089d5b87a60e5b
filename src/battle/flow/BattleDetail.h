/*
 * Describes one entry of the battle statistics and gives its types the names used for storage.
 */
#pragma once

#include <cstdint>
#include <string_view>
#include <utility>

namespace corvane {

class BattleEntity;

/// An entry for the battle statistics.
struct BattleDetail {
  enum class Type : std::int32_t {
    DamageDone,
    DamageTaken,
    DamagePrevented,
    BuffsGiven,
    DebuffsGiven,
    EffectiveHealing,
    Healing,
    OverallContribution
  };
  Type type = Type::DamageDone;
  std::int64_t amount = 0;
  BattleEntity* affector = nullptr;  ///< unit that it counts for
  BattleEntity* affectee = nullptr;
  // Owns no text, so the string behind it must outlive the entry.
  std::string_view note;  ///< cause
};

// These names are the keys in the stored JSON, for writing and reading. After renaming one, counts
// saved under the old name are skipped.
constexpr std::pair<BattleDetail::Type, std::string_view> battleDetailNames[] = {
    {BattleDetail::Type::DamageDone, "DamageDone"},
    {BattleDetail::Type::DamageTaken, "DamageTaken"},
    {BattleDetail::Type::DamagePrevented, "DamagePrevented"},
    {BattleDetail::Type::BuffsGiven, "BuffsGiven"},
    {BattleDetail::Type::DebuffsGiven, "DebuffsGiven"},
    {BattleDetail::Type::EffectiveHealing, "EffectiveHealing"},
    {BattleDetail::Type::Healing, "Healing"},
    {BattleDetail::Type::OverallContribution, "OverallContribution"}};

}  // namespace corvane
