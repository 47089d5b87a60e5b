#include "ui/screens/LoadScreenController.h"

#include "assets/AssetBundleManager.h"
#include "engine/Driver.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "foundation/Logger.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void LoadScreenController::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("TitleText", TitleText_);
  bind("LoadingDescriptionText", LoadingDescriptionText);
  bind("loadingBarSlider", loadingBarSlider_);
  bind("DownloadingText", DownloadingText_);
  bind.Value("minimumLoadTime", minimumLoadTime_, minimumLoadTime_);
  bind.Value("requiresCanvasOverlay", requiresCanvasOverlay_);
}

void LoadScreenController::BeginScreen() {
  isOpen_ = true;
  if (loadingBarSlider_) loadingBarSlider_->SetValue(0);
  if (DownloadingText_) DownloadingText_->Object().SetActive(false);
}

void LoadScreenController::SetTitleText(std::string_view text) { NullSafeSetText(TitleText_, text); }

void LoadScreenController::AddLoadingJob(LoadingJob job) {
  if (loadingStarted_)
    Logger::Error("Loading Jobs added after loading started and will not be executed.");
  else
    jobs_.push_back(std::move(job));
}

void LoadScreenController::AddLoadingJobs(std::vector<LoadingJob> jobs) {
  for (LoadingJob& job : jobs) AddLoadingJob(std::move(job));
}

void LoadScreenController::OnStep() {
  if (!readyToLoad_ || !isOpen_) return;
  timeElapsed_ += static_cast<float>(engine::Driver::Current().UnscaledDeltaTime());
  if (loadingBarSlider_) loadingBarSlider_->SetValue(ProgressToShow());
  ShowDownload();
  // Not owned by the component, because its routines end when another screen covers it.
  if (!std::exchange(loadingStarted_, true)) engine::Run(PerformJobs(), this);
  if (!JobsAreDone() || timeElapsed_ < minimumLoadTime_) return;
  // Wait one step, so that the full bar is visible.
  if (std::exchange(finished_, true))
    if (const auto completed = std::exchange(onCompletion_, nullptr)) completed();
  LoadingDestination = corvane::LoadingDestination::None;
}

engine::Routine LoadScreenController::PerformJobs() {
  try {
    for (LoadingJob& job : jobs_) {
      co_await job.Perform();
      job.SetProgress(1);
      ++completedJobs_;
    }
  } catch (const std::exception& error) {
    Logger::Exception(error, "Exception in loading job", Logger::LocalAndRemote);
    CorvaneDialogPresenter::PresentBasicConnectionErrorDialogWithLog({}, true, "Client forced to logout");
  }
}

float LoadScreenController::ProgressToShow() const {
  float progress = 0;
  for (const LoadingJob& job : jobs_) progress += job.Progress() / static_cast<float>(jobs_.size());
  if (!JobsAreDone() || timeElapsed_ >= minimumLoadTime_) return progress;
  return 0.8f * progress + 0.2f * timeElapsed_ / minimumLoadTime_;  // the rest of the bar follows the remaining time
}

void LoadScreenController::ShowDownload() {
  if (!DownloadingText_) return;
  const auto* bundles = Services::Find<AssetBundleManager>();
  const float progress = bundles ? bundles->GetAverageAssetBundleDownloadProgress() : 0;
  DownloadingText_->Object().SetActive(progress > 0 && progress < 1);
}

}  // namespace corvane
