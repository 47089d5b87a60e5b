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

/// "RaidStart": waits a moment while battles are fought ahead. Only whoever opened it closes it.
class RaidStartDialogController : public ScreenDialogController {
 public:
  static constexpr float MAX_PROCESSING_TIME = 5;

  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;
  void EndScreen() override;
  void OnStep() override;
  bool OnBackButtonClicked() override { return true; }

  /// How far it is, from 0 to 1, after so many seconds; nothing once it is over.
  using Progress = std::function<std::optional<float>(float seconds)>;
  void Init(const char* messageKey, Progress progress, std::function<void()> onComplete);
  void Init(const std::shared_ptr<QxRaidTask>& raid, std::function<void()> onComplete);
  /// While there is one, simulated battles get more time.
  static bool IsAnyActive() { return raidStartsActive_ > 0; }

 private:
  engine::Ref<engine::Text> message_;
  engine::Ref<engine::Slider> loadingSlider_;
  engine::Ref<RaidProgressPanel> raidProgress_;
  Progress progress_;
  std::function<void()> onComplete_;
  float timeActive_ = 0;
  static inline int raidStartsActive_ = 0;
};

}  // namespace corvane
