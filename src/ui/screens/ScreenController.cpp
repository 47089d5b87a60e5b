#include "ui/screens/ScreenController.h"

#include "engine/ui/Touch.h"
#include "foundation/Logger.h"
#include "ui/screens/ScreenDialogController.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

void ScreenController::Bind(engine::Binding& bind) {
  bind.PlaceRest("PlainPage");
  bind.Action(
      "OnBackClicked", [this] { OnBackButtonClicked(); }, engine::Need::Optional);
}

ScreenDirector& ScreenController::Director() { return ScreenDirector::Director(); }

bool ScreenController::IsRootScreen() const { return Director().IndexOfScreenInStack(*this) == 0; }

bool ScreenController::OnBackButtonClicked() {
  if (IsRootScreen())
    Director().ApplicationQuitRequested();
  else
    Director().PopScreen();
  return false;
}

void ScreenController::QueueDialog(ScreenDialogController& dialog) {
  dialog.Object().SetActive(false);
  dialogQueue_.emplace_back(&dialog);
}

void ScreenController::ShowQueuedDialog() {
  if (dialogQueue_.empty()) return;
  const engine::Ref<ScreenDialogController> next = dialogQueue_.front();
  dialogQueue_.pop_front();
  if (!next) return;
  next->Object().SetActive(true);
  Director().PushDialog(*next);
}

void ScreenController::Call(void (ScreenController::*hook)(), std::string_view ifItFails) {
  if (Object().Destroyed()) return;  // an earlier hook has closed it
  try {
    (this->*hook)();
  } catch (const std::exception& error) {
    Logger::Exception(error, std::string(ifItFails) + screenKey_, Logger::LocalAndRemote);
  }
}

void ScreenController::Begin() {
  engine::Touch::Focus(nullptr);  // a phone's keyboard would cover this screen, and write into the one below
  Call(&ScreenController::BeginScreen, "Exception in BeginScreen for screen: ");
  onBeginScreenEvent();
}

void ScreenController::Appear(std::string_view ifItFails) {
  ShowQueuedDialog();
  Call(&ScreenController::ScreenDidAppear, ifItFails);
}

void ScreenController::Disappear() {
  Call(&ScreenController::ScreenWillDisappear, "Exception in ScreenWillDisappear for screen: ");
}

void ScreenController::PresentDialog() {
  Call(&ScreenController::ScreenDidPresentDialog, "Exception in ScreenDidPresentDialog for screen: ");
}

void ScreenController::HideDialog(bool showsQueued) {
  if (showsQueued) ShowQueuedDialog();
  Call(&ScreenController::ScreenDidHideDialog, "Exception in ScreenDidHideDialog for screen: ");
}

void ScreenController::End() {
  for (const auto& dialog : std::exchange(dialogQueue_, {}))
    if (dialog) dialog->Object().Destroy();
  Call(&ScreenController::EndScreen, "Exception in EndScreen for screen: ");
}

}  // namespace corvane
