#pragma once

#include <functional>
#include <initializer_list>
#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "battle/show/EffectSequence.h"
#include "battle/show/Show.h"
#include "foundation/EventManager.h"
#include "foundation/QxGukey.h"

namespace corvane {

class AnimationSequenceGroup;
class MissionInfo;

/// Fired when an animation reaches a named event, or when other code simulates that.
struct AnimationEventFired : EventManagerEvent {
  AnimationEventFired(const QxGukey& uniqueID, std::string evt) : uniqueID(uniqueID), evt(std::move(evt)) {}
  QxGukey uniqueID;
  std::string evt;
};

/// Shows steps on the battle screen.
class StepPlayer {
 public:
  virtual ~StepPlayer() = default;
  /// Starts the steps of one moment together. Errors are logged, and the others still start.
  virtual void Begin(std::span<const EffectStep> steps) = 0;
  /// Updates the running steps.
  virtual void Tick(float seconds) = 0;
};

/// Plays the steps of a battle in order and records them. Background battles only record, so they need no player and no
/// ticks.
class AnimationSequenceController final : public Stagehand {
 public:
  static constexpr float EVENT_TIMEOUT = 4;
  /// Applies to all visible battles.
  static inline float playbackSpeed = 1;
  /// Logs what starts and why. Setting VISUALSCRIPT_DEBUG.
  static inline bool verboseVisualScriptDebug = false;
  static void Trace(std::initializer_list<std::string_view> parts);  ///< writes one line

  struct Options {
    bool forceSaveReplay = false;
    bool limitReplaySize = true;
    /// Returns the current speed. Empty for replays, whose screen sets `playbackSpeed`.
    std::function<float()> speed = {};
  };
  AnimationSequenceController(std::shared_ptr<MissionInfo> info, Options options,
                              std::unique_ptr<StepPlayer> player = nullptr);
  ~AnimationSequenceController() override;

  // --- for the battle ---
  std::shared_ptr<ShowGroup> NewGroup() override;
  void Play(std::shared_ptr<ShowGroup> group) override;  ///< also records the group
  void StopRecording() override;
  void SetPlayerWon(bool won) override;
  void Shutdown() override;

  // --- for the screen ---
  void playAnimationGroup(std::shared_ptr<AnimationSequenceGroup> group, bool saveInReplay);
  void tick(float seconds);
  bool DoingNothing() const;
  void ClearAnimationGroupCallbacks();

 private:
  struct State;
  std::unique_ptr<State> state_;
};

}  // namespace corvane
