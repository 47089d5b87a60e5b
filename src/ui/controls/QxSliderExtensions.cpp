/*
 * Sets sliders that may be absent, at once or over several frames. The animated form turns the
 * distance into a number of frames and starts a coroutine that sets one value per frame, then
 * calls the callback.
 */
#include "ui/controls/QxSliderExtensions.h"

#include "engine/ui/Slider.h"
#include "foundation/Numbers.h"

namespace corvane {

namespace {

engine::Routine Animate(engine::Slider* slider, float from, float to, int frames, std::function<void()> callback) {
  // Both ends are included, so 30 frames set 31 values.
  for (int i = 0; i <= frames; ++i) {
    slider->SetValue(engine::Lerp(from, to, static_cast<float>(i) / static_cast<float>(frames)));
    co_await engine::NextFrame();
  }
  if (callback) callback();
}

/// Keeps small values visible.
float Visible(float value) { return value > 0 ? std::max(value, 0.01f) : value; }

}  // namespace

void SafeSetValue(const engine::Ref<engine::Slider>& slider, float value) {
  if (slider) slider->SetValue(value);
}

void SafeSetValue(const engine::Ref<engine::Slider>& slider, float value, float max) {
  SafeSetValue(slider, value / max);
}

engine::RoutineHandle SafeSetValueAnimated(const engine::Ref<engine::Slider>& slider, float startValue, float endValue,
                                           int animFrames, std::function<void()> callback) {
  // Without a slider the callback is not called either.
  if (!slider) return {};
  const float from = Visible(startValue), to = Visible(endValue);
  // With 60 frames for the full length, moving from 0.25 to 0.75 takes 30. The minimum keeps
  // Animate from dividing by zero when both ends are equal.
  const int frames = std::max(2, TruncateToInt32(static_cast<float>(animFrames) * (to - from)));
  return engine::Run(Animate(slider.Get(), from, to, frames, std::move(callback)), slider.Get());
}

}  // namespace corvane
