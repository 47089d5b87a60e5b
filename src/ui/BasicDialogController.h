#pragma once

#include <functional>

#include "ui/ScreenDialogController.h"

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
  void DialogDidCancel() override;

  /// Called after the others who listen, and when the dialog has closed: they may open the next one.
  std::function<void()> onConfirmed;
  std::function<void()> onCancelled;

  engine::Ref<engine::Text> DialogTitleText;
  engine::Ref<engine::Text> DialogMessage;
  engine::Ref<engine::Button> CancelButton;
  engine::Ref<engine::Button> ConfirmButton;
  engine::Ref<engine::Button> MiddleButton;  ///< for dialogs that have a use for it
  engine::Ref<engine::Text> CancelButtonText;
  engine::Ref<engine::Text> ConfirmButtonText;
  engine::Ref<engine::Text> MiddleButtonText;
  engine::Ref<engine::InputField> InputField;
  /// For long messages, in place of `DialogMessage`; one that would be higher moves here by itself.
  engine::Ref<engine::SceneObject> scrollviewObject;
  engine::Ref<engine::Text> scrollviewMessage;
};

}  // namespace corvane
