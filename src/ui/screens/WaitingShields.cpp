#include "ui/screens/WaitingShields.h"

#include "engine/Binding.h"

namespace corvane {

void WaitingShields::Bind(engine::Binding& bind) {
  bind("waitingTapShield", waitingTapShield_);
  bind("spinner", spinner_);
}

ShieldHold WaitingShields::Request(TapShieldType type) {
  if (type == TapShieldType::None) return nullptr;
  return Count(type == TapShieldType::Show ? &WaitingShields::shown_ : &WaitingShields::invisible_);
}

std::shared_ptr<void> WaitingShields::LetTapsThrough() { return Count(&WaitingShields::lettingThrough_); }

std::shared_ptr<void> WaitingShields::Count(int WaitingShields::*holds) {
  ++(this->*holds);
  Refresh();
  return std::shared_ptr<void>(this, Bound(this, [this, holds](void*) {
                                 --(this->*holds);
                                 Refresh();
                               }));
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
  waitingTapShield_->SetActive((IsActive() && lettingThrough_ == 0) || holdsTapsBack_);
  if (shown_ == 0 || lettingThrough_ > 0) {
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
