#pragma once

#include <string>
#include <vector>

#include "engine/Binding.h"

namespace engine {
class Button;
}

namespace corvane {

/// A switch of two buttons, of which one shows: that for off or that for on.
class ToggleButton : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  engine::Callbacks<ToggleButton&> onToggleEvent;  ///< after taps only
  bool Active() const { return active_; }
  void setToggle(bool active);

 private:
  engine::Ref<engine::Button> defaultButton_;
  engine::Ref<engine::Button> activeButton_;
  bool active_ = false;
};

/// A button whose picture steps through its states.
class SimpleStateCyclingButton : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  int CurrentState() const { return currentState_; }
  /// False, and nothing changes, for a state that it does not have.
  bool SetToState(int state);
  void SetToNextState();

 private:
  std::vector<std::string> stateSprites_;
  bool dontAutoCycle_ = false;
  int currentState_ = 0;
};

}  // namespace corvane
