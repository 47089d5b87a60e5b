/*
 * Turns pointer events, the control's own setting and the groups above it into one of four states.
 * Events only set flags and call Refresh, which derives the state and reports a change once. Enter
 * then tints the object and everything below it according to that state.
 */
#include "engine/ui/Control.h"

#include "engine/Binding.h"
#include "engine/Templates.h"
#include "engine/ui/CanvasGroup.h"

namespace engine {

namespace {
// Shared by all controls. While it is empty, PlaySound does nothing.
std::function<void(const std::string&)> soundPlayer;
}

void Control::SetSoundPlayer(std::function<void(const std::string& sound)> player) { soundPlayer = std::move(player); }

void Control::PlaySound() const {
  if (soundPlayer && !sound_.empty()) soundPlayer(sound_);
}

void Control::CallAction() const {
  if (!action_.empty()) Templates::CallAction(Object(), action_);
}

void Control::Bind(Binding& bind) {
  bind.Value("sound", sound_, sound_);
  bind.Value("interactable", interactable_, interactable_);
  bind.Value("tints", tints_, tints_);
}

void Control::OnEnabled() { Refresh(); }

// Without this, a control disabled during a press would look pressed when it is enabled again.
void Control::OnDisabled() { down_ = over_ = false; }

void Control::SetInteractable(bool interactable) {
  if (std::exchange(interactable_, interactable) != interactable) Refresh();
}

bool Control::CanBeUsed() const {
  if (!interactable_) return false;
  // Starts at the control's own object, and one disabled group anywhere above is enough.
  for (const SceneObject* at = &Object(); at; at = at->Parent())
    if (const CanvasGroup* group = at->Get<CanvasGroup>(); group && group->Enabled() && !group->Interactable())
      return false;
  return true;
}

void Control::SetTints(bool tints) {
  tints_ = tints;
  LookChanged();
}

void Control::OnPointerDown(const PointerEvent&) {
  down_ = true;
  Refresh();
}

void Control::OnPointerUp(const PointerEvent&) {
  down_ = false;
  Refresh();
}

void Control::OnPointerEnter(const PointerEvent&) {
  over_ = true;
  Refresh();
}

void Control::OnPointerExit(const PointerEvent&) {
  over_ = false;
  Refresh();
}

void Control::Refresh() {
  // The order matters: disabled beats everything, and a held control whose pointer has moved off
  // looks normal.
  const State state = !CanBeUsed()     ? State::Disabled
                      : down_ && over_ ? State::Pressed
                      : over_          ? State::Highlighted
                                       : State::Normal;
  if (std::exchange(state_, state) == state) return;
  LookChanged();
  ShowState(state);
}

void Control::Enter(Surroundings& surroundings, Rect) const {
  if (!tints_) return;
  if (state_ == State::Pressed) surroundings.tint = surroundings.tint * Color{190, 190, 190, 255};
  if (state_ != State::Disabled) return;
  surroundings.grey = true;
  surroundings.tint = surroundings.tint * Color{150, 144, 160, 255};
}

}  // namespace engine
