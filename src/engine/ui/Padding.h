#pragma once

#include "engine/Geometry.h"

namespace engine {

class Binding;

/// The distance between the edges of a box and its content.
struct Padding {
  float left = 0, right = 0, top = 0, bottom = 0;
  constexpr bool operator==(const Padding&) const = default;
  constexpr Vec2 Size() const { return {left + right, top + bottom}; }

  /// Templates use "padding" for all sides or [horizontal, vertical], and "paddingTop" and so on for one side.
  void Bind(Binding& bind);
};

}  // namespace engine
