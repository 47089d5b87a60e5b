#include "features/raids/RaidStartDialogController.h"

#include "engine/Driver.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/raids/RaidProgressPanel.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void RaidStartDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("messageTMP", message_);
  bind("loadingSlider", loadingSlider_);
  bind("raidProgress", raidProgress_, engine::Need::Optional);
}

void RaidStartDialogController::BeginScreen() {
  CancelOnDialogDividerClick = false;
  ++raidStartsActive_;
}

void RaidStartDialogController::EndScreen() { --raidStartsActive_; }

void RaidStartDialogController::Init(std::shared_ptr<QxRaidTask> raid, std::function<void()> onComplete,
                                     float maxTime) {
  raid_ = std::move(raid);
  onComplete_ = std::move(onComplete);
  maxTime_ = maxTime;
  if (raidProgress_) raidProgress_->SetRaidTask(raid_);
  NullSafeSetTextFromLoc(message_, "raidStartDialog_panel_msg");
}

void RaidStartDialogController::OnStep() {
  if (!onComplete_) return;
  timeActive_ += static_cast<float>(engine::Driver::Current().UnscaledDeltaTime());
  if (timeActive_ < maxTime_ && raid_->raidState() == QxWorldMap_RaidState::PreComputing)
    return loadingSlider_->SetValue(std::max(raid_->GetPrecomputeProgress(), timeActive_ / maxTime_));
  raid_ = nullptr;
  std::exchange(onComplete_, nullptr)();
}

}  // namespace corvane
