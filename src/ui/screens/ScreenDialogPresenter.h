#pragma once

#include <string>

#include "engine/Callbacks.h"
#include "engine/scene/Component.h"

namespace corvane {

class ScreenDialogController;

/// Opens a dialog from a template without code. A button calls "OnPresent". The template can name an action for each
/// result.
class ScreenDialogPresenter : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  virtual void OnPresent();

  engine::Callbacks<ScreenDialogController&> onDialogConfirmed;
  engine::Callbacks<ScreenDialogController&> onDialogCancelled;

 protected:
  /// Passes the results of the dialog to the listeners of this component.
  void ListenTo(ScreenDialogController& dialog);
  std::string ScreenKey;
};

/// Lets buttons of a template confirm or cancel the top dialog.
class DialogPopper : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  static void PopTopDialog();

 private:
  static void OnConfirm();
};

}  // namespace corvane
