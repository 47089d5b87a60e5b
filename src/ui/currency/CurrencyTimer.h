#pragma once

#include <string>

#include "engine/Binding.h"
#include "foundation/DateTime.h"

namespace engine {
class Text;
}

namespace corvane {

class CurrencyTextControl;

/// Counts down to the next unit of a currency that refills. If the server does not send it in time, the timer requests
/// it.
class CurrencyTimer : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnEnabled() override;

  void SetCurrencyType(std::string key);

 private:
  engine::Routine Count();
  void Show();
  std::string TimeLeft();
  void AskServer(DateTime now);

  engine::Ref<engine::Text> textControl_;
  std::string localizationStringID_;
  std::string currencyType_;
  DateTime nextUpdateTime_;  ///< no request before this time
};

/// Switches between the balance of a currency and its timer. Currencies that do not refill only show the balance.
class CurrencyTimerToggle : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void SetCurrencyType(std::string key);
  /// Restores the player's last choice.
  void OnInitState();
  void OnToggleShow();

 private:
  void SetTimerState(bool shown);
  std::string Preference() const { return "timer_" + currencyType_; }

  std::string currencyType_;
  engine::Ref<CurrencyTimer> timer_;
  engine::Ref<engine::SceneObject> timerContainer_;
  engine::Ref<CurrencyTextControl> textControl_;
  engine::Ref<engine::SceneObject> textControlContainer_;
  bool saveToggleState_ = false;
  bool hideTextControlOnToggle_ = false;
  bool isTimed_ = false;
};

}  // namespace corvane
