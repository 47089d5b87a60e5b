#pragma once

#include <cstdint>
#include <string_view>

#include "engine/drawing/DrawList.h"

namespace engine {

/// A letter at a certain size and its place in a texture. It is sharp if its upper left corner is drawn at a whole
/// pixel.
struct Glyph {
  const Texture* texture = nullptr;  ///< null for blanks
  Rect uv;
  Vec2 offset;  ///< from the pen on the base line to the upper left corner; y points up
  Vec2 size;
  float advance = 0;
};

/// Draws letters on first use and keeps them. Animated texts should therefore scale their triangles instead of the font
/// size. Missing characters come from other fonts of the system.
class Font {
 public:
  /// Knows "regular", "bold" and "title". Other names give "regular". Throws Error if the system lacks the font.
  static Font& Named(std::string_view name);
  virtual ~Font() = default;

  /// `pixels` is the size on the display, not in canvas units.
  virtual const Glyph& Get(char32_t letter, int pixels) = 0;
  virtual float Kerning(char32_t left, char32_t right, int pixels) = 0;
  virtual float Ascent(int pixels) = 0;
  virtual float LineHeight(int pixels) = 0;
};

}  // namespace engine
