#pragma once

#include <cstdint>
#include <string_view>

#include "engine/drawing/DrawList.h"

namespace engine {

/// One letter drawn at one size, and where it lies in its texture. It is crisp when the top left corner of its picture
/// goes to a whole pixel.
struct Glyph {
  const Texture* texture = nullptr;  ///< null for blanks
  Rect uv;
  Vec2 offset;  ///< from the pen on the base line to the top left corner of the picture; y up
  Vec2 size;
  float advance = 0;
};

/// Letters drawn when first asked for, and kept: a text that grows smoothly should grow its triangles, not its size.
/// A letter that the font lacks comes from another one of the system, so that every script shows.
class Font {
 public:
  /// "regular", "bold" and "title"; another name gives "regular". Throws Error when the system lacks the font.
  static Font& Named(std::string_view name);
  virtual ~Font() = default;

  /// Sizes are in pixels of the display; who lays out in canvas units asks for the size that will be drawn.
  virtual const Glyph& Get(char32_t letter, int pixels) = 0;
  virtual float Kerning(char32_t left, char32_t right, int pixels) = 0;
  virtual float Ascent(int pixels) = 0;
  virtual float LineHeight(int pixels) = 0;
};

}  // namespace engine
