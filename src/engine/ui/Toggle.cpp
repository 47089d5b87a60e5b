/*
 * Keeps a boolean that taps and SetOn change, mirrors it in the visibility of an optional check
 * object, and tells listeners of changes unless the caller asks for silence.
 */
#include "engine/ui/Toggle.h"

#include "engine/Binding.h"

namespace engine {

void Toggle::Bind(Binding& bind) {
  Control::Bind(bind);
  bind.Value("on", on_, on_);
  bind("check", check_, Need::Optional);
  bind.Value("onChanged", action_, action_);
  Show();
}

void Toggle::OnCreated() { Show(); }

void Toggle::SetCheck(SceneObject* check) {
  check_ = check;
  Show();
}

void Toggle::Show() {
  if (check_) check_->SetActive(on_);
}

void Toggle::SetOn(bool on, bool tell) {
  // Setting the current value again ends here, so listeners hear of real changes only.
  if (std::exchange(on_, on) == on) return;
  Show();
  if (!tell) return;
  CallAction();
  onChanged(on);
}

void Toggle::OnPointerClick(const PointerEvent&) {
  if (!CanBeUsed()) return;
  PlaySound();
  SetOn(!on_);
}

}  // namespace engine
