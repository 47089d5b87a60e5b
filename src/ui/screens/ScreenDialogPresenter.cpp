#include "ui/screens/ScreenDialogPresenter.h"

#include "engine/Binding.h"
#include "ui/screens/ScreenDialogController.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

using engine::Need;

void ScreenDialogPresenter::Bind(engine::Binding& bind) {
  bind.Value("ScreenKey", ScreenKey);
  bind.Action(
      "OnPresent", [this] { OnPresent(); }, Need::Optional);
  bind("onDialogConfirmed", onDialogConfirmed);
  bind("onDialogCancelled", onDialogCancelled);
}

void ScreenDialogPresenter::OnPresent() {
  ScreenDirector::Director().PushDialogWithKey(
      ScreenKey, Bound(this, [this](ScreenDialogController& dialog) { ListenTo(dialog); }));
}

void ScreenDialogPresenter::ListenTo(ScreenDialogController& dialog) {
  dialog.onDialogConfirmed.Add(Bound(this, [this](ScreenDialogController& dialog) { onDialogConfirmed(dialog); }));
  dialog.onDialogCancelled.Add(Bound(this, [this](ScreenDialogController& dialog) { onDialogCancelled(dialog); }));
}

void DialogPopper::Bind(engine::Binding& bind) {
  bind.Action("OnConfirm", OnConfirm, Need::Optional);
  bind.Action("OnCancel", PopTopDialog, Need::Optional);
  bind.Action("OnNavigate", PopTopDialog, Need::Optional);
}

void DialogPopper::PopTopDialog() {
  if (ScreenDialogController* dialog = ScreenDirector::Director().CurrentDialog()) dialog->DialogDidCancel();
}

void DialogPopper::OnConfirm() {
  if (ScreenDialogController* dialog = ScreenDirector::Director().CurrentDialog()) dialog->DialogDidConfirm();
}

}  // namespace corvane
