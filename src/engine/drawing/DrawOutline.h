#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/Geometry.h"

namespace engine {

/// The transformation of a part of a picture.
struct Placing {
  Vec2 right{1, 0}, down{0, 1}, origin;

  constexpr Vec2 operator()(Vec2 p) const { return right * p.x + down * p.y + origin; }
  constexpr Placing operator*(const Placing& part) const {
    return {(*this)(part.right) - origin, (*this)(part.down) - origin, (*this)(part.origin)};
  }
};

/// How to draw an outline on an area of 100 x 100 with y pointing down.
struct OutlinePen {
  bool fill = true;  ///< fill the enclosed area
  float width = 0;   ///< stroke with a round pen of this width
  float turn = 0;    ///< degrees, clockwise around the centre
  Placing placing{};
};

/// Draws a path and returns the coverage of each pixel, with rows from the top. Path syntax: "M x y" starts a part, "L
/// x y" is a line, "Q" and "C" are curves with one or two control points before the end point, "Z" closes the part, and
/// "O x y r" is a circle. Throws FormatError for other texts.
std::vector<std::uint8_t> DrawOutline(std::string_view path, OutlinePen pen, int pixels);

}  // namespace engine
