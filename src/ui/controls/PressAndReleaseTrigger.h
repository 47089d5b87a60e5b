#pragma once

#include "engine/Binding.h"
#include "engine/ui/Pointer.h"

namespace corvane {

/// Reports when its object is pressed, and when the press ends anywhere.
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
