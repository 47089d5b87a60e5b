/*
 * Passes opacity and tap behaviour down through Enter, while controls look up `interactable_`
 * themselves.
 */
#include "engine/ui/CanvasGroup.h"

#include "engine/Binding.h"
#include "engine/ui/Control.h"

namespace engine {

void CanvasGroup::Bind(Binding& bind) {
  bind.Value("opacity", opacity_, opacity_);
  bind.Value("interactable", interactable_, interactable_);
  bind.Value("stopsTaps", stopsTaps_, stopsTaps_);
  LookChanged();
}

void CanvasGroup::Enter(Surroundings& surroundings, Rect) const {
  // Nested groups multiply, so 0.5 inside 0.5 gives 0.25.
  surroundings.opacity *= opacity_;
  // An inner group cannot turn taps back on.
  surroundings.taps &= stopsTaps_;
}

void CanvasGroup::SetOpacity(float opacity) {
  opacity = std::clamp(opacity, 0.0f, 1.0f);
  if (std::exchange(opacity_, opacity) != opacity) LookChanged();
}

void CanvasGroup::SetInteractable(bool interactable) {
  if (std::exchange(interactable_, interactable) == interactable) return;
  // Controls store their state, so each one below must work it out again.
  Object().ForEachInChildren<Control>([](Control& control) { control.Refresh(); });
}

void CanvasGroup::SetStopsTaps(bool stops) { stopsTaps_ = stops; }

}  // namespace engine
