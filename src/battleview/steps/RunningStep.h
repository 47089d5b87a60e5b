#pragma once

#include <memory>

#include "battle/show/EffectSequence.h"
#include "engine/scene/Ref.h"

namespace corvane {

class BaseMissionVisualizer;
class CharacterSpawnController;

/// A step of a battle that has begun: it acts after its delay and ends after its duration, or sooner when it says so.
class RunningStep {
 public:
  RunningStep(const EffectSequence& times, BaseMissionVisualizer& screen)
      : screen(screen), delay(times.delay), duration(times.duration) {}
  virtual ~RunningStep() = default;

  // Both are false when it has ended.
  bool Start();
  bool Go(float seconds);
  /// Without waiting for its delay.
  void Act();

 protected:
  /// At once. Without a delay it acts here, too; a kind that replaces this one acts when it next goes on.
  virtual void Begin();
  virtual void Fire() {}       ///< after the delay
  virtual void Move(float) {}  ///< in every step since then; the part of the duration that has passed
  virtual void Complete() {}
  void End() { ended_ = true; }  ///< there is nothing left to do

  BaseMissionVisualizer& screen;
  float delay;
  float duration;

 private:
  float elapsed_ = 0;
  bool fired_ = false, ended_ = false;
};
using RunningStepPtr = std::unique_ptr<RunningStep>;

/// Where a unit is shown. Null, which is logged, when it isn't.
using Spawner = engine::Ref<CharacterSpawnController>;
Spawner Find(const BaseMissionVisualizer& screen, const QxGukey& unit);

// One family of kinds each. Null for a step that is none of theirs.
RunningStepPtr MakeDisplayStep(const EffectStep& step, BaseMissionVisualizer& screen);  ///< what the display shows
RunningStepPtr MakeFigureStep(const EffectStep& step, BaseMissionVisualizer& screen);   ///< what figures do
RunningStepPtr MakeEffectStep(const EffectStep& step, BaseMissionVisualizer& screen);   ///< effects, sounds, cameras

/// Steps of a kind that only act once: `Once(step, screen, [&screen, step] { ... })`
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
