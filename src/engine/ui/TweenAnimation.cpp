/*
 * Lets a template describe a tween through bound settings. The tween itself is built from them on
 * the first call of GetTween, which OnStarted makes if the animation is to play at once; otherwise
 * it waits for other code to ask for it and play it.
 */
#include "engine/Binding.h"
#include "engine/ui/Tween.h"

namespace engine {

namespace {

using Kind = TweenAnimation::Kind;
// Pairs each kind with its name in templates, for Bind.
constexpr std::pair<Kind, std::string_view> kinds[] = {{Kind::Position, "position"}, {Kind::Size, "size"},
                                                       {Kind::Scale, "scale"},       {Kind::Rotation, "rotation"},
                                                       {Kind::Opacity, "opacity"},   {Kind::Color, "color"}};

}  // namespace

void TweenAnimation::Bind(Binding& bind) {
  Settings& s = settings_;
  bind.Value("id", s.id, s.id);
  bind.Value("kind", s.kind, s.kind, kinds);
  bind.Value("to", s.to, s.to);
  bind.Value("amount", s.amount, s.amount);
  bind.Value("color", s.color, s.color);
  bind.Value("duration", s.duration, s.duration);
  bind.Value("delay", s.delay, s.delay);
  bind.Value("easing", s.easing, s.easing);
  bind.Value("loops", s.loops, s.loops);
  bind.Value("swing", s.swing, s.swing);
  bind.Value("playAtOnce", s.playAtOnce, s.playAtOnce);
}

void TweenAnimation::OnStarted() {
  if (settings_.playAtOnce) GetTween().Play();
}

Tween& TweenAnimation::GetTween() {
  // The settings are read once; changing them after this point does not affect the tween.
  if (made_) return tween_;
  made_ = true;
  const Settings& s = settings_;
  switch (s.kind) {
    case Kind::Position:
      tween_ = Tween::Position(Object(), s.to, s.duration);
      break;
    case Kind::Size:
      tween_ = Tween::Size(Object(), s.to, s.duration);
      break;
    case Kind::Scale:
      tween_ = Tween::Scale(Object(), s.to, s.duration);
      break;
    case Kind::Rotation:
      tween_ = Tween::Rotation(Object(), s.amount, s.duration);
      break;
    case Kind::Opacity:
      tween_ = Tween::Opacity(Object(), s.amount, s.duration);
      break;
    case Kind::Color:
      tween_ = Tween::Tint(Object(), s.color, s.duration);
      break;
  }
  // A new tween is already listed as playing, so Rewind is needed to pause it until someone calls
  // Play.
  tween_.Ease(s.easing).Delay(s.delay).Loop(s.loops, s.swing).Rewind();
  return tween_;
}

TweenAnimation& TweenAnimation::CopyTo(SceneObject& object) const {
  TweenAnimation& copy = object.Add<TweenAnimation>();
  // Copies only the settings, so the copy builds its own tween for its own object.
  copy.settings_ = settings_;
  return copy;
}

}  // namespace engine
