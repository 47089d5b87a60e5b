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

/// A moment of a battle. Rules report what happens, and derived classes store it for the screen or a replay. This base
/// class is for battles that nobody watches or records. It stores nothing and creates no texts.
///
///   show.FloatyText(*target, FloatyTextType::Status, "criticalblock_floaty_text");
///   show.Fire<StageBeginMessage>(stage + 1);
class Show {
 public:
  virtual ~Show() = default;
  static Show& Silent();

  /// False if nobody will see it. Callers can then skip expensive preparations.
  virtual bool IsSeen() const { return false; }

  // --- display of a unit ---
  virtual void UpdateHP(const BattleEntity&) {}
  virtual void UpdateEffects(const BattleEntity&, int /*counter*/) {}
  virtual void UpdateAttackOrder(const BattleEntity&) {}
  virtual void SelectCharacter(const BattleEntity&) {}
  /// Shows a localised text, with the number if it has a place for one.
  virtual void FloatyText(const BattleEntity& /*over*/, FloatyTextType, std::string_view /*key*/,
                          std::int64_t /*number*/ = 0, float /*offset*/ = 0) {}
  /// Shows a text with the amount and name of a changed stat.
  virtual void StatText(const BattleEntity& /*over*/, std::string_view /*key*/, float /*amount*/, StatType) {}

  // --- figures ---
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
  /// Shows hits from launch to impact. With `ownEvents`, the impact waits for these projectiles.
  virtual void PlayHits(std::span<const std::shared_ptr<const AbilityHitData>>, const BattleEntity& /*attacker*/,
                        const BattleEntity& /*target*/, bool /*ownEvents*/) {}
  /// Shows a hit of an ability without visuals of its own.
  virtual void PlayDefaultHit(const BattleEntity& /*attacker*/, const BattleEntity& /*target*/) {}
  virtual void ActionCamera(const BattleEntity& /*attacker*/, const BattleEntity& /*target*/,
                            std::span<const QxGukey> /*others*/, std::string_view /*sequence*/) {}

  /// Fires an event at the right time. Only creates it if somebody will receive it.
  template <class Event, class... Args>
  void Fire(Args&&... args) {
    if (IsSeen()) FireLater(std::make_shared<Event>(std::forward<Args>(args)...));
  }

 protected:
  virtual void FireLater(std::shared_ptr<const EventManagerEvent>) {}
};

/// The display of a battle step: moments of each unit and of the whole scene, which run in parallel. This base class
/// ignores everything.
class ShowGroup {
 public:
  virtual ~ShowGroup() = default;
  static ShowGroup& Silent();

  /// Returns the moment at this time after the start of the step. Null means the whole scene.
  virtual Show& At(const BattleEntity*, float /*seconds*/ = 0) { return Show::Silent(); }
  /// Returns the moment when the unit's animation raises the event for the given time in this step.
  virtual Show& When(std::string_view /*event*/, const BattleEntity&, int /*count*/) { return Show::Silent(); }
  /// Returns the moment at this time after everything else.
  virtual Show& AtTheEnd(float /*seconds*/) { return Show::Silent(); }
  /// Calls back after everything was shown. Never happens if nobody is watching.
  virtual void OnShown(std::function<void()>) {}
  /// Prevents faster playback for important actions.
  virtual void PlayAtNormalSpeed() {}
};

/// Shows or records a battle, or does nothing.
class Stagehand {
 public:
  virtual ~Stagehand() = default;
  static Stagehand& Nobody();

  virtual std::shared_ptr<ShowGroup> NewGroup();
  /// Called when the step is complete and can be shown and recorded.
  virtual void Play(std::shared_ptr<ShowGroup>) {}
  virtual void StopRecording() {}
  virtual void SetPlayerWon(bool) {}
  virtual void Shutdown() {}
};

}  // namespace corvane
