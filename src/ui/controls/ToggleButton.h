#pragma once

#include <string>
#include <vector>

#include "engine/Binding.h"

namespace engine {
class Button;
}

namespace corvane {

/// A switch made of two buttons. Only the one for the current state is visible.
class ToggleButton : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  engine::Callbacks<ToggleButton&> onToggleEvent;  ///< only called after taps
  bool Active() const { return active_; }
  void setToggle(bool active);

 private:
  engine::Ref<engine::Button> defaultButton_;
  engine::Ref<engine::Button> activeButton_;
  bool active_ = false;
};

/// A button that changes to the next state and picture with each tap.
class SimpleStateCyclingButton : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  int CurrentState() const { return currentState_; }
  /// Returns false and changes nothing if the state does not exist.
  bool SetToState(int state);
  void SetToNextState();

 private:
  std::vector<std::string> stateSprites_;
  bool dontAutoCycle_ = false;
  int currentState_ = 0;
};

}  // namespace corvane
