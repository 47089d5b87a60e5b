#pragma once

#include <memory>

#include "battle/show/EffectSequence.h"
#include "engine/scene/Ref.h"

namespace corvane {

class BaseMissionVisualizer;
class CharacterSpawnController;

/// A running step of a battle. It acts after its delay and ends after its duration or earlier.
class RunningStep {
 public:
  RunningStep(const EffectSequence& times, BaseMissionVisualizer& screen)
      : screen(screen), delay(times.delay), duration(times.duration) {}
  virtual ~RunningStep() = default;

  // Both return false when the step has ended.
  bool Start();
  bool Go(float seconds);
  /// Skips the delay.
  void Act();

 protected:
  /// Called at the start. By default, steps without a delay act immediately; overriding classes act in the next update.
  virtual void Begin();
  virtual void Fire() {}       ///< called after the delay
  virtual void Move(float) {}  ///< called after `Fire` and in each later update, with the progress from 0 to 1
  virtual void Complete() {}
  void End() { ended_ = true; }  ///< ends the step

  BaseMissionVisualizer& screen;
  float delay;
  float duration;

 private:
  float elapsed_ = 0;
  bool fired_ = false, ended_ = false;
};
using RunningStepPtr = std::unique_ptr<RunningStep>;

/// The displayed unit. Logged and null if it is not visible.
using Spawner = engine::Ref<CharacterSpawnController>;
Spawner Find(const BaseMissionVisualizer& screen, const QxGukey& unit);

// Each function handles one family of steps and returns null for others.
RunningStepPtr MakeDisplayStep(const EffectStep& step, BaseMissionVisualizer& screen);  ///< displayed values
RunningStepPtr MakeFigureStep(const EffectStep& step, BaseMissionVisualizer& screen);   ///< figures
RunningStepPtr MakeEffectStep(const EffectStep& step, BaseMissionVisualizer& screen);   ///< effects, sounds and cameras

/// For steps that only act once: `Once(step, screen, [&screen, step] { ... })`
template <class Action>
RunningStepPtr Once(const EffectSequence& step, BaseMissionVisualizer& screen, Action action) {
  struct OnceStep final : RunningStep {
    OnceStep(const EffectSequence& step, BaseMissionVisualizer& screen, Action action)
        : RunningStep(step, screen), action(std::move(action)) {}
    void Fire() override { action(); }
    Action action;
  };
  return std::make_unique<OnceStep>(step, screen, std::move(action));
}

template <class... Cases>
struct Overloaded : Cases... {
  using Cases::operator()...;
};
template <class... Cases>
Overloaded(Cases...) -> Overloaded<Cases...>;

}  // namespace corvane
