/*
 * Keeps a badge up to date by polling. Enabling the component starts a routine that calls
 * Configure at each interval; Configure asks the derived class for the count and touches the scene
 * if the count or the visibility has changed. The compound control calls GetCount of its parts
 * directly, so its sum does not depend on when they last polled.
 */
#include "ui/controls/CountControl.h"

#include "engine/ui/Text.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "session/Session.h"
#include "ui/controls/VisibilityControl.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void CountControl::Bind(engine::Binding& bind) {
  bind("countObjectParent", countObjectParent_);
  bind("countText", countText_, engine::Need::Optional);
  bind("visibilityControl", visibilityControl_, engine::Need::Optional);
  bind.Value("HideIfNone", HideIfNone, HideIfNone);
  bind.Value("updateInterval", updateInterval_, updateInterval_);
}

void CountControl::OnEnabled() { Run(Poll()); }

engine::Routine CountControl::Poll() {
  for (;;) {
    Configure();
    co_await engine::RealSeconds(updateInterval_);
  }
}

void CountControl::Configure() {
  int progress = 0;  // added to error reports
  try {
    if (!Session::Current().HasLocalPlayer()) return;
    progress = 1;
    const std::int32_t count = GetCount();
    progress = 2;
    // A count of 0 hides the badge if HideIfNone is set, otherwise it shows 0. A visibility
    // control can still hide either.
    const bool shown = (count >= 1 || !HideIfNone) && (!visibilityControl_ || visibilityControl_->IsVisible());
    progress = 5;
    // The exchange comes first so that the new count is stored on both paths. Starting from -1, a
    // first count of 0 still writes its text.
    if (std::exchange(lastCount_, count) == count && countObjectParent_->ActiveSelf() == shown) return;
    progress = 6;
    countObjectParent_->SetActive(shown);
    progress = 7;
    NullSafeSetTextFromLoc(countText_, "badge_count", {std::int64_t{count}});
  } catch (const std::exception& error) {
    // The exception ends here, so the polling loop survives and tries again after the interval.
    Logger::Exception(error, "exception in count control", Logger::LocalAndRemote,
                      {{"progrees", std::to_string(progress)}, {"badge", Object().Path()}});
  }
}

void CompoundCountControl::Bind(engine::Binding& bind) {
  CountControl::Bind(bind);
  bind("_counts", counts_, engine::Need::Optional);
}

std::int32_t CompoundCountControl::GetCount() {
  std::int32_t sum = 0;
  for (const auto& count : counts_)
    if (count) sum = SaturatingAdd(sum, count->GetCount());
  return sum;
}

}  // namespace corvane
