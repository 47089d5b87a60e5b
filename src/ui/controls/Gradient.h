#pragma once

#include "engine/Binding.h"
#include "engine/ui/Graphic.h"

namespace corvane {

/// Draws the graphic on its object with a gradient instead of its own colour.
class Gradient : public engine::Component, public engine::MeshEffect {
 public:
  enum class Type : std::int32_t { Vertical, Horizontal };

  void Bind(engine::Binding& bind) override;
  void Change(engine::Mesh& mesh) override;

  /// The first colour is at the top or left.
  void setColors(engine::Color topColor, engine::Color bottomColor);
  engine::Color GetStartColor() const { return startColor_; }

 private:
  Type gradientType_ = Type::Vertical;
  float offset_ = 0;  // fraction without a gradient at the left or bottom; at the other end if negative
  engine::Color startColor_;
  engine::Color endColor_{0, 0, 0};
};

}  // namespace corvane
