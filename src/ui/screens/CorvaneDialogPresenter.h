#pragma once

#include "ui/screens/BasicDialogPresenter.h"

namespace corvane {

/// Standard dialogs for errors of the game. Error codes can be localisation keys.
class CorvaneDialogPresenter {
 public:
  static constexpr const char* DEFAULT_SYSTEM_DIALOG_SCREEN_KEY = "SystemDialog";

  // --- errors; most of them lead to the login ---
  static void PresentBasicConnectionErrorDialog(const std::string& errorCode = {}, bool forceLogout = true);
  /// An attempt of -1 means that there was none since the launch.
  static void PresentBasicConnectionErrorDialogWithLog(const std::string& errorCode, bool forceLogout,
                                                       const std::string& logglyMessage, int loginAttempt = -1,
                                                       bool hasLoggedInBefore = false);
  /// Does not log the error, because the login has done so.
  static void PresentLoginConnectionErrorDialog(const std::string& errorCode = {}, bool forceLogout = true);
  static void PresentBasicGameUpdatedErrorDialog(OnBasicDialogControllerOperationCompleted then = {},
                                                 const std::string& logoutButtonTitle = "connection_error_logout");
  static void PresentBasicAccountSuspendedErrorDialog(int secondsRemaining,
                                                      OnBasicDialogControllerOperationCompleted then = {});

  // --- dialogs above everything else ---
  static void PresentDefaultSystemDialog(BasicDialogContent content,
                                         OnBasicDialogControllerOperationCompleted then = {});
  static void PresentSystemDialog(const std::string& screenKey, BasicDialogContent content,
                                  OnBasicDialogControllerOperationCompleted then = {});

  static void ShowOutOfAirships(std::function<void()> onFailure = {});
};

}  // namespace corvane
