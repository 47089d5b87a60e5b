#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "account/TeamType.h"
#include "battle/effects/EffectIcon.h"
#include "battle/effects/Locator.h"
#include "battle/show/EffectSequence.h"
#include "engine/Routine.h"
#include "engine/space/Spot.h"

namespace corvane {

class BattleEntity;
class CharacterAnimationController;
class FXAdapter;
class RunningStep;

/// A place on the stage, defined by a Spot in its template.
class SpawnController : public engine::Component {
 public:
  /// Must be called first. The stage may still be hidden.
  virtual void setup();

  engine::Spot& Spot() const { return *spot_; }
  engine::Vec3 rootPos() const { return rootPos_; }  ///< world position defined by the stage
  float rootYaw() const { return rootYaw_; }

 private:
  engine::Ref<engine::Spot> spot_;
  engine::Vec3 rootPos_;
  float rootYaw_ = 0;
};

/// The centre of a team or the stage, or a destination of running heroes.
class WorldPointSpawnController final : public SpawnController {
 public:
  void Bind(engine::Binding& bind) override;  ///< "worldPointType"
  WorldPointType worldPointType = WorldPointType::StageCenter;
};

/// The place of a unit with its figure and displayed values. In a live battle the unit is a copy that may be behind the
/// battle.
class CharacterSpawnController final : public SpawnController {
 public:
  CharacterSpawnController();
  ~CharacterSpawnController() override;
  void Bind(engine::Binding& bind) override;  ///< "team", "placementOrder"
  void setup() override;
  void OnDestroyed() override;

  TeamType team = TeamType::Player;
  std::int32_t placementOrder = 1;

  std::shared_ptr<BattleEntity> character;
  std::vector<EffectIcon> effects;
  std::int32_t lastEffectUpdate = -1;
  std::uint32_t effectsVersion = 0;  ///< changes with the effects
  float blockedHP = 0;               ///< reduction of the maximum by effects
  std::vector<engine::Ref<FXAdapter>> fxAdapters;

  /// Loads the figure. Ends when it is in its place or if there is none.
  engine::Routine setCharacter(std::shared_ptr<BattleEntity> unit);
  /// Null while loading and if there is no figure.
  CharacterAnimationController* controller() const { return controller_.Get(); }

  /// Returns the current position of a part of the figure, or of the place if it is missing.
  engine::Vec3 LocatorPoint(Locator locator) const;
  /// Returns an object that follows this part of the figure.
  engine::SceneObject& LocatorObject(Locator locator) const;
  float vfxScale() const;  ///< scale of effects at its locators
  /// Attaches the unit to another figure.
  void AttachTo(const CharacterSpawnController& parent, Locator locator);
  /// Called after the carrying unit has died. The unit jumps to its own place.
  void Dismount();
  /// The current position of the figure.
  const engine::Spot& FigureSpot() const;
  /// The position below the unit's bars: its feet, or a part named in its definition.
  engine::Vec3 BillboardPoint() const;
  /// The height of the bars above this position.
  float BillboardHeight() const;

  /// Restarts the time until the next idle movement. Idle, victory and fidget animations always have normal speed.
  void playAnimation(std::string_view name, float speed);
  void setStunned(bool isStunned);
  /// True if the unit has been idle long enough to fidget.
  bool checkIdle();

 private:
  void CleanUpCharacterGo();
  void ShowPersistentEffects();
  engine::Routine JumpDown(engine::Vec3 from);

  engine::Ref<engine::SceneObject> figure_;
  engine::Ref<CharacterAnimationController> controller_;
  std::vector<std::unique_ptr<RunningStep>> persistentEffects_;
  std::string bundle_;
  struct {
    engine::Ref<engine::SceneObject> parent;
    engine::Vec3 position;
    float yaw = 0, scale = 1;
  } ground_;  // its place before it was attached
  float idleTimeLeft_ = 10;
};

}  // namespace corvane
