/*
 * Supplies the numbers for two quest badges and the countdown text of an empty quest list. Both
 * badges return their number from GetCount and take it from the QuestManager, while the countdown
 * runs as a routine of its own.
 */
#include "features/quests/QuestBadges.h"

#include "account/ClientAccountData.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/quests/QuestManager.h"
#include "foundation/Culture.h"
#include "foundation/TextTools.h"
#include "gamedata/Timespans.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void QuestListControl::OnStarted() {
  if (auto* button = Object().GetInParents<engine::Button>())
    button->onClick.Add(Bound(this, [this] {
      // The count is cleared first, so that Configure already finds the new value.
      LocalPlayer().Get<QuestManager>().ClearNewlyActiveQuestCount();
      Configure();
    }));
}

std::int32_t QuestListControl::GetCount() { return LocalPlayer().Get<QuestManager>().GetNewlyActiveQuestCount(); }

void QuestsCompletedCountControl::Bind(engine::Binding& bind) {
  CountControl::Bind(bind);
  bind.Value("questTypeNameFilter", questTypeNameFilter_);
  bind.Value("questSubTypeNameFilter", questSubTypeNameFilter_);
}

std::int32_t QuestsCompletedCountControl::GetCount() {
  const auto& completed = LocalPlayer().Get<QuestManager>().GetQuestsWithStateCached(QuestInstanceState::Completed);
  // Without a type filter the subtype, isLive and the timespans are not checked either.
  if (questTypeNameFilter_.empty()) return static_cast<std::int32_t>(completed.size());
  const auto allowed = Split(questTypeNameFilter_, ',');
  return static_cast<std::int32_t>(std::ranges::count_if(completed, [&](const auto& quest) {
    const QuestInfo& info = quest->questInfo;
    // A quest whose active time is over still counts while its claimableTimespan is open.
    return std::ranges::count(allowed, info.questType) > 0 && info.isLive &&
           (questSubTypeNameFilter_.empty() || info.questSubType == questSubTypeNameFilter_) &&
           (info.IsActiveForTimespan() || AreAnyTimesWithinTimespan(info.claimableTimespan, false));
  }));
}

void QuestsEmptyDisplay::Bind(engine::Binding& bind) { bind("text", text_); }

void QuestsEmptyDisplay::OnEnabled() { Run(CountDown()); }

engine::Routine QuestsEmptyDisplay::CountDown() {
  // The target is fixed when the routine starts. Once it has passed, the clamp to 0 keeps the text
  // at 0:00:00.
  const DateTime target = ClientTime::NextRolloverTime();
  for (;;) {
    const auto left =
        std::max<std::int64_t>(0, static_cast<std::int64_t>((target - ClientTime::CurrentTime()).TotalSeconds()));
    // For example, 3725 seconds give 1, 62 % 60 = 2 and 5, shown as 1:02:05.
    NullSafeSetTextFromLoc(text_, "questsAllDailysCompleted",
                           {Culture::Current().Format("{0}:{1:00}:{2:00}", {left / 3600, left / 60 % 60, left % 60})});
    co_await engine::RealSeconds(1);
  }
}

}  // namespace corvane
