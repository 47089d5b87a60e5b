#pragma once

#include "ui/ScreenController.h"

namespace corvane {

/// Base of every dialog. Its template's buttons call "DialogDidConfirm" and "DialogDidCancel".
class ScreenDialogController : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;

  /// `dialog.onDialogConfirmed.Add([this] { Buy(); })`
  engine::Callbacks<ScreenDialogController&> onDialogConfirmed;
  engine::Callbacks<ScreenDialogController&> onDialogCancelled;

  bool CancelOnDialogDividerClick = true;  ///< a tap beside the dialog cancels it
  bool DismissAutomatically = true;        ///< confirming and cancelling close it
  std::string userData;                    ///< whatever its presenter wants to know it by

  virtual void DialogDidConfirm();
  virtual void DialogDidCancel();
  /// What lies behind the dialog is dimmed and cannot be tapped.
  virtual bool ShowsDialogDivider() const { return true; }
  bool OnBackButtonClicked() override;

  /// If it is the top one.
  virtual void CloseDialog();
};

}  // namespace corvane
