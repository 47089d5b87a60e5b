/*
 * Connects the quest feature to the rest of the client at start-up: components and dialogs become
 * templates, the manager and the condition checker join their registries, and quests get their HUD
 * row. Two event subscriptions turn requests from other features into dialogs, one for
 * conversations and one for story summaries.
 */
#include "account/ClientAccountData.h"
#include "engine/Templates.h"
#include "features/hud/HudRows.h"
#include "features/quests/OnObjectEnabledQuestCondition.h"
#include "features/quests/QuestBadges.h"
#include "features/quests/QuestConditions.h"
#include "features/quests/QuestConvoDialogController.h"
#include "features/quests/QuestDialogController.h"
#include "features/quests/QuestHudIcon.h"
#include "features/quests/QuestManager.h"
#include "features/quests/StoryQuestSummaryDialog.h"
#include "features/quests/events.h"
#include "features/rewards/ItemRewardDialog.h"
#include "ui/screens/Examples.h"

namespace corvane {

void RegisterQuests() {
  engine::Templates::Components<OnObjectEnabledQuestCondition, QuestListControl, QuestsCompletedCountControl,
                                QuestsEmptyDisplay>();
  engine::Templates::Components<QuestHudIcon>();
  engine::Templates::Register<QuestDialogController>("Quests");
  engine::Templates::Register<QuestConvoDialogController>("NPCDialog");
  engine::Templates::Register<StoryQuestSummaryDialog>("StoryQuestSummary");
  FeatureManager::Add<QuestManager>();
  ConditionsChecker::Add(QuestConditions());
  HudRows::Add({.order = 6,
                .unlockedBy = "main_hud_progression_quests_unlock",
                .icon = "QuestHudIcon",
                .keys = QuestHudIcon::QuestsToShow});

  // Both subscriptions are static so that they outlive this call. They are initialised on the
  // first call only, so calling the function again would not add second listeners here.
  static const Subscription talks = EventManager::Listen<QuestConvoRequested>(
      [](const auto& asked) { QuestConvoDialogController::ShowNPCConvo(asked.key); });
  static const Subscription stories = EventManager::Listen<AutoShowStoryDialogEvent>(
      [](const auto& event) { StoryQuestSummaryDialog::PushQuestDialog(event.questInstance, event.allowCancel); });

  // The examples fill each dialog through the same init method as real use, here with fixed keys.
  Examples::Add([](QuestConvoDialogController& dialog) { dialog.InitWithConvoID("intro_2"); });
  Examples::Add([](StoryQuestSummaryDialog& dialog) {
    dialog.InitWithQuest(LocalPlayer().Get<QuestManager>().getOrMakeQuestInstance("intro_battle_1"));
  });
}

}  // namespace corvane
