#pragma once

#include <limits>
#include <string>
#include <vector>

#include "engine/drawing/Font.h"
#include "engine/drawing/Sprite.h"
#include "engine/ui/RichText.h"

namespace engine {

/// The letters of a text in lines. All values are in pixels.
struct TextLayout {
  static constexpr float Unlimited = std::numeric_limits<float>::infinity();
  static constexpr float PictureHeight = 1.1f;  // relative to the height of letters above the line

  struct Request {
    std::string font;
    float size = 28;  // letter size
    float pixelsPerUnit = 1;
    bool wrap = true;
    bool cut = false;  // replace text that does not fit with three dots
    Vec2 room{Unlimited, Unlimited};
  };
  struct Line {
    std::size_t first = 0, last = 0;  // indices of letters
    float width = 0, ascent = 0, height = 0;
    float dots = -1;  // position of the three dots, or -1
  };
  struct Look {  // values of a style
    Font* font = nullptr;
    int pixels = 0;
    float ascent = 0, height = 0;
  };

  std::vector<Line> lines;
  std::vector<float> starts;  // position of each letter in its line
  std::vector<Look> looks;
  std::vector<SpritePtr> pictures;
  Vec2 size;
  bool wasCut = false;
  bool brokeWord = false;
  Vec2 room;  // size for which it was made
  float pixelsPerUnit = 0;
  unsigned missedPictures = 0;  // generation of sprites if pictures were missing, otherwise 0

  static TextLayout Make(const RichText& text, const Request& request);
  /// True if the layout is also valid for this size.
  bool Fits(Vec2 other) const;
};

}  // namespace engine
