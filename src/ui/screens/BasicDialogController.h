#pragma once

#include <functional>

#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class InputField;
class Text;
}  // namespace engine

namespace corvane {

/// The standard dialog with a title, a text, up to three buttons and an optional text field.
class BasicDialogController : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  void DialogDidConfirm() override;

  /// Called with the typed text after the dialog was confirmed and closed.
  std::function<void(const std::string& typed)> onTextConfirmed;

  engine::Ref<engine::Text> DialogTitleText;
  engine::Ref<engine::Text> DialogMessage;
  engine::Ref<engine::Button> CancelButton;
  engine::Ref<engine::Button> ConfirmButton;
  engine::Ref<engine::Button> MiddleButton;  ///< optional third button
  engine::Ref<engine::Text> CancelButtonText;
  engine::Ref<engine::Text> ConfirmButtonText;
  engine::Ref<engine::Text> MiddleButtonText;
  engine::Ref<engine::InputField> InputField;
  engine::Ref<engine::SceneObject> CloseButton;  ///< the cross in the corner, which some dialogs have
  /// Replaces `DialogMessage` for long texts. Texts that are too high use it automatically.
  engine::Ref<engine::SceneObject> scrollviewObject;
  engine::Ref<engine::Text> scrollviewMessage;
};

}  // namespace corvane
