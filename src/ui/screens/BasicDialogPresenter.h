#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <utility>

#include "ui/screens/BasicDialogController.h"
#include "ui/screens/LoadedCallback.h"
#include "ui/screens/ScreenDialogPresenter.h"

namespace corvane {

class QxServerResponse;
enum class ResponseResult : std::int32_t;

/// The content of a standard dialog. Texts can be localisation keys.
struct BasicDialogContent {
  std::string title = {};
  std::string message = {};
  /// Called after the dialog was closed. If the player has no choice, cancelling also confirms, unless `onCancelled` is
  /// set.
  std::function<void()> onConfirmed = {};
  std::function<void()> onCancelled = {};
  std::function<void(const std::string& typed)> onTextConfirmed = {};  ///< only with `showInputText`
  bool showsCancelButton = false;
  /// Empty titles keep the text of the template.
  std::string confirmButtonTitle = "default_dialog_confirm_button_title";
  std::string cancelButtonTitle = "default_dialog_cancel_button_title";
  bool showInputText = false;
  bool showAsScrollView = false;  ///< for long messages
  bool pushDialog = true;         ///< false passes the dialog to the callback without showing it
  bool ignoresShields = false;    ///< lets taps through all waiting shields while the dialog is open

  void FillIn(BasicDialogController& dialog) const;
};

using OnBasicDialogControllerOperationCompleted = LoadedCallback<BasicDialogController>;

/// Shows a message:
///
///   BasicDialogPresenter::PresentDefaultBasicDialog({.title = "sell_title",
///                                                    .message = "sell_message",
///                                                    .onConfirmed = Bound(this, [this] { Sell(); }),
///                                                    .showsCancelButton = true});
///
/// As a component it shows a message from a template, where a button calls "OnPresent".
class BasicDialogPresenter : public ScreenDialogPresenter {
 public:
  static constexpr const char* DEFAULT_BASIC_DIALOG_SCREEN_KEY = "BasicDialog";
  static constexpr const char* DEFAULT_BASIC_DIALOG_CLOSE_SCREEN_KEY = "BasicDialogClose";

  /// The class of the dialog must be derived from BasicDialogController.
  static void PresentBasicDialog(const std::string& screenKey, BasicDialogContent content,
                                 OnBasicDialogControllerOperationCompleted then = {});
  static void PresentDefaultBasicDialog(BasicDialogContent content,
                                        OnBasicDialogControllerOperationCompleted then = {});
  /// Adds a cross in the corner.
  static void PresentDefaultBasicCloseDialog(BasicDialogContent content,
                                             OnBasicDialogControllerOperationCompleted then = {});

  void Bind(engine::Binding& bind) override;
  void OnPresent() override;

 private:
  BasicDialogContent content_;
};

/// Shows a message with a single button.
inline void TellPlayer(std::string title, std::string message) {
  BasicDialogPresenter::PresentDefaultBasicDialog({.title = std::move(title), .message = std::move(message)});
}

/// Tells the player why a request failed. `response` is null if the server did not answer. Lost connections are
/// ignored, because they have their own dialog. The usual title depends on whether the server refused or did not
/// answer.
void TellFailure(ResponseResult result, const QxServerResponse* response, std::string title = {});

}  // namespace corvane
