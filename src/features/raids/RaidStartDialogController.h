#pragma once

#include <functional>
#include <memory>

#include "features/raids/QxTask.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Slider;
class Text;
}  // namespace engine

namespace corvane {

class RaidProgressPanel;

/// "RaidStart": waits a moment while the battles of a raid are fought ahead. Whoever opened it closes it.
class RaidStartDialogController : public ScreenDialogController {
 public:
  static constexpr float MAX_PROCESSING_TIME = 5;

  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;
  void EndScreen() override;
  void OnStep() override;

  void Init(std::shared_ptr<QxRaidTask> raid, std::function<void()> onComplete, float maxTime = MAX_PROCESSING_TIME);
  /// While there is one, simulated battles get more time.
  static bool IsAnyActive() { return raidStartsActive_ > 0; }

 private:
  engine::Ref<engine::Text> message_;
  engine::Ref<engine::Slider> loadingSlider_;
  engine::Ref<RaidProgressPanel> raidProgress_;
  std::shared_ptr<QxRaidTask> raid_;
  std::function<void()> onComplete_;
  float timeActive_ = 0;
  float maxTime_ = MAX_PROCESSING_TIME;
  static inline int raidStartsActive_ = 0;
};

}  // namespace corvane
