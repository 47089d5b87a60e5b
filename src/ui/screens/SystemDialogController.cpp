#include "ui/screens/SystemDialogController.h"

#include "ui/screens/CorvaneScreenDirector.h"

namespace corvane {

bool SystemDialogController::OnBackButtonClicked() {
  if (CancelOnDialogDividerClick) CloseDialog();
  return true;
}

void SystemDialogController::CloseDialog() {
  auto& director = CorvaneScreenDirector::Director();
  if (director.CurrentSystemDialog() == this) director.PopSystemDialog();
}

}  // namespace corvane
