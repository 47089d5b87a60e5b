#pragma once

#include "engine/scene/Component.h"
#include "net/PingMonitor.h"

namespace corvane {

/// Tells the player that the connection is being restored, and measures it while it exists. A tap closes the message.
class NetworkNotice : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnStep() override;

 private:
  engine::Ref<engine::SceneObject> overlay_;
  bool dismissed_ = false;
  engine::StepHold focus_ = engine::Driver::Current().OnFocus([this](bool) { dismissed_ = false; });
  bool measures_ = false;
  PingMonitor pings_;
};

}  // namespace corvane
