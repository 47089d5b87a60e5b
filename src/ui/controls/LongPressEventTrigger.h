#pragma once

#include "engine/Binding.h"
#include "engine/ui/Pointer.h"

namespace corvane {

/// Distinguishes long and short presses. Presses that become drags are ignored.
class LongPressEventTrigger : public engine::Component, public engine::PressListener {
 public:
  void Bind(engine::Binding& bind) override;
  void OnStep() override;
  void OnDisabled() override { Cancel(); }

  engine::Callbacks<> onLongPress;  ///< called while the finger is still down
  engine::Callbacks<> onShortPress;
  engine::Callbacks<const engine::PointerEvent&> onPointerDown;
  engine::Callbacks<const engine::PointerEvent&> onPointerUp;

  void OnPointerDown(const engine::PointerEvent& event) override;
  void OnPointerUp(const engine::PointerEvent& event) override;

 protected:
  void Cancel() { isPointerDown_ = false; }

 private:
  float durationThreshold_ = 0.5f;
  int framesPressed_ = 0;
  bool isPointerDown_ = false;  // true until the press becomes long or is cancelled
};

/// Also reports drags. If it has listeners for them, the list around it does not scroll.
class LongPressEventTriggerWithDrag : public LongPressEventTrigger, public engine::DragListener {
 public:
  engine::Callbacks<const engine::PointerEvent&> onDrag;

  bool TakesDrag(engine::Vec2) const override { return !onDrag.Empty(); }
  void OnDrag(const engine::PointerEvent& event) override;
};

}  // namespace corvane
