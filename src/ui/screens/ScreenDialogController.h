#pragma once

#include "ui/screens/ScreenController.h"

namespace corvane {

/// Base of every dialog. Its template's buttons call "DialogDidConfirm" and "DialogDidCancel".
class ScreenDialogController : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;

  /// Called while the dialog is still open: `dialog.onDialogConfirmed.Add([this] { Buy(); })`
  engine::Callbacks<ScreenDialogController&> onDialogConfirmed;
  engine::Callbacks<ScreenDialogController&> onDialogCancelled;

  /// Called after those above, when the dialog has closed: these may open the next one.
  std::function<void()> onConfirmed;
  std::function<void()> onCancelled;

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
