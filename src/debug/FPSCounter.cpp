/*
 * Measures the time between steps and shows rates derived from it. One counter object is shared by
 * the whole program: SetShown builds it when first needed and later only switches it on or off.
 */
#include "debug/FPSCounter.h"

#include <algorithm>
#include <cstdio>
#include <numeric>

#include "engine/Templates.h"
#include "engine/ui/Text.h"
#include "foundation/Clock.h"

namespace corvane {
namespace {

engine::Ref<engine::SceneObject>& TheCounter() {
  static engine::Ref<engine::SceneObject> counter;
  return counter;
}

}  // namespace

bool FPSCounter::IsShown() { return TheCounter() && TheCounter()->ActiveSelf(); }

void FPSCounter::SetShown(bool shown) {
  auto& counter = TheCounter();
  if (!counter && shown) {
    counter = engine::Ref(&engine::Templates::Build("FPSCounter", nullptr));
    counter->Survive();
  }
  if (counter) counter->SetActive(shown);
}

void FPSCounter::Bind(engine::Binding& bind) {
  bind("oneSecond", oneSecond_);
  bind("average", average_);
  bind("lowest", lowest_);
  bind("now", now_);
}

// Restarts the measurement, so time spent hidden does not count as one very long step.
void FPSCounter::OnEnabled() { lastRealTime_ = Clock::Seconds(); }

void FPSCounter::OnStep() {
  const double time = Clock::Seconds(), duration = time - lastRealTime_;
  lastRealTime_ = time;
  // Avoids dividing by zero below and keeps negative durations out of the history.
  if (duration <= 0) return;
  ++frameCount_;
  timeCount_ += duration;
  if (timeCount_ >= 1) {
    // Divides by the real time passed: 60 steps in 1.2 seconds give 50.00.
    Show(oneSecond_, "FPS", frameCount_ / timeCount_);
    frameCount_ = 0;
    timeCount_ = 0;
  }
  if (instantFPS_.size() == FPS_HISTORY_LENGTH) instantFPS_.pop_front();
  instantFPS_.push_back(1 / duration);
  const double sum = std::accumulate(instantFPS_.begin(), instantFPS_.end(), 0.0);
  // Averages the rates, not the times: steps of 0.01 and 0.04 seconds give (100 + 25) / 2 = 62.5,
  // although two steps in 0.05 seconds are 40 per second.
  Show(average_, "avg", sum / static_cast<double>(instantFPS_.size()));
  Show(lowest_, "min", std::ranges::min(instantFPS_));
  Show(now_, "inst", instantFPS_.back());
}

void FPSCounter::Show(const engine::Ref<engine::Text>& text, const char* name, double rate) {
  char words[40];
  std::snprintf(words, sizeof words, "%s: %.2f", name, rate);
  text->SetText(words);
  text->SetColor(rate < 10   ? engine::Color{255, 60, 60}
                 : rate < 30 ? engine::Color{255, 230, 60}
                 : rate < 59 ? engine::Color{255, 255, 255}
                             : engine::Color{90, 230, 90});
}

}  // namespace corvane
