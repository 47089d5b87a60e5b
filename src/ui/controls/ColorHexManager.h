#pragma once

#include <string_view>

#include "engine/Geometry.h"
#include "gamedata/ElementType.h"

namespace corvane {

/// Colours that the game data names by keys.
class ColorHexManager {
 public:
  /// Transparent when the table has none.
  static engine::Color ColorFromElement(ElementType element);
  static engine::Color ColorFromElement(std::string_view element);
};

}  // namespace corvane
