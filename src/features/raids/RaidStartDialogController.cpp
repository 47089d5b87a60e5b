#include "features/raids/RaidStartDialogController.h"

#include "engine/Driver.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/raids/RaidProgressPanel.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void RaidStartDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("messageTMP", message_);
  bind("loadingSlider", loadingSlider_);
  bind("raidProgress", raidProgress_, engine::Need::Optional);
}

void RaidStartDialogController::BeginScreen() { CancelOnDialogDividerClick = false; }

bool RaidStartDialogController::IsAnyActive() {
  return ScreenDirector::ScreenDirectorIsInitialized() && ScreenDirector::Director().IsDialogActive("RaidStart");
}

void RaidStartDialogController::Init(const char* messageKey, Progress progress, std::function<void()> onComplete) {
  progress_ = std::move(progress);
  onComplete_ = std::move(onComplete);
  NullSafeSetTextFromLoc(message_, messageKey);
  if (raidProgress_) SafeSetActive(raidProgress_, raidProgress_->isInitialized());
}

void RaidStartDialogController::Init(const std::shared_ptr<QxRaidTask>& raid, std::function<void()> onComplete) {
  if (raidProgress_) raidProgress_->SetRaidTask(raid);
  const auto progress = [raid](float seconds) -> std::optional<float> {
    if (seconds >= MAX_PROCESSING_TIME || raid->raidState() != QxWorldMap_RaidState::PreComputing) return std::nullopt;
    return std::max(raid->GetPrecomputeProgress(), seconds / MAX_PROCESSING_TIME);
  };
  Init("raidStartDialog_panel_msg", progress, std::move(onComplete));
}

void RaidStartDialogController::OnStep() {
  if (!onComplete_) return;
  timeActive_ += static_cast<float>(engine::Driver::Current().UnscaledDeltaTime());
  if (const auto progress = progress_(timeActive_)) return loadingSlider_->SetValue(*progress);
  progress_ = nullptr;
  std::exchange(onComplete_, nullptr)();
}

}  // namespace corvane
