#pragma once

#include <array>
#include <cstdint>

#include "account/items/Equipment.h"

namespace corvane {

/// A sort order for lists of equipment:
///
///   std::ranges::stable_sort(pieces, EquipmentSorter{EquipmentSorter::SortBySet});
struct EquipmentSorter {
  enum Style : std::int32_t { SortByStars, SortByLevel, SortBySet, SortByStat };

  Style style = SortByStars;
  std::int32_t dir = 1;  ///< -1 reverses the order

  /// Returns a negative number if x comes first, and 0 if the order does not distinguish them.
  std::int32_t Compare(const Equipment& x, const Equipment& y) const {
    const auto order = Keys(x) <=> Keys(y);
    return order < 0 ? -dir : order > 0 ? dir : 0;
  }
  template <class Piece>
  bool operator()(const Piece& x, const Piece& y) const {
    return Compare(*x, *y) < 0;
  }

 private:
  std::array<std::int32_t, 3> Keys(const Equipment& piece) const {
    const auto set = static_cast<std::int32_t>(piece.setType);
    switch (style) {
      case SortByLevel:
        return {-piece.level, -piece.stars, set};
      case SortBySet:
        return {set, -piece.stars, -piece.level};
      case SortByStat:
        return {static_cast<std::int32_t>(piece.primaryStat.equipmentStatType), -piece.stars, -piece.level};
      default:
        return {-piece.stars, -piece.level, set};
    }
  }
};

}  // namespace corvane
