#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/Geometry.h"

namespace engine {

/// Where a part of a picture stands: where its axes and its origin go.
struct Placing {
  Vec2 right{1, 0}, down{0, 1}, origin;

  constexpr Vec2 operator()(Vec2 p) const { return right * p.x + down * p.y + origin; }
  constexpr Placing operator*(const Placing& part) const {
    return {(*this)(part.right) - origin, (*this)(part.down) - origin, (*this)(part.origin)};
  }
};

/// How a picture follows an outline on a field of 100 x 100, y down.
struct OutlinePen {
  bool fill = true;  ///< of what the outline encloses
  float width = 0;   ///< of a round pen that follows it
  float turn = 0;    ///< degrees, clockwise around the middle of the field
  Placing placing{};
};

/// How much each pixel of a square picture is covered, rows from the top. In the path "M x y" begins a part, "L x y"
/// leads on straight, "Q" and "C" lead on as curves by one or two points before their end, "Z" closes the part, and
/// "O x y r" is a circle. Throws FormatError for anything else.
std::vector<std::uint8_t> DrawOutline(std::string_view path, OutlinePen pen, int pixels);

}  // namespace engine
