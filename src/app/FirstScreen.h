#pragma once

#include <string>
#include <vector>

#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "ui/ScreenController.h"

namespace corvane {

/// Stands in until the login has its screens: connects to the realm and shows the screen elements at work.
class FirstScreen : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;

  void ShowPage(std::size_t page);
  void OpenDialog();

 private:
  engine::Routine ConnectAndLogIn();
  void Say(std::string_view status, bool good);

  engine::Ref<engine::Text> status_;
  engine::Ref<engine::Text> account_;
  engine::Ref<engine::SceneObject> list_;
  std::vector<engine::Ref<engine::SceneObject>> pages_;
  std::vector<engine::Ref<engine::Toggle>> tabs_;
  engine::Prototype<engine::Text> row_;
};

}  // namespace corvane
