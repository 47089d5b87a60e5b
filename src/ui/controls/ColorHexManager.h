#pragma once

#include <string_view>

#include "engine/Geometry.h"
#include "gamedata/ElementType.h"

namespace corvane {

/// Finds colours that the game data defines by key.
class ColorHexManager {
 public:
  /// Returns a transparent colour if the table has none.
  static engine::Color ColorFromElement(ElementType element);
  static engine::Color ColorFromElement(std::string_view element);
};

}  // namespace corvane
