#pragma once

#include <array>

#include "gamedata/StatType.h"

namespace corvane {

/// The sums of all bonuses to a unit's stats. Each source adds to them once:
///
///   value = (base + add + share * base) * (1 + mult)
class StatSums {
 public:
  struct Sum {
    float add = 0;
    float share = 0;  ///< fraction of the base value
    float mult = 0;
  };
  constexpr Sum& operator[](StatType stat) { return sums_[static_cast<std::size_t>(stat)]; }
  constexpr const Sum& operator[](StatType stat) const { return sums_[static_cast<std::size_t>(stat)]; }

  /// Adds a fraction of the base, or an amount for stats in percent.
  constexpr void AddPart(StatType stat, float part) {
    (isStatPercentage(stat) ? (*this)[stat].add : (*this)[stat].share) += part;
  }

 private:
  std::array<Sum, std::size(statTypeNames)> sums_{};
};

}  // namespace corvane
