/*
 * Turns a pointer click into a sound, the template's action and then the onClick listeners,
 * provided that the control can be used.
 */
#include "engine/ui/Button.h"

#include "engine/Binding.h"
#include "engine/ui/Text.h"

namespace engine {

void Button::Bind(Binding& bind) {
  Control::Bind(bind);
  bind.Value("onClick", action_, action_);
}

void Button::Click() {
  if (!CanBeUsed()) return;
  CallAction();
  onClick();
}

Text* Button::Caption() const { return Object().GetInChildren<Text>(); }

void Button::OnPointerClick(const PointerEvent&) {
  // Click makes no sound itself, so calls from code stay silent.
  if (CanBeUsed()) PlaySound();
  Click();
}

}  // namespace engine
