#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/Routine.h"
#include "engine/scene/SceneObject.h"

namespace engine {

/// From 0 to 1 as time goes from 0 to 1; some curves swing past their ends.
using Easing = float (*)(float);
/// "Linear", "InQuad", "OutBack", "InOutSine" and so on; throws KeyError for another name.
Easing EasingNamed(std::string_view name);

/// A change over time, begun by one of the makers. It ends with its target. Copies share it; dropping them leaves it
/// running.
/// `Tween::Opacity(panel, 1, 0.3f).Ease("OutQuad").Then([this] { Show(); });`
class Tween {
 public:
  Tween() = default;

  static Tween Position(SceneObject& target, Vec2 to, float seconds);
  static Tween Size(SceneObject& target, Vec2 to, float seconds);
  static Tween Scale(SceneObject& target, Vec2 to, float seconds);
  static Tween Rotation(SceneObject& target, float toDegrees, float seconds);
  static Tween Opacity(SceneObject& target, float to, float seconds);  ///< of its canvas group, added when missing
  static Tween Tint(SceneObject& target, Color to, float seconds);     ///< of its graphic
  static Tween Number(const corvane::Tracked& owner, float from, float to, float seconds,
                      std::function<void(float)> set);

  Tween& Ease(std::string_view easing);
  Tween& Delay(float seconds);
  /// So many times in all, -1 for ever; back and forth when it swings.
  Tween& Loop(int times, bool swing = false);
  Tween& RealTime();  ///< not stretched by the time scale
  Tween& Then(std::function<void()> finished);

  bool Playing() const;
  void Stop();      ///< stays where it is; `Then` is not called
  void Complete();  ///< jumps to its end; `Then` is called
  void Rewind();    ///< to its beginning, the delay included, and waits there
  void Play();
  void Restart();
  void GoTo(float seconds);  ///< after the delay; goes on from there when it was playing

  /// `co_await tween.Finished()`: when it has ended or was stopped.
  Awaited<detail::ConditionWait> Finished() const;

 private:
  friend class Elements;
  struct State;
  /// Reads where the change begins, once it does, and gives back what sets each part of the way.
  using Begin = std::function<std::function<void(float)>()>;
  static Tween Start(const corvane::Tracked& target, float seconds, Begin begin);
  static void StepAll();
  static void StopAll();

  std::shared_ptr<State> state_;
};

/// A tween that a template sets on an object, found by its id.
class TweenAnimation : public Component {
 public:
  enum class Kind : std::uint8_t { Position, Size, Scale, Rotation, Opacity, Color };

  void Bind(Binding& bind) override;
  void OnStarted() override;

  const std::string& Id() const { return settings_.id; }
  float Duration() const { return settings_.duration; }
  /// Made, and waiting, when first asked for.
  Tween& GetTween();
  /// The same animation on another object.
  TweenAnimation& CopyTo(SceneObject& object) const;

 private:
  struct Settings {
    std::string id;
    Kind kind = Kind::Scale;
    Vec2 to{1, 1};     // position, size, scale
    float amount = 1;  // rotation, opacity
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
