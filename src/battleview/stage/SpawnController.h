#pragma once

#include <map>
#include <memory>
#include <optional>

#include "battle/effects/Locator.h"
#include "battle/show/EffectSequence.h"
#include "engine/space/Puppet.h"
#include "foundation/EventManager.h"

namespace corvane {

class BattleEntity;
class CharacterAnimationController;
enum class TeamType : std::int32_t;

/// A place on the stage. It tells the battle screen of itself when it is set up.
class SpawnController : public engine::Component {
 public:
  void OnCreated() override;

  engine::Spot& Spot() const;
  engine::Vec3 rootPos() const { return rootPos_; }  ///< in the world, as the stage has it
  float rootYaw() const { return rootYaw_; }
  engine::Vec3 currPos() const { return Spot().WorldPosition(); }

 private:
  engine::Vec3 rootPos_;
  float rootYaw_ = 0;
};

struct RegisterSpawnControllerMessage : EventManagerEvent {
  explicit RegisterSpawnControllerMessage(SpawnController& spawner) : spawner(&spawner) {}
  SpawnController* spawner;
};

/// The middle of a team, of the stage, or where heroes run to.
class WorldPointSpawnController final : public SpawnController {
 public:
  void Bind(engine::Binding& bind) override;
  WorldPointType worldPointType = WorldPointType::StageCenter;
};

/// Where a unit stands, with its figure.
class CharacterSpawnController final : public SpawnController {
 public:
  enum class CharacterType : std::int32_t { hero, tower, airship };

  void Bind(engine::Binding& bind) override;  ///< "team", "charType", "placementOrder"
  void OnCreated() override;
  void OnDestroyed() override;

  TeamType team{};
  CharacterType charType = CharacterType::hero;
  std::int32_t placementOrder = 1;

  /// The unit as the screen shows it: of a battle that is being fought, a copy which lags behind.
  std::shared_ptr<BattleEntity> character;
  /// Ends when the figure stands there.
  engine::Routine setCharacter(std::shared_ptr<BattleEntity> unit);
  /// Null until then, and without a model.
  CharacterAnimationController* controller() const { return controller_.Get(); }

  /// Of the figure, now; the place itself for one that it lacks.
  engine::Vec3 LocatorPoint(Locator locator) const;
  float vfxScale = 1;

  /// Starts the time to the next fidget anew. Idling, celebrating and fidgeting are never played faster.
  void playAnimation(std::string_view name, float speed);
  void setStunned(bool isStunned);
  /// The unit has stood still long enough to fidget.
  bool checkIdle();
  void CleanUpCharacterGo();

 private:
  engine::Ref<engine::SceneObject> figure_;
  engine::Ref<CharacterAnimationController> controller_;
  engine::Ref<engine::SceneObject> selectionCircle_, targetCircle_;
  float idleTimeLeft_ = 10;
};

struct StageLoadCharacterSpawnedMessage : EventManagerEvent {
  explicit StageLoadCharacterSpawnedMessage(CharacterSpawnController& spawner) : spawner(&spawner) {}
  CharacterSpawnController* spawner;
};

/// Of a figure, in battles and in the hero viewer: its movements and how it looks.
class CharacterAnimationController final : public engine::Component {
 public:
  void OnCreated() override;

  /// Whose events its movements raise, as `AnimationEventFired`.
  std::shared_ptr<BattleEntity> character;
  void setCharacter(std::shared_ptr<BattleEntity> unit);
  void setCircles(engine::SceneObject* selection, engine::SceneObject* target);
  void highlight(bool shown);
  void setTargetted(bool shown);

  engine::Puppet* Puppet() const { return puppet_.Get(); }
  void playAnimation(std::string_view name, float speed);
  bool IsPlayingAnimation(std::string_view name) const;
  void setStunned(bool isStunned);
  void setKilled(bool isKilled);  ///< the dead are not seen
  void showIfDead(bool shown);
  void despawn() { character = nullptr; }

  // --- materials: a tint, an opacity, whether it glows ---
  void changeMaterial(std::string_view name);
  void SetFade(float alpha);
  void revertMaterial();

  void doRun(float distance, float seconds, float initialOffset);

 private:
  engine::Ref<engine::Puppet> puppet_;
  engine::Ref<engine::SceneObject> selectionCircle_, targetCircle_;
};

}  // namespace corvane
