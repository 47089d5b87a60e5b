#pragma once

#include <string>

#include "battle/effects/Locator.h"
#include "engine/Binding.h"
#include "engine/scene/SceneObject.h"

namespace engine {
class SpaceLine;
}

namespace corvane {

class CharacterSpawnController;

/// A part of a figure that abilities can switch by name, see `ComponentDataBlock`.
class FXAdapter : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;  ///< "ident"
  void OnStarted() override;
  const std::string& ident() const { return ident_; }

  virtual void activate() {}
  virtual void deactivate() {}
  /// Called when the figure is in its place.
  virtual void init(CharacterSpawnController& /*parent*/) {}

 protected:
  std::string ident_;
};

/// The trail of a weapon, as wide as the distance between its ends. Needs a SpaceLine with a trail on the same object.
class FXAdapter_XWeaponTrails final : public FXAdapter {
 public:
  static constexpr std::string_view IDENT = "XWeaponTrails";

  void Bind(engine::Binding& bind) override;  ///< "startLocator", "endLocator"
  void OnCreated() override;
  void OnStep() override;
  void activate() override;
  void deactivate() override;
  void init(CharacterSpawnController& parent) override { parent_ = &parent; }

 private:
  engine::Ref<CharacterSpawnController> parent_;
  engine::Ref<engine::SpaceLine> weaponTrail_;
  Locator startLocator_ = Locator::locator_weapon01_start, endLocator_ = Locator::locator_weapon01_end;
};

}  // namespace corvane
