/*
 * Turns taps into filter changes through hooks of the derived class. The base keeps the state and
 * the look, and calls OnActivated or OnDeactivated on a change, followed by OnClicked. The star
 * button implements the hooks by looking up its list anew each time.
 */
#include "ui/controls/FilterButton.h"

#include "engine/ui/Button.h"
#include "ui/controls/ToggleButton.h"

namespace corvane {

void AbstractFilterButton::Bind(engine::Binding& bind) { bind.Value("StartActive", startActive_); }

void AbstractFilterButton::OnStarted() {
  Object().GetOrAdd<engine::Button>().onClick.Add([this] { OnTapped(); });
  started_ = true;
  // A state set before the start is kept and shown, without calling hooks.
  if (!startActive_) return SetActive(active_);
  SetActive(true);
  Apply();
}

/// The list may have been created again while the button was hidden.
void AbstractFilterButton::OnEnabled() {
  // Before the start, OnStarted is left to apply the initial state, so that the hooks do not run
  // twice.
  if (started_ && active_) Apply();
}

void AbstractFilterButton::Apply() {
  OnActivated();
  OnClicked();
}

void AbstractFilterButton::SetActive(bool active) {
  active_ = active;
  if (auto* states = Object().Get<SimpleStateCyclingButton>()) states->SetToState(active);
}

void AbstractFilterButton::OnTapped() {
  if (!active_) {
    active_ = true;
    OnActivated();
  } else if (AllowsDeactivationOnClick) {
    active_ = false;
    OnDeactivated();
  }
  // Also runs when an active button may not be deactivated and the tap changed nothing.
  OnClicked();
  // Reads active_ again, so a state that a hook has set is kept.
  SetActive(active_);
}

void StarLevelFilterButton::Bind(engine::Binding& bind) {
  AbstractFilterButton::Bind(bind);
  bind("_targetInventoryScrollView", targetInventoryScrollView_, engine::Need::Optional);
  bind.Value("StarLevel", starLevel_, 1);
}

IFilterableStarLevelCollection* StarLevelFilterButton::Target() const {
  // If the named object has no such list, the result is null; the parents are not searched.
  if (targetInventoryScrollView_) return targetInventoryScrollView_->Get<IFilterableStarLevelCollection>();
  for (engine::SceneObject* around = &Object(); around; around = around->Parent())
    if (auto* found = around->Get<IFilterableStarLevelCollection>()) return found;
  return nullptr;
}

void StarLevelFilterButton::OnActivated() {
  if (auto* target = Target()) target->EnableStarLevel(starLevel_);
}

void StarLevelFilterButton::OnDeactivated() {
  if (auto* target = Target()) target->DisableStarLevel(starLevel_);
}

}  // namespace corvane
