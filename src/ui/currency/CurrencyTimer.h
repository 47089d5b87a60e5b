#pragma once

#include <string>

#include "engine/Binding.h"
#include "foundation/DateTime.h"

namespace engine {
class Text;
}

namespace corvane {

class CurrencyTextControl;

/// Counts down to the next unit of a currency that refills. The server grants it; when that is overdue, it is reminded.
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
  DateTime nextUpdateTime_;  ///< until then the server is left in peace
};

/// Switches between the two: what the player has of a currency, and when more of it comes. One that does not refill
/// only shows its amount.
class CurrencyTimerToggle : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void SetCurrencyType(std::string key);
  /// As the player left it.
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
