#pragma once

#include "ui/screens/BasicDialogController.h"

namespace corvane {

/// A standard dialog above all others.
class SystemDialogController : public BasicDialogController {
 public:
  bool OnBackButtonClicked() override;
  void CloseDialog() override;
};

}  // namespace corvane
