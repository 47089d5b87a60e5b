#include "battleview/stage/FXAdapter.h"

#include <cmath>

#include "battleview/stage/SpawnController.h"
#include "engine/space/SpaceGraphic.h"
#include "foundation/Logger.h"

namespace corvane {

void FXAdapter::Bind(engine::Binding& bind) { bind.Value("ident", ident_, ident_); }

void FXAdapter::OnStarted() {
  if (ident_.empty())
    Logger::Error("ERROR:  FXAdapter with no ident on gameObject " + Object().Path(), Logger::LocalAndRemote);
}

void FXAdapter_XWeaponTrails::Bind(engine::Binding& bind) {
  bind.Value("startLocator", startLocator_, startLocator_, locatorMembers);
  bind.Value("endLocator", endLocator_, endLocator_, locatorMembers);
}

void FXAdapter_XWeaponTrails::OnCreated() {
  ident_ = IDENT;
  weaponTrail_ = Object().Get<engine::SpaceLine>();
  deactivate();
}

void FXAdapter_XWeaponTrails::activate() {
  if (weaponTrail_) weaponTrail_->SetEnabled(true);
}

void FXAdapter_XWeaponTrails::deactivate() {
  if (weaponTrail_) weaponTrail_->SetEnabled(false);
}

void FXAdapter_XWeaponTrails::OnStep() {
  if (!parent_ || !weaponTrail_ || !weaponTrail_->Enabled()) return;
  const engine::Vec3 start = parent_->LocatorPoint(startLocator_), end = parent_->LocatorPoint(endLocator_);
  const engine::Vec3 blade = end - start;
  Object().GetOrAdd<engine::Spot>().SetWorldPosition(start + blade * 0.5f);
  weaponTrail_->startWidth = std::sqrt(blade.x * blade.x + blade.y * blade.y + blade.z * blade.z);
}

}  // namespace corvane
