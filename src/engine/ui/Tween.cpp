/*
 * Runs timed changes of object properties. Each factory wraps its property in a begin function and
 * gives it to Start, which puts a shared State into the running list. StepAll then advances each
 * playing state by the frame time, and Show turns the elapsed time into an eased progress and
 * applies it. Tween objects are mere handles to that State, so settings and controls called on any
 * copy affect the same animation. A state leaves the list at the end of a step in which it is no
 * longer playing.
 */
#include "engine/ui/Tween.h"

#include "engine/Driver.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Graphic.h"
#include "foundation/Logger.h"

namespace engine {

struct Tween::State {
  // Owns the running states, so a tween goes on after its last handle is gone.
  static inline std::vector<std::shared_ptr<State>> running;

  corvane::Tracked::Watch target;
  Begin begin;
  std::function<void(float)> set;  // set when it starts
  float duration = 0;
  float delay = 0;
  Easing easing = EasingNamed("OutQuad");
  int loops = 1;
  bool swing = false;
  bool realTime = false;
  std::function<void()> finished;

  float elapsed = 0;  // includes the delay
  bool playing = true;
  // Mirrors membership in running, so that List never adds a state twice and a step never advances
  // it twice.
  bool listed = false;

  /// Shows the state at a time after the delay. Returns true at the end.
  bool Show(float time) {
    // The start value is read only now, after the delay, so it includes changes made since the
    // tween was created.
    if (!set) set = begin();
    // Without a duration, a finite tween counts all its rounds as done and ends at its first
    // showing.
    const float rounds = duration > 0 ? time / duration : static_cast<float>(std::abs(loops));
    const bool ended = loops >= 0 && rounds >= static_cast<float>(loops);
    float round = std::floor(rounds), part = rounds - round;
    // Holds the last round at its end instead of starting another. With 2 loops of 1 second, time
    // 2.3 gives round 1 and part 1; with swing that round runs backward, so the tween ends on its
    // start value.
    if (ended) round = static_cast<float>(loops - 1), part = 1;
    const bool back = swing && std::fmod(round, 2.0f) == 1;
    set(easing(back ? 1 - part : part));
    return ended;
  }

  static void List(const std::shared_ptr<State>& state) {
    if (!std::exchange(state->listed, true)) running.push_back(state);
  }

  void End() {
    // Cleared before the callback, so that the callback can call Restart and the tween stays
    // playing. The callback is copied because it may replace itself through Then.
    playing = false;
    if (const auto then = finished) then();
  }
};

Tween Tween::Start(const corvane::Tracked& target, float seconds, Begin begin) {
  Tween tween;
  tween.state_ = std::make_shared<State>();
  tween.state_->target = target.Life();
  tween.state_->duration = seconds;
  tween.state_->begin = std::move(begin);
  State::List(tween.state_);
  return tween;
}

void Tween::StepAll() {
  const Driver& driver = Driver::Current();
  auto& running = State::running;
  const std::size_t count = running.size();  // tweens added during the loop start with the next step
  for (std::size_t i = 0; i < count; ++i) {
    // The copied pointer stays valid when a callback starts a tween and the vector grows.
    const std::shared_ptr<State> state = running[i];
    // A tween whose target is gone ends silently, without calling its finished callback.
    if (state->target.expired()) state->playing = false;
    if (!state->playing) continue;
    state->elapsed += static_cast<float>(state->realTime ? driver.UnscaledDeltaTime() : driver.DeltaTime());
    corvane::Logger::Guard([&] {
      if (state->elapsed >= state->delay && state->Show(state->elapsed - state->delay)) state->End();
    });
  }
  std::erase_if(running, [](const auto& state) {
    state->listed = state->playing;
    return !state->playing;
  });
}

void Tween::StopAll() { State::running.clear(); }

// --- properties ---

Tween Tween::Position(SceneObject& target, Vec2 to, float seconds) {
  return Start(target, seconds, [&target, to] {
    // The target is captured by reference; the check of its life before each showing is what keeps
    // this reference valid.
    return [&target, from = target.GetPlace().position, to](float part) { target.SetPosition(Lerp(from, to, part)); };
  });
}

Tween Tween::Size(SceneObject& target, Vec2 to, float seconds) {
  return Start(target, seconds, [&target, to] {
    return [&target, from = target.GetPlace().size, to](float part) { target.SetSize(Lerp(from, to, part)); };
  });
}

Tween Tween::Scale(SceneObject& target, Vec2 to, float seconds) {
  return Start(target, seconds, [&target, to] {
    return [&target, from = target.GetPlace().scale, to](float part) { target.SetScale(Lerp(from, to, part)); };
  });
}

Tween Tween::Rotation(SceneObject& target, float toDegrees, float seconds) {
  return Start(target, seconds, [&target, toDegrees] {
    return [&target, from = target.GetPlace().rotation, toDegrees](float part) {
      // Reads the whole place afresh each time, so tweens that move or resize the same object
      // meanwhile are not undone.
      Place place = target.GetPlace();
      place.rotation = Lerp(from, toDegrees, part);
      target.SetPlace(place);
    };
  });
}

Tween Tween::Opacity(SceneObject& target, float to, float seconds) {
  CanvasGroup& group = target.GetOrAdd<CanvasGroup>();
  // The tween is tied to the life of the group, not of the object, because the group is what it
  // changes.
  return Start(group, seconds, [&group, to] {
    return [&group, from = group.Opacity(), to](float part) { group.SetOpacity(Lerp(from, to, part)); };
  });
}

Tween Tween::Tint(SceneObject& target, Color to, float seconds) {
  Graphic* graphic = target.Get<Graphic>();
  if (!graphic) throw corvane::ArgumentError("Found nothing to colour on " + target.Path());
  return Start(*graphic, seconds, [graphic, to] {
    return [graphic, from = graphic->GetColor(), to](float part) {
      const auto mix = [part](int a, int b) {
        // Curves may exceed the range from 0 to 1. At a progress of 1.1, a channel going from 0 to
        // 255 would reach about 280 and wrap around in 8 bits without the clamp.
        return static_cast<std::uint8_t>(
            std::clamp(std::round(Lerp(static_cast<float>(a), static_cast<float>(b), part)), 0.0f, 255.0f));
      };
      graphic->SetColor({mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), mix(from.a, to.a)});
    };
  });
}

