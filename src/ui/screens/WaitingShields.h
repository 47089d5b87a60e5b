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
  /// Lets taps through and hides the shields until the last copy is destroyed.
  std::shared_ptr<void> LetTapsThrough();
  /// Blocks taps for a moment.
  void HoldTapsBack();

 private:
  static constexpr double DELAY_TILL_WAIT_SHIELD = 0.5;
  /// Returns an object that is counted while it exists.
  std::shared_ptr<void> Count(int WaitingShields::*holds);
  void Refresh();
  engine::Routine ShowSpinnerLater();
  engine::Routine LetTapsThroughLater();

  engine::Ref<engine::SceneObject> waitingTapShield_;
  engine::Ref<engine::SceneObject> spinner_;
  engine::RoutineHandle spinnerDelay_;
  engine::RoutineHandle moment_;
  int shown_ = 0;
  int invisible_ = 0;
  int lettingThrough_ = 0;
  bool holdsTapsBack_ = false;
};

}  // namespace corvane
