/*
 * Shows a story quest and carries out the player's choice to start it, go to its goal or claim its
 * rewards. PushQuestDialog picks the dialog, InitWithQuest fills it, and each QuestsUpdatedEvent
 * fills it again from the same instance. Starting, going, confirming and cancelling all pass
 * through MarkStoryAsSeen, which reports to the server once per quest instance. Claiming is a
 * static method, so that other code can use it without an open dialog.
 */
#include "features/quests/StoryQuestSummaryDialog.h"

#include "account/ClientAccountData.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/festivals/EventActions.h"
#include "features/heroes/HeroRescueDialogController.h"
#include "features/notifications/NotificationsManager.h"
#include "features/quests/ClaimRewards.h"
#include "features/quests/QuestConvoDialogController.h"
#include "features/quests/QuestManager.h"
#include "features/quests/events.h"
#include "features/rewards/ItemRewardDialog.h"
#include "features/rewards/QuestRewardControl.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "net/CommsManager.h"
#include "protocol/quest.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;
using State = QuestInstanceState;

namespace {

/// Accepts a number of stars such as "5" or "atleast_5".
std::int32_t HeroesWithStars(const std::string& argument) {
  // "atleast_5" gives the parts "atleast" and "5" and counts heroes with 5 or more stars, while
  // "5" gives a single part and counts heroes with exactly 5. Other forms, such as "max_5" or a
  // part that is not a number, count as 0.
  const auto parts = SplitAll(argument, '_');
  const bool orMore = parts.size() == 2 && parts[0] == "atleast";
  if (!orMore && parts.size() != 1) return 0;
  const auto stars = ParseInteger<std::int32_t>(parts.back());
  if (!stars) return 0;
  return orMore ? LocalPlayer().GetHeroesAtLeastNStars(*stars) : LocalPlayer().GetHeroesWithNStars(*stars);
}

// Heroes the player already has may not be in the quest's counter. While that counter is 0, a
// HaveHeroes quest is therefore counted from the local account; a counter of 3 is returned as it
// is.
std::int32_t ProgressOf(const QuestInstance& quest) {
  const bool asksForHeroes = quest.questInfo.questObjectiveType == QxQuest_ObjectiveType::HaveHeroes;
  return quest.objectiveCount == 0 && asksForHeroes ? HeroesWithStars(quest.questInfo.questArgument)
                                                    : quest.objectiveCount;
}

}  // namespace

void StoryQuestSummaryDialog::PushQuestDialog(const Quest& quest, bool allowCancel) {
  const QuestInfo& info = quest->questInfo;
  // Only side quests with a '|' in the subtype choose a dialog. "HeroRescue|lost_crew" opens the
  // rescue dialog with "lost_crew", and "StoryQuestSummary|" followed by anything continues to the
  // normal dialog below. Any other name is logged as an error and opens nothing.
  if (info.questType == "side" && info.questSubType.find('|') != std::string::npos) {
    const auto parts = Split(info.questSubType, '|');
    if (!parts.empty() && parts[0] == "HeroRescue")
      return HeroRescueDialogController::PushHeroRescueDialog(std::string(parts.size() > 1 ? parts[1] : ""));
    if (parts.empty() || parts[0] != "StoryQuestSummary")
      return Logger::Error(info.questKey + " has no screenDialog", Logger::LocalAndRemote);
  }
  ScreenDirector::Director().PushDialogWithKey("StoryQuestSummary",
                                               [quest, allowCancel](StoryQuestSummaryDialog& dialog) {
                                                 dialog.InitWithQuest(quest);
                                                 dialog.SetAllowCancel(allowCancel);
                                               });
}

void StoryQuestSummaryDialog::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("titleText", titleText_);
  bind("summaryText", summaryText_);
  bind("progressSlider", progressSlider_, Need::Optional);
  bind("progressText", progressText_, Need::Optional);
  bind("questRewardControls", questRewardControls_, Need::Optional);
  bind("startButton", startButton_);
  bind("goButton", goButton_);
  bind("claimRewardsButton", claimRewardsButton_);
  bind("closeDialogButton", closeDialogButton_, Need::Optional);
}

void StoryQuestSummaryDialog::OnCreated() {
  ScreenDialogController::OnCreated();
  // The event carries no quest, so the dialog reads its own instance again. Before the first
  // InitWithQuest that instance is null, and the call returns without effect.
  Listen<QuestsUpdatedEvent>([this](const auto&) { InitWithQuest(questInstance_); });
  startButton_->onClick.Add([this] {
    MarkStoryAsSeen();
    QuestConvoDialogController::ShowNPCConvo(questInstance_->questInfo.introConvo, true);
  });
  goButton_->onClick.Add([this] {
    MarkStoryAsSeen();
    PerformAction(std::string(questInstance_->questInfo.goButtonLink));
  });
  claimRewardsButton_->onClick.Add([this] {
    // The dialog's own confirm and cancel methods are passed on, so the story is marked as seen
    // whichever of them is called.
    onClaimRewardsButtonPressedStatic(
        questInstance_, [this] { DialogDidConfirm(); }, [this] { DialogDidCancel(); });
  });
}

