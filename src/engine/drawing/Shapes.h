#pragma once

#include <string_view>
#include <vector>

#include "engine/drawing/Sprite.h"

namespace engine {

/// A picture that many screens need, drawn for exactly that many pixels a side when first asked for, and kept. Shapes
/// are white with grey shades, to be tinted. Those with soft edges are never large, and get enlarged. An unknown name
/// throws KeyError.
const Texture& Shape(std::string_view name, int pixels);
std::vector<std::string_view> ShapeNames();

/// The same as a sprite, which is drawn anew for each size. "panel", "frame" and "shadow" stretch between their
/// corners. Null when there is no such shape.
SpritePtr ShapeSprite(std::string_view name);

}  // namespace engine