Tween Tween::Number(const corvane::Tracked& owner, float from, float to, float seconds,
                    std::function<void(float)> set) {
  return Start(owner, seconds,
               [from, to, set = std::move(set)] { return [from, to, set](float part) { set(Lerp(from, to, part)); }; });
}

// --- settings ---

Tween& Tween::Ease(std::string_view easing) {
  if (state_) state_->easing = EasingNamed(easing);
  return *this;
}

Tween& Tween::Delay(float seconds) {
  if (state_) state_->delay = seconds;
  return *this;
}

Tween& Tween::Loop(int times, bool swing) {
  if (!state_) return *this;
  state_->loops = times == 0 ? 1 : times;
  state_->swing = swing;
  return *this;
}

Tween& Tween::RealTime() {
  if (state_) state_->realTime = true;
  return *this;
}

Tween& Tween::Then(std::function<void()> finished) {
  if (state_) state_->finished = std::move(finished);
  return *this;
}

// --- control ---

bool Tween::Playing() const { return state_ && state_->playing && !state_->target.expired(); }

void Tween::Stop() {
  if (state_) state_->playing = false;
}

void Tween::Complete() {
  // A tween that has ended or was stopped is left alone, so its callback does not run again.
  if (!Playing()) return;
  const float rounds = state_->loops > 0 ? static_cast<float>(state_->loops) : 1;
  state_->Show(state_->duration * rounds);
  state_->End();
}

void Tween::Rewind() {
  if (!state_ || state_->target.expired()) return;
  state_->playing = false;
  state_->elapsed = 0;
  // A tween that never started has not changed its target, and showing it here would read the
  // start value too early.
  if (state_->set) state_->Show(0);
}

void Tween::Play() {
  if (!state_ || state_->target.expired()) return;
  // Keeps the elapsed time, so a paused tween resumes where it stopped. One that has already ended
  // would end again in the next step; Restart rewinds first.
  state_->playing = true;
  State::List(state_);
}

void Tween::Restart() {
  Rewind();
  Play();
}

void Tween::GoTo(float seconds) {
  if (!state_ || state_->target.expired()) return;
  // The elapsed time includes the delay: after Delay(0.5f), GoTo(1) stores 1.5. A paused tween
  // shows the new state but does not finish.
  state_->elapsed = state_->delay + seconds;
  if (state_->Show(seconds) && state_->playing) state_->End();
}

Awaited<detail::ConditionWait> Tween::Finished() const {
  // The captured copy keeps the state alive while a routine waits.
  const auto ended = [tween = *this] { return !tween.Playing(); };
  return Until(ended);
}

}  // namespace engine
