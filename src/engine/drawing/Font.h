#pragma once

#include <cstdint>
#include <string_view>

#include "engine/drawing/DrawList.h"

namespace engine {

/// One letter drawn at one size, and where it lies in the font's texture.
struct Glyph {
  const Texture* texture = nullptr;  ///< null for blanks
  Rect uv;
  Vec2 offset;  ///< from the pen on the base line to the top left corner of the picture; y up
  Vec2 size;
  float advance = 0;
};

/// Letters drawn when first asked for. A font that lacks one falls back to the others, so that every script shows.
class Font {
 public:
  /// "regular", "bold" and "title", as `content/` ships them; another name gives "regular".
  static Font& Named(std::string_view name);
  virtual ~Font() = default;

  /// Sizes are in pixels of the display; who lays out in canvas units asks for the size that will be drawn.
  virtual const Glyph& Get(char32_t letter, int pixels) = 0;
  virtual float Kerning(char32_t left, char32_t right, int pixels) = 0;
  virtual float Ascent(int pixels) = 0;
  virtual float LineHeight(int pixels) = 0;
};

}  // namespace engine
