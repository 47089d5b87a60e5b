#pragma once

#include <limits>
#include <string>
#include <vector>

#include "engine/drawing/Font.h"
#include "engine/drawing/Sprite.h"
#include "engine/ui/RichText.h"

namespace engine {

/// The letters of a text in their lines. Everything is in pixels.
struct TextLayout {
  static constexpr float Unlimited = std::numeric_limits<float>::infinity();
  static constexpr float PictureHeight = 1.1f;  // of that of the letters above the line

  struct Request {
    std::string font;
    float size = 28;  // of letters
    float pixelsPerUnit = 1;
    bool wrap = true;
    bool cut = false;  // drop what does not fit, and say so with three dots
    Vec2 room{Unlimited, Unlimited};
  };
  struct Line {
    std::size_t first = 0, last = 0;  // letters
    float width = 0, ascent = 0, height = 0;
    float dots = -1;  // where the three dots stand, if they do
  };
  struct Look {  // of one style
    Font* font = nullptr;
    int pixels = 0;
    float ascent = 0, height = 0;
  };

  std::vector<Line> lines;
  std::vector<float> starts;  // of each letter, from the beginning of its line
  std::vector<Look> looks;
  std::vector<SpritePtr> pictures;
  Vec2 size;
  bool wasCut = false;
  bool brokeWord = false;
  Vec2 room;  // what it was made for
  float pixelsPerUnit = 0;
  unsigned missedPictures = 0;  // of which generation of sprites, if any

  static TextLayout Make(const RichText& text, const Request& request);
  /// Whether making it for that room would give the same.
  bool Fits(Vec2 other) const;
};

}  // namespace engine
