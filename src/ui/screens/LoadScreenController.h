#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "ui/screens/LoadingJob.h"
#include "ui/screens/ScreenController.h"

namespace engine {
class Slider;
class Text;
}  // namespace engine

namespace corvane {

enum class LoadingDestination : std::int32_t { None, Mission, World, Coop, Replay, POTA, HeroEvent, GemMine, Temple };

constexpr std::pair<LoadingDestination, std::string_view> loadingDestinationNames[] = {
    {LoadingDestination::None, "None"},           {LoadingDestination::Mission, "Mission"},
    {LoadingDestination::World, "World"},         {LoadingDestination::Coop, "Coop"},
    {LoadingDestination::Replay, "Replay"},       {LoadingDestination::POTA, "POTA"},
    {LoadingDestination::HeroEvent, "HeroEvent"}, {LoadingDestination::GemMine, "GemMine"},
    {LoadingDestination::Temple, "Temple"}};

/// A loading screen. As soon as it is open, it runs its jobs one after another, shows their progress and then calls its
/// owner, who closes it.
class LoadScreenController : public ScreenController {
 public:
  LoadScreenController() { LoadingDestination = corvane::LoadingDestination::None; }
  void Bind(engine::Binding& bind) override;
  void OnStep() override;

  // --- setup by the owner ---
  void AddLoadingJob(LoadingJob job);
  void AddLoadingJobs(std::vector<LoadingJob> jobs);
  void SetOnCompletionCallback(std::function<void()> callback) { onCompletion_ = std::move(callback); }
  void SetTitleText(std::string_view text);
  /// False delays the start until everything is prepared.
  void SetIsReadyToLoad(bool ready) { readyToLoad_ = ready; }

  /// The destination of the current load.
  static inline corvane::LoadingDestination LoadingDestination = corvane::LoadingDestination::None;

  void BeginScreen() override;
  bool OnBackButtonClicked() override { return true; }
  bool RequiresCanvasOverlay() const override { return requiresCanvasOverlay_; }

 protected:
  engine::Ref<engine::Text> LoadingDescriptionText;  ///< for tips

 private:
  engine::Routine PerformJobs();
  bool JobsAreDone() const { return completedJobs_ == jobs_.size(); }
  float ProgressToShow() const;
  void ShowDownload();

  engine::Ref<engine::Slider> loadingBarSlider_;
  engine::Ref<engine::Text> TitleText_;
  engine::Ref<engine::Text> DownloadingText_;
  float minimumLoadTime_ = 2;  // in seconds
  bool requiresCanvasOverlay_ = false;

  std::deque<LoadingJob> jobs_;
  std::size_t completedJobs_ = 0;
  std::function<void()> onCompletion_;
  float timeElapsed_ = 0;
  bool readyToLoad_ = true;
  bool isOpen_ = false;  // a loaded screen may wait for its picture
  bool loadingStarted_ = false;
  bool finished_ = false;
};

}  // namespace corvane
