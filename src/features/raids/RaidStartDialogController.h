#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "features/raids/QxTask.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Slider;
class Text;
}  // namespace engine

namespace corvane {

class RaidProgressPanel;

/// "RaidStart": a waiting screen while battles are simulated. The caller closes it.
class RaidStartDialogController : public ScreenDialogController {
 public:
  static constexpr float MAX_PROCESSING_TIME = 5;

  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;
  void OnStep() override;
  bool OnBackButtonClicked() override { return true; }

  /// Returns the progress from 0 to 1 after this time in seconds, or nothing once it is complete.
  using Progress = std::function<std::optional<float>(float seconds)>;
  void Init(const char* messageKey, Progress progress, std::function<void()> onComplete);
  void Init(const std::shared_ptr<QxRaidTask>& raid, std::function<void()> onComplete);
  /// While this is true, simulated battles get more computing time.
  static bool IsAnyActive();

 private:
  engine::Ref<engine::Text> message_;
  engine::Ref<engine::Slider> loadingSlider_;
  engine::Ref<RaidProgressPanel> raidProgress_;
  Progress progress_;
  std::function<void()> onComplete_;
  float timeActive_ = 0;
};

}  // namespace corvane
