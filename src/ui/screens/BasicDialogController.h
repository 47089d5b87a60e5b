#pragma once

#include <functional>

#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class InputField;
class Text;
}  // namespace engine

namespace corvane {

/// The standard message: a title, a text and up to three buttons; and a field, when it asks for something.
class BasicDialogController : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  void DialogDidConfirm() override;

  /// Called when the dialog was confirmed and has closed, with what stood in its field.
  std::function<void(const std::string& typed)> onTextConfirmed;

  engine::Ref<engine::Text> DialogTitleText;
  engine::Ref<engine::Text> DialogMessage;
  engine::Ref<engine::Button> CancelButton;
  engine::Ref<engine::Button> ConfirmButton;
  engine::Ref<engine::Button> MiddleButton;  ///< for dialogs that have a use for it
  engine::Ref<engine::Text> CancelButtonText;
  engine::Ref<engine::Text> ConfirmButtonText;
  engine::Ref<engine::Text> MiddleButtonText;
  engine::Ref<engine::InputField> InputField;
  engine::Ref<engine::SceneObject> CloseButton;  ///< the cross in the corner of some
  /// For long messages, in place of `DialogMessage`; one that would be higher moves here by itself.
  engine::Ref<engine::SceneObject> scrollviewObject;
  engine::Ref<engine::Text> scrollviewMessage;
};

}  // namespace corvane
