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

/// A place on the stage, which its template gives a Spot.
class SpawnController : public engine::Component {
 public:
  /// Before anything else: the stage may still be hidden.
  virtual void setup();

  engine::Spot& Spot() const { return *spot_; }
  engine::Vec3 rootPos() const { return rootPos_; }  ///< in the world, as the stage has it
  float rootYaw() const { return rootYaw_; }

 private:
  engine::Ref<engine::Spot> spot_;
  engine::Vec3 rootPos_;
  float rootYaw_ = 0;
};

/// The middle of a team, of the stage, or where heroes run to.
class WorldPointSpawnController final : public SpawnController {
 public:
  void Bind(engine::Binding& bind) override;  ///< "worldPointType"
  WorldPointType worldPointType = WorldPointType::StageCenter;
};

/// Where a unit stands, with its figure and what the display shows of it. Of a battle that is being fought the unit is
/// a copy, which lags behind.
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
  std::uint32_t effectsVersion = 0;  ///< changes with them
  float blockedHP = 0;               ///< by which they lower the maximum
  std::vector<engine::Ref<FXAdapter>> fxAdapters;

  /// Ends when the figure stands there, or when there is none.
  engine::Routine setCharacter(std::shared_ptr<BattleEntity> unit);
  /// Null until then, and without a figure.
  CharacterAnimationController* controller() const { return controller_.Get(); }

  /// Of the figure, now; the place itself for one that it lacks.
  engine::Vec3 LocatorPoint(Locator locator) const;
  /// What is put beneath it stays there, however the figure moves.
  engine::SceneObject& LocatorObject(Locator locator) const;
  float vfxScale() const;  ///< of the effects that appear at its locators
  /// Stands at that place of another figure from now on.
  void AttachTo(const CharacterSpawnController& parent, Locator locator);
  /// Who carried it has fallen: it jumps down to its own place.
  void Dismount();
  /// Where it stands now, as it runs to and fro.
  const engine::Spot& FigureSpot() const;
  /// Over which the unit's bars hang: its feet, or the part of a large one that its definition names.
  engine::Vec3 BillboardPoint() const;
  /// How high above it.
  float BillboardHeight() const;

  /// Starts the time to the next fidget anew. Idling, celebrating and fidgeting are never played faster.
  void playAnimation(std::string_view name, float speed);
  void setStunned(bool isStunned);
  /// The unit has stood still long enough to fidget.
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
  } ground_;  // where it stood before it was attached
  float idleTimeLeft_ = 10;
};

}  // namespace corvane
