#include "ui/screens/ScreenDialogController.h"

#include "ui/screens/ScreenDirector.h"

namespace corvane {

void ScreenDialogController::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind.PlaceRest("PlainCard");
  bind.Value("CancelOnDialogDividerClick", CancelOnDialogDividerClick, CancelOnDialogDividerClick);
  bind.Value("DismissAutomatically", DismissAutomatically, DismissAutomatically);
  bind.Action(
      "DialogDidConfirm", [this] { DialogDidConfirm(); }, engine::Need::Optional);
  bind.Action(
      "DialogDidCancel", [this] { DialogDidCancel(); }, engine::Need::Optional);
}

void ScreenDialogController::DialogDidConfirm() {
  onDialogConfirmed(*this);
  if (DismissAutomatically) CloseDialog();
  if (onConfirmed) onConfirmed();
}

void ScreenDialogController::DialogDidCancel() {
  onDialogCancelled(*this);
  if (DismissAutomatically) CloseDialog();
  if (onCancelled) onCancelled();
}

bool ScreenDialogController::OnBackButtonClicked() {
  DialogDidCancel();
  return true;
}

void ScreenDialogController::CloseDialog() {
  if (Director().CurrentDialog() == this) Director().PopDialog();
}

}  // namespace corvane
