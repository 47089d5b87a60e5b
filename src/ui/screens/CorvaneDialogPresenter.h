#pragma once

#include "ui/screens/BasicDialogPresenter.h"

namespace corvane {

/// The dialogs that the game itself shows when something is wrong. Error codes are keys of the language tables, or are
/// shown as they stand.
class CorvaneDialogPresenter {
 public:
  static constexpr const char* DEFAULT_SYSTEM_DIALOG_SCREEN_KEY = "SystemDialog";

  // --- errors; after most the only way on is back to the login ---
  static void PresentBasicConnectionErrorDialog(const std::string& errorCode = {}, bool forceLogout = true);
  /// The attempt is -1 when there was none since the launch.
  static void PresentBasicConnectionErrorDialogWithLog(const std::string& errorCode, bool forceLogout,
                                                       const std::string& logglyMessage, int loginAttempt = -1,
                                                       bool hasLoggedInBefore = false);
  /// Without a record in the log: the login has written its own.
  static void PresentLoginConnectionErrorDialog(const std::string& errorCode = {}, bool forceLogout = true);
  static void PresentBasicGameUpdatedErrorDialog(OnBasicDialogControllerOperationCompleted then = {},
                                                 const std::string& logoutButtonTitle = "connection_error_logout");
  static void PresentBasicAccountSuspendedErrorDialog(int secondsRemaining,
                                                      OnBasicDialogControllerOperationCompleted then = {});

  // --- above everything else ---
  static void PresentDefaultSystemDialog(BasicDialogContent content,
                                         OnBasicDialogControllerOperationCompleted then = {});
  static void PresentSystemDialog(const std::string& screenKey, BasicDialogContent content,
                                  OnBasicDialogControllerOperationCompleted then = {});

  static void ShowOutOfAirships(std::function<void()> onFailure = {});
};

}  // namespace corvane
