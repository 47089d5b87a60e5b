/*
 * Binds the parts of a dialog template to fields, sends clicks on its two main buttons to the
 * cancel and confirm handlers, and moves a message that is too tall into the scroll view when the
 * screen begins.
 */
#include "ui/screens/BasicDialogController.h"

#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void BasicDialogController::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScreenDialogController::Bind(bind);
  bind("DialogTitleText", DialogTitleText);
  bind("DialogMessage", DialogMessage);
  bind("InputField", InputField, Optional);
  bind("scrollviewObject", scrollviewObject, Optional);
  bind("scrollviewMessage", scrollviewMessage, Optional);
  bind("CancelButton", CancelButton);
  bind("MiddleButton", MiddleButton, Optional);
  bind("ConfirmButton", ConfirmButton);
  bind("close", CloseButton, Optional);
  // The labels are looked up from the buttons, so this has to come after the buttons are bound.
  CancelButtonText = GetTextLabel(CancelButton);
  MiddleButtonText = GetTextLabel(MiddleButton);
  ConfirmButtonText = GetTextLabel(ConfirmButton);
}

void BasicDialogController::OnCreated() {
  if (CancelButton) CancelButton->onClick.Add([this] { DialogDidCancel(); });
  if (ConfirmButton) ConfirmButton->onClick.Add([this] { DialogDidConfirm(); });
}

void BasicDialogController::BeginScreen() {
  if (!DialogMessage || !DialogMessage->Object().ActiveSelf() || !scrollviewObject || !scrollviewMessage) return;
  // With a preferred view height of 400, a message 300 high stays where it is and one 500 high
  // moves to the scroll view.
  if (DialogMessage->Object().Size().y <= engine::Layout::PreferredSize(*scrollviewObject).y) return;
  scrollviewMessage->SetText(DialogMessage->GetText());
  scrollviewObject->SetActive(true);
  DialogMessage->Object().SetActive(false);
}

void BasicDialogController::DialogDidConfirm() {
  // Copied before the base call, because confirming closes the dialog. Without an input field the
  // callback gets an empty string.
  const std::string typed = InputField ? InputField->GetText() : std::string();
  ScreenDialogController::DialogDidConfirm();
  if (onTextConfirmed) onTextConfirmed(typed);
}

}  // namespace corvane
