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
  friend class Tweens;
  struct State;
  explicit Tween(std::shared_ptr<State> state) : state_(std::move(state)) {}
  static Tween Start(const corvane::Tracked& target, float seconds, std::function<std::function<void(float)>()> begin);
  std::shared_ptr<State> state_;
};

/// A tween that a template sets on an object, found by its id.
class TweenAnimation : public Component {
 public:
  enum class Kind : std::uint8_t { Position, Size, Scale, Rotation, Opacity, Color };

  void Bind(Binding& bind) override;
  void OnEnabled() override;

  const std::string& Id() const { return id_; }
  float Duration() const { return duration_; }
  /// The running or waiting tween; made when first asked for.
  Tween& GetTween();
  /// The same animation for another object.
  TweenAnimation& CopyTo(SceneObject& object) const;

 private:
  std::string id_;
  Kind kind_ = Kind::Scale;
  Vec2 to_{1, 1};
  float amount_ = 1;
  engine::Color color_;
  float duration_ = 0.3f;
  float delay_ = 0;
  std::string easing_ = "OutQuad";
  std::int32_t loops_ = 1;
  bool swing_ = false;
  bool relative_ = false;
  bool playAtOnce_ = true;
  Tween tween_;
};

}  // namespace engine
