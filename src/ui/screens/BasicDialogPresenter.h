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

/// What a standard dialog says. Texts are keys of the language tables; others are shown as they stand.
struct BasicDialogContent {
  std::string title = {};
  std::string message = {};
  /// Called when the dialog has closed. Where the player has no choice, every way out confirms.
  std::function<void()> onConfirmed = {};
  std::function<void()> onCancelled = {};
  std::function<void(const std::string& typed)> onTextConfirmed = {};  ///< with `showInputText`
  bool showsCancelButton = false;
  /// Empty ones keep what the template says.
  std::string confirmButtonTitle = "default_dialog_confirm_button_title";
  std::string cancelButtonTitle = "default_dialog_cancel_button_title";
  bool showInputText = false;
  bool showAsScrollView = false;  ///< for a long message
  bool pushDialog = true;         ///< false hands it to the callback without showing it

  void FillIn(BasicDialogController& dialog) const;
};

using OnBasicDialogControllerOperationCompleted = LoadedCallback<BasicDialogController>;

/// Shows the player a message:
///
///   BasicDialogPresenter::PresentDefaultBasicDialog({.title = "sell_title",
///                                                    .message = "sell_message",
///                                                    .onConfirmed = Bound(this, [this] { Sell(); }),
///                                                    .showsCancelButton = true});
///
/// As a component it does that from a template, where a button calls "OnPresent".
class BasicDialogPresenter : public ScreenDialogPresenter {
 public:
  static constexpr const char* DEFAULT_BASIC_DIALOG_SCREEN_KEY = "BasicDialog";
  static constexpr const char* DEFAULT_BASIC_DIALOG_CLOSE_SCREEN_KEY = "BasicDialogClose";

  /// The key is that of any dialog whose class is a BasicDialogController.
  static void PresentBasicDialog(const std::string& screenKey, BasicDialogContent content,
                                 OnBasicDialogControllerOperationCompleted then = {});
  static void PresentDefaultBasicDialog(BasicDialogContent content,
                                        OnBasicDialogControllerOperationCompleted then = {});
  /// The same with a cross in its corner.
  static void PresentDefaultBasicCloseDialog(BasicDialogContent content,
                                             OnBasicDialogControllerOperationCompleted then = {});

  void Bind(engine::Binding& bind) override;
  void OnPresent() override;

 private:
  BasicDialogContent content_;
};

/// A message that asks nothing.
inline void TellPlayer(std::string title, std::string message) {
  BasicDialogPresenter::PresentDefaultBasicDialog({.title = std::move(title), .message = std::move(message)});
}

/// Why the server has not done what was asked; null when it did not answer. A lost connection tells of itself.
void TellFailure(ResponseResult result, const QxServerResponse* response, std::string title = "label_error");

}  // namespace corvane
