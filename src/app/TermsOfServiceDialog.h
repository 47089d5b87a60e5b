#pragma once

#include "ui/screens/ScreenDialogController.h"

namespace corvane {

/// Can only be closed by accepting the terms.
class TermsOfServiceDialog final : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  bool OnBackButtonClicked() override { return true; }
  void DialogDidCancel() override {}
};

}  // namespace corvane
