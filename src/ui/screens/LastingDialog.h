#pragma once

#include "ui/screens/BasicDialogPresenter.h"

namespace corvane {

/// Shows a dialog that must be answered. New screens close all dialogs, but this one is shown again while the player is
/// logged out.
void PresentLastingDialog(BasicDialogContent content, const OnBasicDialogControllerOperationCompleted& then = {});

}  // namespace corvane
