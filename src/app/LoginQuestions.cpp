#include <algorithm>

#include "account/AccountLevels.h"
#include "app/LoginScreenController.h"
#include "assets/AssetBundleManager.h"
#include "engine/device/Device.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "services/TelemetryManager.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

using Status = QxLogin_LoginStatus;

void Report(const LoginFailure& failure, const std::string& reason) {
  const auto& manager = Services::Get<LoginManager>();
  Logger::Error(
      "Login failed", Logger::LocalAndRemote,
      {{"reason", reason},
       {"status", std::string(convertToString(failure.status))},
       {"HasLoggedInSuccessfullySinceAppLaunch", manager.HasLoggedInSuccessfullySinceAppLaunch() ? "True" : "False"},
       {"LoginAttemptsSinceAppLaunch", std::to_string(manager.LoginAttemptsSinceAppLaunch())}});
}

/// Adds the platform service's message to the reason.
std::string MessageOf(const std::string& reason) {
  const auto& manager = Services::Get<LoginManager>();
  const std::string more = manager.HasLaunchData() ? manager.LaunchData().LoginFailureMessage : "";
  return Localized(reason) + (more.empty() ? "" : '\n' + more);
}

OnBasicDialogControllerOperationCompleted OpeningOnConfirm(const std::string& address,
                                                           std::function<void(ScreenDialogController&)> then) {
  return [address, then](BasicDialogController& dialog) {
    dialog.onDialogConfirmed.Add([address] { engine::Device::OpenURL(address); });
    then(dialog);
  };
}

/// The keys of texts and buttons have the same start.
BasicDialogContent AboutDownloads(const std::string& key, const char* title, const char* message) {
  return {.title = key + title,
          .message = key + message,
          .showsCancelButton = true,
          .confirmButtonTitle = key + "Confirm",
          .cancelButtonTitle = key + "Cancel"};
}

}  // namespace

void LoginScreenController::ComeToFront() {
  while (Director().CurrentScreen() != this) Director().PopScreen();
}

engine::Routine LoginScreenController::Show(const OpenDialog& open) {
  ComeToFront();
  engine::Answer<engine::Ref<ScreenDialogController>> dialog;
  open([dialog](ScreenDialogController& opened) mutable {
    opened.CancelOnDialogDividerClick = false;
    dialog.Set(&opened);
  });
  co_await dialog.Arrived();
  const auto isClosed = [&dialog] { return !dialog.Get(); };
  co_await engine::Until(isClosed);
}

engine::RoutineOf<bool> LoginScreenController::Confirms(BasicDialogContent question) {
  engine::Answer<bool> answer;
  question.ignoresShields = true;  // something may still be loading for the previous player
  question.onConfirmed = [answer]() mutable { answer.Set(true); };
  question.onCancelled = [answer]() mutable { answer.Set(false); };
  const OpenDialog ask = [&question](auto then) { BasicDialogPresenter::PresentDefaultBasicDialog(question, then); };
  while (!answer.IsSet()) co_await Show(ask);
  co_return answer.Get();
}

engine::RoutineOf<LoginManager::DownloadAnswers> LoginScreenController::AskHowToGoOn(LoginFailure failure) {
  const std::string reason = *failure.what() ? failure.what() : "error_loginfailed_unknown";
  co_await engine::RealSeconds(retryDelay_);
  retryDelay_ = std::min(retryDelay_ + 0.5, 5.0);

  const LoginManager& manager = Services::Get<LoginManager>();
  const auto show = [this](const char* key) { NullSafeSetTextFromLoc(StatusText_, key); };
  BasicDialogContent question;
  OpenDialog leave;  // for dialogs that lead to a new login screen
  switch (failure.status) {
    case Status::STATUS_LOGIN_FAILED_INCOMPATIBLE_VERSION:
      show("update_required");
      leave = [&manager](auto then) {
        CorvaneDialogPresenter::PresentBasicGameUpdatedErrorDialog(
            OpeningOnConfirm(manager.HasLaunchData() ? manager.LaunchData().androidAppId : "", then),
            "update_required_button_text");
      };
      for (;;) co_await Show(leave);
    case Status::STATUS_LOGIN_FAILED_SUSPENDED:
      show("error_accountsuspended");
      leave = [&launch = manager.LaunchData()](auto then) {
        CorvaneDialogPresenter::PresentBasicAccountSuspendedErrorDialog(launch.BanSecondsRemaining,
                                                                        OpeningOnConfirm(launch.SupportURL, then));
      };
      for (;;) co_await Show(leave);

    case Status::STATUS_LOGIN_UNABLE_TO_BEGIN:  // another login is running
      co_await engine::Answer<bool>().Arrived();
      break;

    case Status::STATUS_DOWNLOAD_PERMISSION_REQUIRED:
      show("bundles_downloadPermissionRequired");
      TelemetryManager::Instance().TrackDownloadRequested();
      Services::Get<AssetBundleManager>().hasUserPermissionToDownload = true;
      co_return DownloadAnswers::Keep;
    case Status::STATUS_FULL_DOWNLOAD_PERMISSION_REQUIRED:
      show("bundles_fullDownloadRequestTitle");
      question = AboutDownloads("bundles_fullDownloadRequest", "Title", "Message");
      if (co_await Confirms(question))
        Services::Get<AssetBundleManager>().hasUserPermissionToDownload = true;
      else
        Services::Get<AssetBundleManager>().userDeniedFullDownload = true;
      co_return DownloadAnswers::Keep;
    case Status::STATUS_FULL_DOWNLOADING_ENABLE_REQUEST_REQUIRED:
      show("bundles_fullDownloadingEnable");
      question = AboutDownloads("bundles_fullDownloadingEnable", "", "Request");
      if (co_await Confirms(question))
        AssetBundleManager::SetShouldRequestFullDownload(true);
      else
        SetDoNotOfferEnablingFullDownloadsAgain(true);
      co_return DownloadAnswers::Keep;

    case Status::STATUS_LOGIN_GEOBLOCKED:
      question.title = "error_geoblocked";
      question.message = "error_geoblocked_message";
      break;
    case Status::STATUS_LOGIN_FAILED_USER_MAINTENANCE:
      question.title = "maintenance_wall_up";
      question.message = "login_maintenance";
      question.confirmButtonTitle = "retry";
      break;
    default:
      Report(failure, reason);
      question.title = "error_loginfailed";
      question.message = MessageOf(reason);
      question.confirmButtonTitle = "retry";
  }
  show(question.title.c_str());
  co_await Confirms(question);
  co_return DownloadAnswers::Forget;
}

}  // namespace corvane
