#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/Routine.h"
#include "engine/scene/SceneObject.h"

namespace engine {

/// Maps time from 0 to 1 to progress. Some curves exceed this range.
using Easing = float (*)(float);
/// Knows "Linear", "InQuad", "OutBack", "InOutSine" and so on. Throws KeyError for other names.
Easing EasingNamed(std::string_view name);

/// Changes a property over time. It ends with its target. Copies share the tween, which continues without them.
/// `Tween::Opacity(panel, 1, 0.3f).Ease("OutQuad").Then([this] { Show(); });`
class Tween {
 public:
  Tween() = default;

  static Tween Position(SceneObject& target, Vec2 to, float seconds);
  static Tween Size(SceneObject& target, Vec2 to, float seconds);
  static Tween Scale(SceneObject& target, Vec2 to, float seconds);
  static Tween Rotation(SceneObject& target, float toDegrees, float seconds);
  /// Fades its canvas group, which is added if necessary.
  static Tween Opacity(SceneObject& target, float to, float seconds);
  static Tween Tint(SceneObject& target, Color to, float seconds);  ///< of its graphic
  static Tween Number(const corvane::Tracked& owner, float from, float to, float seconds,
                      std::function<void(float)> set);

  Tween& Ease(std::string_view easing);
  Tween& Delay(float seconds);
  /// Repeats this many times in total, or endlessly for -1. `swing` moves back and forth.
  Tween& Loop(int times, bool swing = false);
  Tween& RealTime();  ///< ignores the time scale
  Tween& Then(std::function<void()> finished);

  bool Playing() const;
  void Stop();      ///< stays at the current state without calling `Then`
  void Complete();  ///< if it is playing, jumps to the end and calls `Then`
  void Rewind();    ///< returns to the start of the delay and pauses
  void Play();
  void Restart();
  void GoTo(float seconds);  ///< time after the delay; a running tween continues from there

  /// `co_await tween.Finished()` waits until it has ended or was stopped.
  Awaited<detail::ConditionWait> Finished() const;

 private:
  friend class Elements;
  struct State;
  /// Called when the tween starts. Reads the start value and returns a function that sets the value for a progress.
  using Begin = std::function<std::function<void(float)>()>;
  static Tween Start(const corvane::Tracked& target, float seconds, Begin begin);
  static void StepAll();
  static void StopAll();

  std::shared_ptr<State> state_;
};

/// A tween defined by a template, found by its id.
class TweenAnimation : public Component {
 public:
  enum class Kind : std::uint8_t { Position, Size, Scale, Rotation, Opacity, Color };

  void Bind(Binding& bind) override;
  void OnStarted() override;

  const std::string& Id() const { return settings_.id; }
  float Duration() const { return settings_.duration; }
  /// Created in a paused state on first use.
  Tween& GetTween();
  /// Adds the same animation to another object.
  TweenAnimation& CopyTo(SceneObject& object) const;

 private:
  struct Settings {
    std::string id;
    Kind kind = Kind::Scale;
    Vec2 to{1, 1};     // for position, size and scale
    float amount = 1;  // for rotation and opacity
    engine::Color color;
    float duration = 0.3f;
    float delay = 0;
    std::string easing = "OutQuad";
    std::int32_t loops = 1;
    bool swing = false;
    bool playAtOnce = true;
  };
  Settings settings_;
  bool made_ = false;
  Tween tween_;
};

}  // namespace engine
