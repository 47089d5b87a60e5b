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

/// A figure's movement has come to a moment with a name, or something tells that it has.
struct AnimationEventFired : EventManagerEvent {
  AnimationEventFired(const QxGukey& uniqueID, std::string evt) : uniqueID(uniqueID), evt(std::move(evt)) {}
  QxGukey uniqueID;
  std::string evt;
};

/// Lets steps be seen: the battle screen's side of them.
class StepPlayer {
 public:
  virtual ~StepPlayer() = default;
  /// Those of one moment, which begin together. An error in one is logged and the others still begin.
  virtual void Begin(std::span<const EffectStep> steps) = 0;
  /// Those that have begun go on.
  virtual void Tick(float seconds) = 0;
};

/// Plays the steps of a battle one after another, and records them. Battles in the background have one that only
/// records: without a player it is never ticked.
class AnimationSequenceController final : public Stagehand {
 public:
  static constexpr float EVENT_TIMEOUT = 4;
  /// Of everything that is shown of battles.
  static inline float playbackSpeed = 1;
  /// Says in the log what begins and why. The setting VISUALSCRIPT_DEBUG.
  static inline bool verboseVisualScriptDebug = false;
  static void Trace(std::initializer_list<std::string_view> parts);  ///< one line of it

  struct Options {
    bool forceSaveReplay = false;
    bool limitReplaySize = true;
    /// How fast the battle on the screen goes now. Empty for replays, whose screen sets `playbackSpeed` itself.
    std::function<float()> speed = {};
  };
  AnimationSequenceController(std::shared_ptr<MissionInfo> info, Options options,
                              std::unique_ptr<StepPlayer> player = nullptr);
  ~AnimationSequenceController() override;

  // --- what the battle asks ---
  std::shared_ptr<ShowGroup> NewGroup() override;
  void Play(std::shared_ptr<ShowGroup> group) override;  ///< recorded, too
  void StopRecording() override;
  void SetPlayerWon(bool won) override;
  void Shutdown() override;

  // --- what the screen asks ---
  void playAnimationGroup(std::shared_ptr<AnimationSequenceGroup> group, bool saveInReplay);
  void tick(float seconds);
  bool DoingNothing() const;
  void ClearAnimationGroupCallbacks();

 private:
  struct State;
  std::unique_ptr<State> state_;
};

}  // namespace corvane
