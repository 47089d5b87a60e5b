#pragma once

#include <optional>
#include <string_view>

#include "engine/Geometry.h"

namespace engine {

/// "#" with 3, 4, 6 or 8 hexadecimal digits (opaque when alpha is not given), or the name of a common colour.
std::optional<Color> ColorFromText(std::string_view text);

}  // namespace engine
