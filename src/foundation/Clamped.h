#pragma once

#include <algorithm>

namespace corvane {

/// Like `std::clamp`, but the lower bound wins if the bounds cross, for example those of an empty list.
template <class T>
constexpr T Clamped(T value, T low, T high) {
  return std::max(low, std::min(value, high));
}

}  // namespace corvane
