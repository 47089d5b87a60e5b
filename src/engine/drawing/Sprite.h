#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "engine/drawing/DrawList.h"

namespace engine {

/// A picture by itself or as a part of a sheet.
struct Sprite {
  std::shared_ptr<const Texture> texture;
  Rect pixels;  ///< the part of the texture, from its top left corner
  /// What keeps its size at the edges when the sprite is stretched, in pixels of the texture.
  struct Border {
    float left = 0, right = 0, top = 0, bottom = 0;
    constexpr bool operator==(const Border&) const = default;
  } border;
  std::string_view shape{};  ///< of Shapes.h, when it is one: there it can be had for the size that is needed

  Vec2 Size() const { return pixels.Size(); }
  bool IsSliced() const { return border != Border{}; }
};
using SpritePtr = std::shared_ptr<const Sprite>;

/// Sprites by sheet and name, for templates and for texts with pictures among their letters.
class Sprites {
 public:
  using Source = std::function<SpritePtr(std::string_view sheet, std::string_view name)>;
  /// Who keeps the loaded sheets fills this in. An empty sheet means whichever has the name.
  static void SetSource(Source source);
  /// The sheet "shape" is always there. Null when it is not loaded. Whoever asked in vain is asked to look again after
  /// `Arrived`.
  static SpritePtr Find(std::string_view sheet, std::string_view name);
  static void Arrived();
  /// Grows with every `Arrived`.
  static unsigned Generation();
};

}  // namespace engine
