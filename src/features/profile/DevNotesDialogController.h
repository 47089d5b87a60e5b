#pragma once

#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

/// "DevNotes": the news about this version. Opening it marks them as read.
class DevNotesDialogController : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

 private:
  engine::Ref<engine::Text> messageText_;
  engine::Ref<engine::Button> forumButton_;
};

}  // namespace corvane
