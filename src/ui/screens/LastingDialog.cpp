#include "ui/screens/LastingDialog.h"

#include "engine/Routine.h"
#include "session/Session.h"

namespace corvane {

static engine::Routine ShowAgainWhenLost(BasicDialogContent content, engine::Ref<BasicDialogController> dialog) {
  const auto isClosed = [&dialog] { return !dialog; };
  co_await engine::Until(isClosed);
  if (Session::Current().HasLocalPlayer() && !Session::Current().LoggedIn()) PresentLastingDialog(content);
}

void PresentLastingDialog(BasicDialogContent content, const OnBasicDialogControllerOperationCompleted& then) {
  content.ignoresShields = true;  // a screen that still loads must not block the button
  BasicDialogPresenter::PresentDefaultBasicDialog(content, [content, then](BasicDialogController* dialog) {
    if (dialog) dialog->CancelOnDialogDividerClick = false;
    if (dialog && content.onConfirmed) engine::Run(ShowAgainWhenLost(content, engine::Ref(dialog)));
    then(dialog);
  });
}

}  // namespace corvane
