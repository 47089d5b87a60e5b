#pragma once

#include "ui/screens/ScreenDialogController.h"

namespace corvane {

/// Only accepting them leads on.
class TermsOfServiceDialog final : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  bool OnBackButtonClicked() override { return true; }
  void DialogDidCancel() override {}
};

}  // namespace corvane
