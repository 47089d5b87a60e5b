#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace engine {

/// How a picture follows an outline on a field of 100 x 100, y down.
struct OutlinePen {
  bool fill = true;  ///< of what the outline encloses
  float width = 0;   ///< of a round pen that follows it
  float turn = 0;    ///< degrees, clockwise around the middle of the field
};

/// How much each pixel of a square picture is covered, rows from the top. In the path "M x y" begins a part, "L x y"
/// leads on straight, "Q" and "C" lead on as curves by one or two points before their end, "Z" closes the part, and
/// "O x y r" is a circle. Throws FormatError for anything else.
std::vector<std::uint8_t> DrawOutline(std::string_view path, OutlinePen pen, int pixels);

}  // namespace engine
