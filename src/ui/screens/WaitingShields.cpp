#include "ui/screens/WaitingShields.h"

#include "engine/Binding.h"

namespace corvane {

void WaitingShields::Bind(engine::Binding& bind) {
  bind("waitingTapShield", waitingTapShield_);
  bind("spinner", spinner_);
}

ShieldHold WaitingShields::Request(TapShieldType type) {
  if (type == TapShieldType::None) return nullptr;
  int WaitingShields::*const count =
      type == TapShieldType::Show ? &WaitingShields::shown_ : &WaitingShields::invisible_;
  ++(this->*count);
  Refresh();
  return ShieldHold(this, Bound(this, [this, count](void*) {
                      --(this->*count);
                      Refresh();
                    }));
}

void WaitingShields::Enable(bool enabled) {
  enabled_ = enabled;
  Refresh();
}

void WaitingShields::HoldTapsBack() {
  moment_.Stop();
  moment_ = Run(LetTapsThroughLater());
}

engine::Routine WaitingShields::LetTapsThroughLater() {
  holdsTapsBack_ = true;
  Refresh();
  co_await engine::RealSeconds(0.25);
  holdsTapsBack_ = false;
  Refresh();
}

void WaitingShields::Refresh() {
  waitingTapShield_->SetActive(enabled_ && (IsActive() || holdsTapsBack_));
  if (shown_ == 0 || !enabled_) {
    spinnerDelay_.Stop();
    spinner_->SetActive(false);
  } else if (!spinnerDelay_.Running() && !spinner_->ActiveSelf()) {
    spinnerDelay_ = Run(ShowSpinnerLater());
  }
}

engine::Routine WaitingShields::ShowSpinnerLater() {
  co_await engine::RealSeconds(DELAY_TILL_WAIT_SHIELD);
  spinner_->SetActive(true);
}

}  // namespace corvane
