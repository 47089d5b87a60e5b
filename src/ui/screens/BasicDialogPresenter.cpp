/*
 * Turns a content description into a dialog on screen. The static functions load a dialog by its
 * screen key, fill it from the content, push it unless the content says otherwise, and then hand
 * it to the caller's callback. The component form reads the same content from a template and takes
 * the same path. TellFailure picks title and text for a failed request and ends in the default
 * dialog.
 */
#include "ui/screens/BasicDialogPresenter.h"

#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "foundation/LocalizationService.h"
#include "foundation/Logger.h"
#include "net/CommsManager.h"
#include "protocol/base.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"
#include "ui/texts/TextLocalizationController.h"

namespace corvane {
namespace {

template <class Part>
void Show(const engine::Ref<Part>& part, bool shown) {
  if (part) part->Object().SetActive(shown);
}

}  // namespace

void BasicDialogContent::FillIn(BasicDialogController& dialog) const {
  const auto say = [](const engine::Ref<engine::Text>& label, const std::string& text) {
    // The text may be a key or finished text. If the lookup gives nothing, the text itself is
    // shown, so composed messages pass through unchanged.
    const std::string localized = Services::Get<LocalizationService>().GetLocalizedString(text);
    NullSafeSetText(label, localized.empty() ? text : localized);
    // Otherwise the template's text would return when the dialog is shown again or the language changes.
    if (auto* own = label ? label->Object().Get<TextLocalizationController>() : nullptr) own->textId = text;
  };
  Show(dialog.CancelButton, showsCancelButton);
  Show(dialog.InputField, showInputText);
  if (!cancelButtonTitle.empty()) say(dialog.CancelButtonText, cancelButtonTitle);
  if (!confirmButtonTitle.empty()) say(dialog.ConfirmButtonText, confirmButtonTitle);
  say(dialog.DialogTitleText, title);
  const bool hasReason = message != "label_error";  // the server refuses with this text if it gives no reason
  say(showAsScrollView ? dialog.scrollviewMessage : dialog.DialogMessage, hasReason ? message : "error_pleasetryagain");
  Show(dialog.DialogMessage, !showAsScrollView);
  if (dialog.scrollviewObject) dialog.scrollviewObject->SetActive(showAsScrollView);
  dialog.onConfirmed = onConfirmed;
  // A cross in the template counts as a choice even if the content asks for no cancel button.
  const bool hasChoice = showsCancelButton || dialog.CloseButton;
  // With one button and no cross, cancelling runs onConfirmed. With a choice but no onCancelled,
  // the empty function is stored, so cancelling does not confirm by accident.
  dialog.onCancelled = onCancelled || hasChoice ? onCancelled : onConfirmed;
  dialog.onTextConfirmed = onTextConfirmed;
  // The dialog keeps the subscription, which ties the effect on the shields to the dialog and not
  // to this call.
  if (ignoresShields) dialog.Keep(Subscription(ScreenDirector::Director().LetTapsThroughShields()));
}

void BasicDialogPresenter::PresentBasicDialog(const std::string& screenKey, BasicDialogContent content,
                                              OnBasicDialogControllerOperationCompleted then) {
  ScreenDirector& director = ScreenDirector::Director();
  // Content and callback are moved into the lambda, so they do not depend on the caller's
  // variables when the dialog arrives.
  director.LoadDialogScreen(screenKey, [&director, screenKey, content = std::move(content),
                                        then = std::move(then)](BasicDialogController* dialog) {
    if (!dialog) {
      Logger::Warning("Failed to load BasicDialogController with key: ", Logger::LocalAndRemote,
                      {{"requestedScreenKey", screenKey}});
      // The callback also runs after a failed load, with null, so callers can react to it.
      return then(nullptr);
    }
    // Filled before the push, so that the final text is in place when BeginScreen measures its
    // height.
    content.FillIn(*dialog);
    if (content.pushDialog) director.PushDialog(*dialog);
    then(dialog);
  });
}

void BasicDialogPresenter::PresentDefaultBasicDialog(BasicDialogContent content,
                                                     OnBasicDialogControllerOperationCompleted then) {
  PresentBasicDialog(DEFAULT_BASIC_DIALOG_SCREEN_KEY, std::move(content), std::move(then));
}

void BasicDialogPresenter::PresentDefaultBasicCloseDialog(BasicDialogContent content,
                                                          OnBasicDialogControllerOperationCompleted then) {
  PresentBasicDialog(DEFAULT_BASIC_DIALOG_CLOSE_SCREEN_KEY, std::move(content), std::move(then));
}

void BasicDialogPresenter::Bind(engine::Binding& bind) {
  ScreenDialogPresenter::Bind(bind);
  bind.Value("Title", content_.title);
  bind.Value("Message", content_.message);
  bind.Value("ShowsCancelButton", content_.showsCancelButton, true);
  bind.Value("ShowInputText", content_.showInputText);
  bind.Value("CancelButtonTitle", content_.cancelButtonTitle, content_.cancelButtonTitle);
  bind.Value("ConfirmButtonTitle", content_.confirmButtonTitle, content_.confirmButtonTitle);
}

void BasicDialogPresenter::OnPresent() {
  // Passes a copy of the content, so the component can present its message again.
  PresentBasicDialog(ScreenKey, content_, Bound(this, [this](BasicDialogController& dialog) { ListenTo(dialog); }));
}

void TellFailure(ResponseResult result, const QxServerResponse* response, std::string title) {
  if (result == ResponseResult::CANCELLED) return;
  // Without a given title, a refusal gets "refusal_title" and the server's reason, while a missing
  // answer gets "label_error" and a fixed text. If the reason is itself "label_error", FillIn
  // replaces it with "error_pleasetryagain".
  if (title.empty()) title = response ? "refusal_title" : "label_error";
  TellPlayer(std::move(title), response ? response->failReasonStr : "errormessage_serverfailedrespond");
}

}  // namespace corvane
