/*
 * Declares the on-screen step rate counter, which is controlled through static functions and
 * updates its four texts as it steps.
 */
#pragma once

#include <array>
#include <deque>

#include "engine/Binding.h"
#include "engine/scene/Component.h"

namespace engine {
class Text;
}

namespace corvane {

/// Shows the steps per second: current, average and minimum.
class FPSCounter : public engine::Component {
 public:
  // Counts steps, not seconds: at 64 steps per second the average and minimum cover the last two
  // seconds.
  static constexpr std::size_t FPS_HISTORY_LENGTH = 128;

  static bool IsShown();
  static void SetShown(bool shown);

  void Bind(engine::Binding& bind) override;
  void OnEnabled() override;
  void OnStep() override;

 private:
  void Show(const engine::Ref<engine::Text>& text, const char* name, double rate);

  engine::Ref<engine::Text> oneSecond_, average_, lowest_, now_;
  double lastRealTime_ = 0, timeCount_ = 0;
  int frameCount_ = 0;
  std::deque<double> instantFPS_;
};

}  // namespace corvane
