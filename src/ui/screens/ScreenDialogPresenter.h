#pragma once

#include <string>

#include "engine/Callbacks.h"
#include "engine/scene/Component.h"

namespace corvane {

class ScreenDialogController;

/// Opens a dialog from a template, without code: a button calls "OnPresent". The template can name an action for each
/// outcome.
class ScreenDialogPresenter : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  virtual void OnPresent();

  engine::Callbacks<ScreenDialogController&> onDialogConfirmed;
  engine::Callbacks<ScreenDialogController&> onDialogCancelled;

 protected:
  /// Lets the listeners here hear of the dialog.
  void ListenTo(ScreenDialogController& dialog);
  std::string ScreenKey;
};

/// Lets the buttons of a template answer the top dialog.
class DialogPopper : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  static void PopTopDialog();

 private:
  static void OnConfirm();
};

}  // namespace corvane
