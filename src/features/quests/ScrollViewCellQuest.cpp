/*
 * Fills one cell of the quest list from a quest instance. Show stores the instance and then sets
 * name, buttons, rewards, progress and countdown from it, so it must run before a button is
 * clicked, because the click handlers read the stored quest. Many controls are optional in the
 * layout, and those are set through helpers or behind a check.
 */
#include "features/quests/ScrollViewCellQuest.h"

#include "account/AccountLevels.h"
#include "account/ClientAccountData.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/festivals/EventActions.h"
#include "features/quests/ClaimRewards.h"
#include "features/quests/QuestManager.h"
#include "features/rewards/ItemRewardDialog.h"
#include "features/rewards/QuestRewardControl.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "gamedata/Timespans.h"
#include "protocol/quest.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"
#include "ui/texts/UpdatingTimerText.h"

namespace corvane {

using engine::Need;

namespace {

/// Some account levels give an airship, which is not listed in the quest's rewards.
bool GivesAirship(const QuestInfo& quest) {
  if (quest.questObjectiveType != QxQuest_ObjectiveType::AccountLevel) return false;
  // An argument that is not a number becomes 0 and fails the level check below, so such a quest
  // never shows an airship.
  const auto level = ParseInteger<std::int32_t>(quest.questArgument).value_or(0);
  // An airship counts as given only if the level raises the result over the level before. For
  // argument "7" that means AirshipForLevel(7) must exceed AirshipForLevel(6).
  return level > 0 && AirshipForLevel(level) > AirshipForLevel(level - 1);
}

}  // namespace

void ScrollViewCellQuest::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("questNameTMP", questNameTMP_);
  bind("objectiveCountText", objectiveCountText_, Need::Optional);
  bind("progressSlider", progressSlider_, Need::Optional);
  bind("expiresText", expiresText_, Need::Optional);
  bind("completedObject", completedObject_, Need::Optional);
  bind("questRewardControls", questRewardControls_, Need::Optional);
  bind("claimRewardsButton", claimRewardsButton_);
  bind("goButton", goButton_);
}

void ScrollViewCellQuest::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
  // The handlers are added once and look up questInstance_ at the time of the click, so they act
  // on the quest that was shown last.
  claimRewardsButton_->onClick.Add([this] { ClaimAndShowRewards(questInstance_, ItemRewardDialogStyle::Voucher); });
  goButton_->onClick.Add([this] { PerformAction(std::string(questInstance_->questInfo.goButtonLink)); });
}

void ScrollViewCellQuest::Show(std::shared_ptr<QuestInstance> quest) {
  questInstance_ = std::move(quest);
  const QuestInfo& info = questInstance_->questInfo;
  const bool isCompleted = questInstance_->state == QuestInstanceState::Completed;
  if (info.summaryText.empty())
    NullSafeSetText(questNameTMP_, info.questKey);
  else
    NullSafeSetTextFromLoc(questNameTMP_, info.summaryText);
  SafeSetActive(claimRewardsButton_, isCompleted);
  claimRewardsButton_->SetInteractable(isCompleted);
  SafeSetActive(completedObject_, isCompleted);
  SafeSetActive(goButton_, !isCompleted && !info.goButtonLink.empty() && LeadsOn(info.goButtonLink));
  QuestRewardControl::ConfigureQuestRewardControlsForRewards(questRewardControls_, info.questRewardItems,
                                                             info.accountXpReward, GivesAirship(info));
  ShowProgress();
  // A completed quest without an active timespan counts down the time left to claim it. In the
  // other cases the active timespan is used, even if the quest is completed.
  ShowExpiration(isCompleted && info.activeTimespan.empty() ? info.claimableTimespan : info.activeTimespan);
}

void ScrollViewCellQuest::ShowProgress() {
  const QuestInfo& info = questInstance_->questInfo;
  std::int32_t done = questInstance_->objectiveCount, wanted = info.questQuantity;
  // Visibility follows the quest's own quantity: 0 hides both controls, 1 shows only the text, and
  // 2 or more adds the slider.
  SafeSetActive(objectiveCountText_, wanted >= 1);
  SafeSetActive(progressSlider_, wanted > 1);
  if (wanted < 1) return;
  // The quest for completing daily quests takes both numbers from the manager instead of its own
  // counter. With 2 of 5 daily quests done it shows 2 and 5, and the slider stands at 0.4.
  if (info.questType == "daily" && info.questObjectiveType == QxQuest_ObjectiveType::CompleteDailyQuests) {
    const auto& quests = LocalPlayer().Get<QuestManager>();
    done = quests.GetDailyQuestsCompletedCount();
    // At least 1, because the slider value below divides by it.
    wanted = std::max(quests.GetDailyQuestsCount(), 1);
  }
  if (progressSlider_) progressSlider_->SetValue(static_cast<float>(done) / static_cast<float>(wanted));
  NullSafeSetTextFromLoc(objectiveCountText_, "questui_objectiveCount", {done, wanted});
}

/// Counts down to the end of the timespan that is active now.
void ScrollViewCellQuest::ShowExpiration(const std::string& timespans) {
  // The label is hidden and the old countdown stopped first, since the cell may have shown another
  // quest. If no timespan is active now, it stays that way.
  SafeSetActive(expiresText_, false);
  auto& timer = Object().GetOrAdd<UpdatingTimerText>();
  timer.StopCountdown();
  std::string names = timespans;
  // Without spaces, a list such as "a, b" splits into "a" and "b", which can be looked up as
  // names. The first one that contains the current time wins.
  std::erase(names, ' ');
  const DateTime now = ClientTime::CurrentTime();
  for (const std::string_view name : Split(names, ',')) {
    if (!IsTimeWithinTimespan(now, name)) continue;
    SafeSetActive(expiresText_, true);
    return timer.Init(expiresText_, GetNextTimespanEnd(now, name), "worldmap_region_inactive_in");
  }
}

}  // namespace corvane
