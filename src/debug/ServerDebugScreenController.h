#pragma once

#include "ui/screens/ScreenController.h"

namespace engine {
class InputField;
class Text;
}  // namespace engine

namespace corvane {

/// "ServerDebug": selects another game server until the program ends, and skips tutorials.
class ServerDebugScreenController : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override { ShowState(); }

 private:
  void OnForceServerIP();
  void ShowState();

  engine::Ref<engine::InputField> inputField_;
  engine::Ref<engine::Text> stateText_;
};

}  // namespace corvane
