/*
 * Comparators that put the player's best items first in a sorted list. They build tuples that
 * compare from left to right, where the smaller one comes first; stars, rarity and level are
 * negated so that higher values win. EquipmentList_SortByBest::Key() also ranks artifacts, once
 * their archetypes have been compared.
 */
#pragma once

#include <array>
#include <memory>
#include <string>
#include <tuple>

#include "account/items/Equipment.h"
#include "account/items/Jewel.h"

namespace corvane {

// The order of the player's items in lists: `std::ranges::sort(pieces, EquipmentList_SortByBest())`.

struct EquipmentList_SortByBest {
  using Piece = std::shared_ptr<Equipment>;
  bool operator()(const Piece& a, const Piece& b) const {
    const auto left = Key(*a), right = Key(*b);
    // The ID breaks ties, so that equal pieces keep the same order each time the list is sorted.
    return left != right ? left < right : a->uniqueID.ToString() < b->uniqueID.ToString();
  }

  /// Sorts by slot (crown, weapon, helm, chest, gloves, boots, ring), then by quality.
  static std::tuple<int, int, int, int> Key(const Equipment& piece) {
    // Indexed by the slot's number, lower ranks first: slot 7 has rank 0 and leads, while slot 0
    // and numbers past the end get 99 and go last.
    constexpr std::array ranks{99, 2, 3, 5, 1, 6, 4, 0};
    const auto slot = static_cast<std::size_t>(piece.slot);
    return {slot < ranks.size() ? ranks[slot] : ranks[0], -piece.stars, -static_cast<int>(piece.rarity), -piece.level};
  }
};

/// Artifacts for `archetype` come first. Without an archetype they are grouped by family.
struct ArtifactList_SortByBest {
  std::string archetype;
  using Piece = std::shared_ptr<Equipment>;
  bool operator()(const Piece& a, const Piece& b) const {
    const std::string left = a->GetRequiredArchetype(), right = b->GetRequiredArchetype();
    // Descending, so pieces with an empty archetype come after the others.
    if (archetype.empty() && left != right) return left > right;
    const bool isFirst = !archetype.empty() && left == archetype, isSecond = !archetype.empty() && right == archetype;
    return isFirst != isSecond ? isFirst : EquipmentList_SortByBest::Key(*a) < EquipmentList_SortByBest::Key(*b);
  }
};

struct JewelList_SortByBest {
  bool operator()(const std::shared_ptr<Jewel>& a, const std::shared_ptr<Jewel>& b) const { return Key(*a) < Key(*b); }

 private:
  static std::tuple<int, int, int, bool> Key(const Jewel& jewel) {
    using enum QxEquipment_JewelType;
    constexpr std::array order{Amp, HP, Armor, Power, Crit, Speed, AimDodge, Ability};
    // A type missing from `order` gets rank 8, after the listed ones.
    const auto rank = std::ranges::find(order, jewel.jewelType) - order.begin();
    // false sorts before true, so percentages come second when the rest is equal.
    return {static_cast<int>(rank), -jewel.stars, -jewel.level, GivesPercent(jewel.primaryStat.equipmentStatType)};
  }
  static bool GivesPercent(QxEquipment_StatType type) {
    using enum QxEquipment_StatType;
    constexpr std::array percent{powerPercent, armorPercent, hpPercent,    critPercent,
                                 ampPercent,   aimPercent,   dodgePercent, speedPercent};
    return std::ranges::count(percent, type) > 0;
  }
};

}  // namespace corvane