void StoryQuestSummaryDialog::InitWithQuest(Quest quest) {
  // A null quest leaves the dialog as it was, including the instance stored earlier.
  if (!quest) return;
  questInstance_ = std::move(quest);
  const QuestInfo& info = questInstance_->questInfo;
  const bool isDone = questInstance_->IsCompleted();
  NullSafeSetTextFromLoc(titleText_, info.titleText.empty() ? "questui_story" : info.titleText);
  // Without a summary text the raw quest key is shown, which is not looked up as a localized text.
  // A completed quest has the result wrapped in the "questui_completed" text.
  const std::string summary = info.summaryText.empty() ? info.questKey : Localized(info.summaryText);
  NullSafeSetText(summaryText_, isDone ? Localized("questui_completed", {summary}) : summary);
  QuestRewardControl::ConfigureQuestRewardControlsForRewards(questRewardControls_, info.questRewardItems,
                                                             info.accountXpReward, false);
  const std::int32_t count = ProgressOf(*questInstance_);
  if (progressSlider_) {
    // The upper end is at least 1, so that a quest with quantity 0 still gives the slider a range
    // with some length. The text below shows the real quantity.
    progressSlider_->SetRange(0, static_cast<float>(std::max(info.questQuantity, 1)));
    progressSlider_->SetValue(static_cast<float>(count));
  }
  NullSafeSetTextFromLoc(progressText_, "questui_objectiveCount", {count, info.questQuantity});
  SafeSetActive(startButton_, !isDone && !info.introConvo.empty());
  SafeSetActive(goButton_, questInstance_->IsActive() && !info.goButtonLink.empty() && LeadsOn(info.goButtonLink));
  // Visibility and use are decided separately: the button appears when IsCompleted() holds, but
  // can be pressed only while the state is exactly Completed.
  SafeSetActive(claimRewardsButton_, isDone);
  claimRewardsButton_->SetInteractable(questInstance_->state == State::Completed);
}

void StoryQuestSummaryDialog::SetAllowCancel(bool allowCancel) {
  // Tapping outside the dialog and the close button are switched together, so that a dialog that
  // must not be cancelled offers neither.
  CancelOnDialogDividerClick = allowCancel;
  SafeSetActive(closeDialogButton_, allowCancel);
}

void StoryQuestSummaryDialog::DialogDidConfirm() {
  MarkStoryAsSeen();
  ScreenDialogController::DialogDidConfirm();
}

void StoryQuestSummaryDialog::DialogDidCancel() {
  MarkStoryAsSeen();
  ScreenDialogController::DialogDidCancel();
}

void StoryQuestSummaryDialog::MarkStoryAsSeen() const {
  // The exchange sets the flag and returns its old value in one step. The first call goes on to
  // send the request, and later calls stop here, so pressing a button and then closing the dialog
  // reports only once.
  if (!questInstance_ || std::exchange(questInstance_->hasSeenStory, true)) return;
  QxQuest_SetHasSeenStoryRequest request;
  request.questKey = questInstance_->questInfo.questKey;
  CommsManager::Instance().Request(
      request, {.shield = TapShieldType::None}, [](ResponseResult, QxQuest_SetHasSeenStoryResponse* response) {
        // The response can be null, so that is tested before its success flag. A failure is only
        // logged, and the local flag stays set.
        if (!response || !response->success)
          Logger::Warning("Could not report to the server that the player has seen a quest's story");
      });
}

void StoryQuestSummaryDialog::onClaimRewardsButtonPressedStatic(const Quest& quest,
                                                                const std::function<void()>& confirm,
                                                                const std::function<void()>& cancel) {
  // Nothing is claimed and no conversation starts for a quest that is not completed. Both
  // callbacks are optional, hence the check before each call.
  if (!quest->IsCompleted()) {
    if (cancel) cancel();
    return;
  }
  if (const std::string& talk = quest->questInfo.outroConvo; !talk.empty()) {
    // There may be no current screen, in which case the conversation opens directly, as it does on
    // screens other than the map. The queued event has a null quest, because the conversation key
    // is all it passes on.
    const ScreenController* screen = ScreenDirector::Director().CurrentScreen();
    if (screen && screen->ScreenKey() == "WorldMap")  // the map shows the conversation when no dialog is open
      LocalPlayer().Get<ClientNotificationsManager>().AddNotif(
          std::make_shared<AutoShowStoryConvoEvent>(nullptr, talk));
    else
      QuestConvoDialogController::ShowNPCConvo(talk);
  }
  if (confirm) confirm();
  ClaimAndShowRewards(quest, ItemRewardDialogStyle::Story);
}

}  // namespace corvane
