/*
 * Repeats a show function at a fixed interval until it returns true, then calls the optional
 * completion callback. Init and SetCustom differ in the show function they build; both hand it to
 * Start, which stops the previous countdown, so a component runs one at a time.
 */
#include "ui/texts/UpdatingTimerText.h"

#include "engine/ui/Text.h"
#include "net/ClientTime.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

namespace {

engine::Routine Count(DateTime end, double interval, std::function<bool(TimeSpan)> show, std::function<void()> onDone) {
  while (!show(end - ClientTime::CurrentTime())) co_await engine::RealSeconds(interval);
  if (onDone) onDone();
}

}  // namespace

void UpdatingTimerText::Start(const engine::Ref<engine::Text>& mesh, DateTime end, float ticksPerSecond, Show show,
                              std::function<void()> onDone) {
  countdown_.Stop();
  if (mesh) mesh->Object().SetActive(true);  // hidden by an earlier countdown
  // Rates below 0.1 count as 0.1, which limits the wait to 10 seconds and avoids a division by
  // zero; a rate of 2 waits 0.5 seconds.
  const double interval = 1 / std::max(0.1f, ticksPerSecond);
  countdown_ = engine::Run(Count(end, interval, std::move(show), std::move(onDone)), this);
}

void UpdatingTimerText::Init(const engine::Ref<engine::Text>& mesh, DateTime end, std::string locKey,
                             std::function<void()> onDoneCallback, float ticksPerSecond, Format format) {
  const auto show = [mesh, locKey = std::move(locKey), format](TimeSpan left) {
    const bool over = left.ticks <= 0;
    if (over && mesh) mesh->Object().SetActive(false);
    if (!over) NullSafeSetTextFromLoc(mesh, locKey, {format(left)});
    return over;
  };
  Start(mesh, end, ticksPerSecond, show, std::move(onDoneCallback));
}

void UpdatingTimerText::SetCustom(const engine::Ref<engine::Text>& mesh, DateTime end, Custom custom) {
  const auto show = [mesh, custom](TimeSpan left) {
    // With 0.9 seconds left, truncation gives 0, so the text for zero appears and the countdown
    // ends.
    const int n = custom.del ? custom.del(left) : TruncateToInt32(left.TotalSeconds());
    const std::string number = custom.prettyStringify ? TimeTools::GetPrettyStringForSeconds(n) : std::to_string(n);
    NullSafeSetTextFromLoc(mesh, n < 1 ? custom.locKeyAtZero : custom.locKey, {number});
    return n < 1;
  };
  Start(mesh, end, custom.ticksPerSecond, show, std::move(custom.onDoneCallback));
}

}  // namespace corvane
