#pragma once

#include <string_view>
#include <vector>

#include "engine/drawing/DrawOutline.h"
#include "engine/drawing/Texture.h"

namespace corvane::content {

/// A colour with components from 0 to 1.
struct Paint {
  float red = 0, green = 0, blue = 0;
  /// Returns a lighter colour, or a darker one for negative amounts.
  Paint Lit(float amount) const;
};

/// Paints flat shapes on a field of 100 x 100 with y pointing down. Adds light from the upper left and a dark outline,
/// so that small pictures are readable.
class Painting {
 public:
  explicit Painting(int pixels);

  struct Shape {
    std::string_view path{};  ///< see DrawOutline
    engine::Placing placing{};
    float edge = 1.6f;    ///< width of the outline
    float line = 0;       ///< if not 0, draws only a line of this width without light and outline
    bool inside = false;  ///< flat and clipped by the previous shape
    bool flat = false;    ///< no light and outline
    float opacity = 1;
  };
  void Add(const Shape& shape, Paint paint);
  /// Adds soft light, which is brightest in the centre.
  void AddGlow(engine::Vec2 middle, float radius, Paint paint, float opacity);

  engine::Pixels Picture() const;

 private:
  struct Texel {
    float red = 0, green = 0, blue = 0, alpha = 0;  // multiplied by alpha
  };
  using Mask = std::vector<std::uint8_t>;

  void Cover(std::size_t at, Paint paint, float coverage);
  void Fill(const Mask& mask, Paint paint, float opacity);
  void FillLit(const Mask& mask, Paint paint, float opacity);

  int pixels_;
  std::vector<Texel> texels_;
  Mask last_;  // last shape that was not `inside`
};

}  // namespace corvane::content
