#pragma once

#include "ui/screens/ScreenController.h"

namespace corvane {

/// Base of all dialogs. The buttons of the template call "DialogDidConfirm" and "DialogDidCancel".
class ScreenDialogController : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;

  /// Called before the dialog closes: `dialog.onDialogConfirmed.Add([this] { Buy(); })`
  engine::Callbacks<ScreenDialogController&> onDialogConfirmed;
  engine::Callbacks<ScreenDialogController&> onDialogCancelled;

  /// Called after the dialog was closed, so they can open another one.
  std::function<void()> onConfirmed;
  std::function<void()> onCancelled;

  bool CancelOnDialogDividerClick = true;  ///< a tap next to the dialog cancels it
  bool DismissAutomatically = true;        ///< confirming and cancelling close the dialog
  std::string userData;                    ///< free for use by the caller

  virtual void DialogDidConfirm();
  virtual void DialogDidCancel();
  /// If true, everything behind the dialog is dimmed and ignores taps.
  virtual bool ShowsDialogDivider() const { return true; }
  bool OnBackButtonClicked() override;

  /// Does nothing if it is not the top dialog.
  virtual void CloseDialog();
};

}  // namespace corvane
