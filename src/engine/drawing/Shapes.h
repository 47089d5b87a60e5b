#pragma once

#include <string_view>
#include <vector>

#include "engine/drawing/Sprite.h"

namespace engine {

/// Returns a common shape, drawn at this size on first use. Shapes are white and grey, so that they can be tinted. Soft
/// shapes have a limited size and are enlarged when drawn. Throws KeyError for unknown names.
const Texture& Shape(std::string_view name, int pixels);
std::vector<std::string_view> ShapeNames();

/// Returns the shape as a sprite, which is drawn again for each size. "panel", "frame" and "shadow" stretch between
/// their corners. Returns null for unknown names.
SpritePtr ShapeSprite(std::string_view name);

}  // namespace engine
