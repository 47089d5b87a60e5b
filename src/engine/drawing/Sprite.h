#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "engine/drawing/DrawList.h"

namespace engine {

/// A picture, or part of a texture with many pictures.
struct Sprite {
  std::shared_ptr<const Texture> texture;
  Rect pixels;  ///< part of the texture, from the upper left corner
  /// The edges that keep their size when the sprite is stretched, in pixels of the texture.
  struct Border {
    float left = 0, right = 0, top = 0, bottom = 0;
    constexpr bool operator==(const Border&) const = default;
  } border;
  std::string_view shape{};  ///< the name of a shape in Shapes.h, which can be drawn at any size

  Vec2 Size() const { return pixels.Size(); }
  bool IsSliced() const { return border != Border{}; }
};
using SpritePtr = std::shared_ptr<const Sprite>;

/// Finds sprites by sheet and name, for templates and for texts with sprites.
class Sprites {
 public:
  using Source = std::function<SpritePtr(std::string_view sheet, std::string_view name)>;
  /// Set by the owner of loaded sheets. An empty sheet name searches all sheets.
  static void SetSource(Source source);
  /// Returns null if the sprite is not loaded. Callers should try again after `Arrived`. The sheet "shape" is always
  /// available.
  static SpritePtr Find(std::string_view sheet, std::string_view name);
  static void Arrived();
  /// Increases with every `Arrived`.
  static unsigned Generation();
};

}  // namespace engine
