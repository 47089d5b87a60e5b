#pragma once

#include <string_view>
#include <vector>

#include "engine/drawing/DrawOutline.h"
#include "engine/drawing/Texture.h"

namespace corvane::content {

/// One colour of a picture, from 0 to 1.
struct Paint {
  float red = 0, green = 0, blue = 0;
  /// Towards white by lamplight, or below 0 towards the dark of dusk.
  Paint Lit(float amount) const;
};

/// Paints pictures of flat shapes on a field of 100 x 100, y down. Light falls on each from the upper left, and a dark
/// line runs around it, so that pictures still read when they are small.
class Painting {
 public:
  explicit Painting(int pixels);

  struct Shape {
    std::string_view path{};  ///< as DrawOutline reads it
    engine::Placing placing{};
    float edge = 1.6f;    ///< width of the dark line around it
    float line = 0;       ///< only a line of this width is drawn, without light or edge
    bool inside = false;  ///< only within the shape before it, and flat
    bool flat = false;    ///< without light and edge
    float opacity = 1;
  };
  void Add(const Shape& shape, Paint paint);
  /// Soft light around a place, brightest there.
  void AddGlow(engine::Vec2 middle, float radius, Paint paint, float opacity);

  engine::Pixels Picture() const;

 private:
  struct Texel {
    float red = 0, green = 0, blue = 0, alpha = 0;  // multiplied with alpha
  };
  using Mask = std::vector<std::uint8_t>;

  void Cover(std::size_t at, Paint paint, float coverage);
  void Fill(const Mask& mask, Paint paint, float opacity);
  void FillLit(const Mask& mask, Paint paint, float opacity);

  int pixels_;
  std::vector<Texel> texels_;
  Mask last_;  // of the last shape that was not inside another
};

}  // namespace corvane::content
