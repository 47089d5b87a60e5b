#pragma once

#include <algorithm>

namespace corvane {

/// `std::clamp` for bounds that may have crossed, as those of an empty list do: then the lower one holds.
template <class T>
constexpr T Clamped(T value, T low, T high) {
  return std::max(low, std::min(value, high));
}

}  // namespace corvane
