#pragma once

#include <array>

#include "gamedata/StatType.h"

namespace corvane {

/// What all sources together give to the stats of a unit. Each source adds to them once, when they are put together:
///
///   value = (base + add + share * base) * (1 + mult)
class StatSums {
 public:
  struct Sum {
    float add = 0;
    float share = 0;  ///< of the base value
    float mult = 0;
  };
  constexpr Sum& operator[](StatType stat) { return sums_[static_cast<std::size_t>(stat)]; }
  constexpr const Sum& operator[](StatType stat) const { return sums_[static_cast<std::size_t>(stat)]; }

  /// A part of the base, or, for a stat that is a percentage itself, so much.
  constexpr void AddPart(StatType stat, float part) {
    (isStatPercentage(stat) ? (*this)[stat].add : (*this)[stat].share) += part;
  }

 private:
  std::array<Sum, std::size(statTypeNames)> sums_{};
};

}  // namespace corvane
