#pragma once

#include "engine/Binding.h"
#include "engine/ui/Graphic.h"

namespace corvane {

/// Colours the graphic beside it from one end to the other, whatever colour it has itself.
class Gradient : public engine::Component, public engine::MeshEffect {
 public:
  enum class Type : std::int32_t { Vertical, Horizontal };

  void Bind(engine::Binding& bind) override;
  void Change(engine::Mesh& mesh) override;

  /// The top or left one comes first.
  void setColors(engine::Color topColor, engine::Color bottomColor);
  engine::Color GetStartColor() const { return startColor_; }

 private:
  Type gradientType_ = Type::Vertical;
  float offset_ = 0;  // so much of the way, from the left or from below, keeps the colour that it begins with
  engine::Color startColor_;
  engine::Color endColor_{0, 0, 0};
};

}  // namespace corvane
