#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string_view>

#include "battle/effects/FXDataBlocks.h"
#include "foundation/EventManager.h"
#include "foundation/QxGukey.h"
#include "gamedata/FloatyTextType.h"
#include "gamedata/StatType.h"

namespace corvane {

class Ability;
class BattleEntity;
struct AbilityHitData;

/// A moment of a battle as one will see it. Rules tell it what happens; it keeps what the screen or a replay needs, as
/// it is now. This one is for battles that nobody watches or records: it keeps nothing, and no text is ever made.
///
///   show.FloatyText(*target, FloatyTextType::Status, "criticalblock_floaty_text");
///   show.Fire<StageBeginMessage>(stage + 1);
class Show {
 public:
  virtual ~Show() = default;
  static Show& Silent();

  /// False when nobody will see it: what would take work to put together need not be.
  virtual bool IsSeen() const { return false; }

  // --- what the display of a unit shows ---
  virtual void UpdateHP(const BattleEntity&) {}
  virtual void UpdateEffects(const BattleEntity&, int /*counter*/) {}
  virtual void UpdateAttackOrder(const BattleEntity&) {}
  virtual void SelectCharacter(const BattleEntity&) {}
  /// The localised text of the key, with the number where it has a place for one.
  virtual void FloatyText(const BattleEntity& /*over*/, FloatyTextType, std::string_view /*key*/,
                          std::int64_t /*number*/ = 0, float /*offset*/ = 0) {}
  /// The same with an amount and the name of the stat that changes by it.
  virtual void StatText(const BattleEntity& /*over*/, std::string_view /*key*/, float /*amount*/, StatType) {}

  // --- what its figure does ---
  virtual void PlayAnimation(const BattleEntity&, std::string_view /*name*/, float /*delay*/ = 0) {}
  virtual void PlayHitSequence(const BattleEntity&) {}
  virtual void SetStunned(const BattleEntity&, bool /*isStunned*/) {}
  virtual void Face(const BattleEntity& /*who*/, const BattleEntity& /*whom*/) {}
  virtual void Face(const BattleEntity&, WorldPointTargetType) {}
  virtual void ResetFacing(const BattleEntity&) {}
  virtual void Approach(const BattleEntity& /*who*/, const BattleEntity& /*whom*/, std::string_view /*animation*/,
                        float /*part of the way*/) {}
  virtual void MoveToRoot(const BattleEntity&, float /*seconds*/) {}
  virtual void Kill(const BattleEntity&, float /*delay*/) {}
  virtual void ResurrectCharacter(const BattleEntity&, float /*delay*/ = 0) {}

  // --- effects, sounds and cameras ---
  virtual void Play(const BattleEntity& /*attacker*/, const BattleEntity& /*target*/, const FXBaseDataBlock&) {}
  /// What a hit shows from launch to arrival. With `ownEvents`, what shows the arrival waits for just these
  /// projectiles.
  virtual void PlayHits(std::span<const std::shared_ptr<const AbilityHitData>>, const BattleEntity& /*attacker*/,
                        const BattleEntity& /*target*/, bool /*ownEvents*/) {}
  /// A hit for which the ability has nothing of its own.
  virtual void PlayDefaultHit(const BattleEntity& /*attacker*/, const BattleEntity& /*target*/) {}
  virtual void ActionCamera(const BattleEntity& /*attacker*/, const BattleEntity& /*target*/,
                            std::span<const QxGukey> /*others*/, std::string_view /*sequence*/) {}

  /// Fires an event when the moment has come. It is only made when somebody will hear it.
  template <class Event, class... Args>
  void Fire(Args&&... args) {
    if (IsSeen()) FireLater(std::make_shared<Event>(std::forward<Args>(args)...));
  }

 protected:
  virtual void FireLater(std::shared_ptr<const EventManagerEvent>) {}
};

/// What is shown of one step of a battle: moments of each unit and of nobody, which run side by side. A silent one
/// hands out silent moments.
class ShowGroup {
 public:
  virtual ~ShowGroup() = default;
  static ShowGroup& Silent();

  /// Seconds after the step began to be shown; null: of no unit.
  virtual Show& At(const BattleEntity*, float /*seconds*/ = 0) { return Show::Silent(); }
  /// When the unit's animation comes to an event, for the given time in this step.
  virtual Show& When(std::string_view /*event*/, const BattleEntity&, int /*count*/) { return Show::Silent(); }
  /// Seconds after all that was shown.
  virtual Show& AtTheEnd(float /*seconds*/) { return Show::Silent(); }
  /// Called when all has been shown, which a step that nobody watches never is.
  virtual void OnShown(std::function<void()>) {}
  /// An action that needs to be seen is not played faster.
  virtual void PlayAtNormalSpeed() {}
};

/// Who shows or records a battle: the screen, a recorder, or nobody.
class Stagehand {
 public:
  virtual ~Stagehand() = default;
  static Stagehand& Nobody();

  virtual std::shared_ptr<ShowGroup> NewGroup();
  /// The step is described in full: it may be shown, and written into the replay.
  virtual void Play(std::shared_ptr<ShowGroup>) {}
  virtual void StopRecording() {}
  virtual void SetPlayerWon(bool) {}
  virtual void Shutdown() {}
};

}  // namespace corvane
