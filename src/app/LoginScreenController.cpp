#include "app/LoginScreenController.h"

#include "app/LoginManager.h"
#include "ui/BasicDialogPresenter.h"
#include "ui/ScreenDirector.h"
#include "ui/TextLabelExtensions.h"

namespace corvane {

void LoginScreenController::BeginScreen() {
  LoadScreenController::BeginScreen();
  AddLoadingJob(LoadingJob([this](LoadingJob& job) { return LogIn(job); }));
  SetOnCompletionCallback([] {
    // Else the connection went at the last moment, and a dialog says so.
    if (Session::Current().LoggedIn()) Director().ReplaceRootScreenWithKey("HeroesScreen");
  });
}

engine::Routine LoginScreenController::LogIn(LoadingJob& job) {
  const LoginManager::OnLoginProgress show = Bound(this, [this, &job](float progress, const std::string& status) {
    job.SetProgress(progress);
    NullSafeSetText(LoadingDescriptionText, status);
  });
  for (;;) {
    const std::string reason = co_await Services::Get<LoginManager>().Login(show);
    if (reason.empty()) co_return;

    engine::Answer<bool> again;
    const auto retry = [again]() mutable { again.Set(true); };
    BasicDialogPresenter::PresentDefaultBasicDialog(
        {.title = "error_loginfailed",
         .message = reason,
         .onConfirmed = retry,
         .onCancelled = retry,  // by the back key
         .confirmButtonTitle = "retry"},
        [](BasicDialogController& dialog) { dialog.CancelOnDialogDividerClick = false; });
    co_await again.Arrived();
  }
}

}  // namespace corvane
