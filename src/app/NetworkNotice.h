#pragma once

#include "engine/scene/Component.h"
#include "net/PingMonitor.h"

namespace corvane {

/// Tells the player that the connection is being restored, and measures it while it exists. A tap closes the message.
/// Players who have waited for long behind a shield can go back to the login.
class NetworkNotice : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnStep() override;

 private:
  void Measure(bool loggedIn);

  engine::Ref<engine::SceneObject> overlay_, leaveButton_;
  bool dismissed_ = false;
  engine::StepHold focus_ = engine::Driver::Current().OnFocus([this](bool) { dismissed_ = false; });
  double blocked_ = 0;           // seconds since the player's last chance to tap
  bool waitsForServer_ = false;  // since then, the connection was lost
  bool measures_ = false;
  PingMonitor pings_;
};

}  // namespace corvane
