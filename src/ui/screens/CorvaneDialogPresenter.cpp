/*
 * Builds the dialogs for connection errors, required updates and suspended accounts, and puts
 * system dialogs on their own layer. The connection functions form a chain: the first may drop the
 * error, the second logs it, the third composes the text. Dialogs that force a logout pass through
 * LeadingToLogin, which attaches the disconnect and logout to the confirm action. The error
 * dialogs end in PresentErrorDialog, which also ends running tutorials.
 */
#include "ui/screens/CorvaneDialogPresenter.h"

#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "net/CommsManager.h"
#include "session/Session.h"
#include "ui/RunningTutorials.h"
#include "ui/screens/CorvaneScreenDirector.h"
#include "ui/screens/LastingDialog.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

/// Every way out of the dialog leads to the login.
BasicDialogContent LeadingToLogin(BasicDialogContent content) {
  // Happens while the content is built, before the dialog is shown, so reconnecting does not go on
  // behind it.
  Session::Current().GiveUpReconnecting();
  // The title doubles as the logout reason, so it must be set before this call. FillIn uses
  // onConfirmed for cancelling too if there is no cancel button, cross or onCancelled.
  content.onConfirmed = [reason = content.title] {
    CommsManager::Instance().Disconnect();
    Session::Current().ForceLogout(reason);
  };
  return content;
}

void PresentErrorDialog(const BasicDialogContent& content, const OnBasicDialogControllerOperationCompleted& then) {
  PresentLastingDialog(content, then);
  if (auto* tutorials = Services::Find<RunningTutorials>()) tutorials->EndAllTutorials();
}

}  // namespace

void CorvaneDialogPresenter::PresentBasicConnectionErrorDialog(const std::string& errorCode, bool forceLogout) {
  // The login restores a lost connection, or tells the player. Tutorials cannot continue without their answer.
  const auto* tutorials = Services::Find<RunningTutorials>();
  const bool isLost = Session::Current().HasLocalPlayer() && !CommsManager::Instance().IsConnected();
  // A player whose connection is lost sees no dialog here, unless a tutorial script is active.
  // Calls without forceLogout are not filtered.
  if (forceLogout && isLost && !(tutorials && tutorials->ScriptIsActive())) return;
  PresentBasicConnectionErrorDialogWithLog(errorCode, forceLogout, "Client forced to logout");
}

void CorvaneDialogPresenter::PresentBasicConnectionErrorDialogWithLog(const std::string& errorCode, bool forceLogout,
                                                                      const std::string& logglyMessage,
                                                                      int loginAttempt, bool hasLoggedInBefore) {
  LogData data{{"errorCode", errorCode}};
  // The default of -1 leaves both login fields out of the log entry.
  if (loginAttempt != -1) {
    data.emplace_back("HasLoggedInSuccessfullySinceAppLaunch", hasLoggedInBefore ? "True" : "False");
    data.emplace_back("LoginAttemptsSinceAppLaunch", std::to_string(loginAttempt));
  }
  Logger::Error(logglyMessage, Logger::LocalAndRemote, data);
  PresentLoginConnectionErrorDialog(errorCode, forceLogout);
}

void CorvaneDialogPresenter::PresentLoginConnectionErrorDialog(const std::string& errorCode, bool forceLogout) {
  // Localised here and not left to FillIn, because the message is joined from several keys. With
  // an error code it becomes the general text, a blank line, the reason label, a space and the
  // localised code.
  BasicDialogContent content{.title = "label_error", .message = Localized("errormessage_unabletoconnect")};
  if (!errorCode.empty())
    content.message += "\n\n" + Localized("errormessage_unabletoconnect_reason") + ' ' + Localized(errorCode);
  if (forceLogout) {
    content.confirmButtonTitle = "connection_error_logout";
    content = LeadingToLogin(std::move(content));
    // Cuts the connection at once, while the dialog is still waiting. The confirm action
    // disconnects again before the logout.
    CommsManager::Instance().Disconnect();
  }
  PresentErrorDialog(content, {});
}

void CorvaneDialogPresenter::PresentBasicGameUpdatedErrorDialog(OnBasicDialogControllerOperationCompleted then,
                                                                const std::string& logoutButtonTitle) {
  PresentErrorDialog(
      LeadingToLogin(
          {.title = "update_required", .message = "update_required_message", .confirmButtonTitle = logoutButtonTitle}),
      then);
}

void CorvaneDialogPresenter::PresentBasicAccountSuspendedErrorDialog(int secondsRemaining,
                                                                     OnBasicDialogControllerOperationCompleted then) {
  // The number only selects the message: 1 or more takes the temporary one, 0 or less the other.
  PresentErrorDialog(LeadingToLogin({.title = "login_suspended_title",
                                     .message = secondsRemaining >= 1 ? "login_suspended_temporary_message"
                                                                      : "login_suspended_message",
                                     .confirmButtonTitle = "login_suspended_support"}),
                     then);
}

void CorvaneDialogPresenter::PresentDefaultSystemDialog(BasicDialogContent content,
                                                        OnBasicDialogControllerOperationCompleted then) {
  PresentSystemDialog(DEFAULT_SYSTEM_DIALOG_SCREEN_KEY, std::move(content), std::move(then));
}

void CorvaneDialogPresenter::PresentSystemDialog(const std::string& screenKey, BasicDialogContent content,
                                                 OnBasicDialogControllerOperationCompleted then) {
  // Switched off for the base presenter, which would otherwise push the dialog onto the ordinary
  // stack. The caller's wish is kept in push and applied to the system stack below.
  const bool push = std::exchange(content.pushDialog, false);
  BasicDialogPresenter::PresentBasicDialog(screenKey, std::move(content), [push, then](BasicDialogController* dialog) {
    if (dialog && push) CorvaneScreenDirector::Director().PushSystemDialog(*dialog);
    // Runs in each case: after a push, without one, and with null if loading failed.
    then(dialog);
  });
}

void CorvaneDialogPresenter::ShowOutOfAirships(std::function<void()> onFailure) {
  // Uses the ordinary dialog stack, not the system layer. The callback runs when the player
  // confirms.
  ScreenDirector::Director().PushDialogWithKey("OutOfAirships", [onFailure](BasicDialogController& dialog) {
    NullSafeSetTextFromLoc(dialog.DialogTitleText, "no_available_airships_title");
    dialog.onDialogConfirmed.Add(onFailure);
  });
}

}  // namespace corvane
