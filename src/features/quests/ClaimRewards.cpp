/*
 * Claims a quest through the player's QuestManager and, in the callback that receives the claimed
 * quest and its rewards, pushes an ItemRewardDialog. The outro conversation is handed to that
 * dialog to be played after it, so a claim without anything to show starts no conversation here
 * either.
 */
#include "features/quests/ClaimRewards.h"

#include "account/ClientAccountData.h"
#include "features/quests/QuestManager.h"
#include "features/rewards/ItemRewardDialog.h"
#include "features/rewards/RewardItems.h"
#include "protocol/currency.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

bool HoldsAnything(const QxReward_RewardDefinition& rewards) {
  return !RewardedItems(rewards).empty() || !CurrenciesInOrder(rewards).empty() || rewards.accountXPReward > 0;
}

}  // namespace

void ClaimAndShowRewards(const std::shared_ptr<QuestInstance>& quest, ItemRewardDialogStyle style) {
  LocalPlayer().Get<QuestManager>().ClaimQuestRewards(
      quest, [style](const QuestManager::Quest& claimed, const QxReward_RewardDefinition* rewards) {
        if (!rewards || !HoldsAnything(*rewards)) return;
        // Outro conversations of story quests are started elsewhere.
        const std::string talk = claimed->questInfo.IsStoryQuest() ? "" : claimed->questInfo.outroConvo;
        // The closure holds its own copy of the rewards, so it does not depend on how long the
        // pointer passed to the callback stays valid.
        ScreenDirector::Director().PushDialogWithKey("ItemRewardDialog",
                                                     [talk, style, given = *rewards](ItemRewardDialog& dialog) {
                                                       if (!talk.empty()) dialog.SetConvoToPlayAfterScreen(talk);
                                                       dialog.show(given, style);
                                                     });
      });
}

}  // namespace corvane
