/*
 * Tells long presses from short ones by counting steps while the pointer is down. OnStep reports a
 * long press during the hold; OnPointerUp reports a short one on release.
 */
#include "ui/controls/LongPressEventTrigger.h"

#include "engine/ui/Touch.h"
#include "foundation/Numbers.h"

namespace corvane {

void LongPressEventTrigger::Bind(engine::Binding& bind) {
  bind.Value("durationThreshold", durationThreshold_, 0.5f);
  bind("onLongPress", onLongPress);
  bind("onShortPress", onShortPress);
}

void LongPressEventTrigger::OnPointerDown(const engine::PointerEvent& event) {
  framesPressed_ = 0;
  isPointerDown_ = true;
  onPointerDown(event);
}

void LongPressEventTrigger::OnStep() {
  if (!isPointerDown_) return;
  // A second finger restarts the count.
  framesPressed_ = engine::Touch::Count() > 1 ? 0 : framesPressed_ + 1;
  // A threshold of 0.5 gives 15, so the 16th step triggers.
  if (framesPressed_ <= RoundToInt32(durationThreshold_ * 30)) return;
  Cancel();
  // Without a long press handler, the click is kept.
  if (!onLongPress.Empty()) engine::Touch::DropClicks();
  onLongPress();
}

void LongPressEventTrigger::OnPointerUp(const engine::PointerEvent& event) {
  const bool wasShort = std::exchange(isPointerDown_, false) && !event.cancelled;
  if (wasShort) onShortPress();
  onPointerUp(event);
}

void LongPressEventTriggerWithDrag::OnDrag(const engine::PointerEvent& event) {
  Cancel();
  onDrag(event);
}

}  // namespace corvane
