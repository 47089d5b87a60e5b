/*
 * Implements two switches that change with taps: one swaps two buttons, the other steps through a
 * list of sprites. Both apply their initial state on creation and can also be set from code.
 */
#include "ui/controls/ToggleButton.h"

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"

namespace corvane {

void ToggleButton::Bind(engine::Binding& bind) {
  bind("defaultButton", defaultButton_);
  bind("activeButton", activeButton_);
  bind("onToggleEvent", onToggleEvent);
}

void ToggleButton::OnCreated() {
  // Each button is paired with the state that a tap on it leads to. The default button is visible
  // while the switch is off, so it turns the switch on.
  for (const auto& [button, active] : {std::pair(defaultButton_, true), {activeButton_, false}})
    if (button)
      button->onClick.Add([this, active = active] {
        // The state changes first, so that listeners already read the new one.
        setToggle(active);
        onToggleEvent(*this);
      });
  setToggle(active_);
}

void ToggleButton::setToggle(bool active) {
  active_ = active;
  if (defaultButton_) defaultButton_->Object().SetActive(!active);
  if (activeButton_) activeButton_->Object().SetActive(active);
}

void SimpleStateCyclingButton::Bind(engine::Binding& bind) {
  bind.Value("stateSprites", stateSprites_);
  bind.Value("dontAutoCycle", dontAutoCycle_);
}

void SimpleStateCyclingButton::OnCreated() {
  if (auto* button = Object().Get<engine::Button>()) button->onClick.Add([this] { SetToNextState(); });
  SetToState(currentState_);
}

bool SimpleStateCyclingButton::SetToState(int state) {
  // An empty list rejects every state, so creation without sprites leaves the image alone.
  if (state < 0 || state >= static_cast<int>(stateSprites_.size())) return false;
  currentState_ = state;
  if (auto* image = Object().Get<engine::Image>()) image->SetSprite(stateSprites_[static_cast<std::size_t>(state)]);
  return true;
}

void SimpleStateCyclingButton::SetToNextState() {
  // With three sprites, state 2 is followed by 0. The check for an empty list prevents a remainder
  // by zero.
  if (!dontAutoCycle_ && !stateSprites_.empty())
    SetToState((currentState_ + 1) % static_cast<int>(stateSprites_.size()));
}

}  // namespace corvane
