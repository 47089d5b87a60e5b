#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Tween.h"

namespace corvane {

/// Enlarges a panel to its full size whenever it appears.
class GrowIn : public engine::Component {
 public:
  void OnEnabled() override {
    Object().SetScale({0.9f, 0.9f});
    growth_ = engine::Tween::Scale(Object(), {1, 1}, 0.2f).Ease("OutBack").RealTime();
  }
  void OnDisabled() override { growth_.Stop(); }

 private:
  engine::Tween growth_;
};

}  // namespace corvane
