#pragma once

#include "engine/Geometry.h"

namespace engine {

class Binding;

/// Room between the edges of a box and what it holds.
struct Padding {
  float left = 0, right = 0, top = 0, bottom = 0;
  constexpr bool operator==(const Padding&) const = default;
  constexpr Vec2 Size() const { return {left + right, top + bottom}; }

  /// Templates write "padding" for all sides or [across, upright], and "paddingTop" and so on for one.
  void Bind(Binding& bind);
};

}  // namespace engine
