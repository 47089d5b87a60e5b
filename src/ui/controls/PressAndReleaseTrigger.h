#pragma once

#include "engine/Binding.h"
#include "engine/ui/Pointer.h"

namespace corvane {

/// Tells when a finger goes down on its object and comes up again, wherever it is by then.
class PressAndReleaseTrigger : public engine::Component, public engine::PressListener {
 public:
  void Bind(engine::Binding& bind) override {
    bind("onPress", onPress);
    bind("onRelease", onRelease);
  }
  void OnPointerDown(const engine::PointerEvent&) override { onPress(); }
  void OnPointerUp(const engine::PointerEvent&) override { onRelease(); }

  engine::Callbacks<> onPress;
  engine::Callbacks<> onRelease;
};

}  // namespace corvane
