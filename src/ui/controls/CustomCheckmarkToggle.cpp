/*
 * Keeps a state number and activates the bound object with that index, deactivating the others.
 * Both setters end in the index overload, which refreshes on a change, so creation refreshes once
 * itself to show the state from the template.
 */
#include "ui/controls/CustomCheckmarkToggle.h"

namespace corvane {

void CustomCheckmarkToggle::Bind(engine::Binding& bind) {
  bind("stateObjects", stateObjects_, engine::Need::Required, 2);
  bind.Value("defaultState", state_);
  bind.Action(
      "Toggle", [this] { Toggle(); }, engine::Need::Optional);
}

void CustomCheckmarkToggle::SetState(int state) {
  if (std::exchange(state_, state) != state) Refresh();
}

void CustomCheckmarkToggle::SetState(std::string_view alias) {
  const auto named = [&](const auto& object) { return object && object->Name() == alias; };
  const auto found = std::find_if(stateObjects_.begin(), stateObjects_.end(), named);
  // An unknown name becomes -1, which matches no index.
  SetState(found == stateObjects_.end() ? -1 : static_cast<int>(found - stateObjects_.begin()));
}

void CustomCheckmarkToggle::Refresh() {
  for (int state = 0; const auto& object : stateObjects_) {
    if (object) object->SetActive(state == state_);
    ++state;
  }
}

}  // namespace corvane
