#pragma once

#include <optional>
#include <string_view>

#include "engine/Geometry.h"

namespace engine {

/// Reads "#" with 3, 4, 6 or 8 hexadecimal digits, or the name of a common colour. Alpha is opaque by default.
std::optional<Color> ColorFromText(std::string_view text);

}  // namespace engine
