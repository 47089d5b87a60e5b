#pragma once

#include <memory>

#include "engine/scene/Component.h"
#include "net/TapShieldType.h"

namespace corvane {

/// Blocks taps until the last copy is destroyed.
using ShieldHold = std::shared_ptr<void>;

/// Covers everything while the game waits. Shows a spinner if it takes longer.
class WaitingShields : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

  ShieldHold Request(TapShieldType type);
  bool IsActive() const { return shown_ + invisible_ > 0; }
  /// False lets taps through and hides the shields.
  void Enable(bool enabled);
  /// Blocks taps for a moment.
  void HoldTapsBack();

 private:
  static constexpr double DELAY_TILL_WAIT_SHIELD = 0.5;
  void Refresh();
  engine::Routine ShowSpinnerLater();
  engine::Routine LetTapsThroughLater();

  engine::Ref<engine::SceneObject> waitingTapShield_;
  engine::Ref<engine::SceneObject> spinner_;
  engine::RoutineHandle spinnerDelay_;
  engine::RoutineHandle moment_;
  int shown_ = 0;
  int invisible_ = 0;
  bool holdsTapsBack_ = false;
  bool enabled_ = true;
};

}  // namespace corvane
