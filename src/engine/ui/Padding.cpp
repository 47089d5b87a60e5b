/*
 * Reads a padding from a template, with values for single sides read last so that they override
 * the common one.
 */
#include "engine/ui/Padding.h"

#include "engine/Binding.h"

namespace engine {

void Padding::Bind(Binding& bind) {
  Vec2 sides;
  bind.Value("padding", sides, {-1, -1});
  // The default of -1 leaves the current sides alone.
  if (sides.x >= 0) *this = {sides.x, sides.x, sides.y, sides.y};
  bind.Value("paddingLeft", left, left);
  bind.Value("paddingRight", right, right);
  bind.Value("paddingTop", top, top);
  bind.Value("paddingBottom", bottom, bottom);
}

}  // namespace engine
