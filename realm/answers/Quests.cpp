/*
 * Answers the quest requests of the client from two sources: the fixed quest entries in the
 * content and the player's QuestLog, which holds the state of each quest. A quest moves from Open
 * to Completed to Rewarded; client quests are completed here on the client's word, and claiming
 * the rewards makes the last step. Most answers carry a status from StatusOfQuests, which has to
 * be built after the log was changed.
 */
#include "protocol/debug.h"
#include "realm/answers/Answers.h"
#include "realm/game/GameServer.h"
#include "realm/game/QuestLog.h"
#include "realm/game/Rewards.h"

namespace corvane::realm {
namespace {

const DB_quest_Entry& QuestOf(const Player& player, std::string_view key) {
  const auto quest = std::ranges::find(player.content.Quests(), key, &DB_quest_Entry::questKey);
  return quest == player.content.Quests().end() ? throw Refusal("label_error") : *quest;
}

}  // namespace

void AnswerQuests(GameServer& server) {
  Players& players = server.GetPlayers();
  server.On<QxQuest_LoginDataRequest>([&players](const QxQuest_LoginDataRequest&, Player& player) {
    QxQuest_LoginDataResponse answer;
    answer.status = StatusOfQuests(player, QuestNews::All);
    answer.status.introTutorialStatus.isStatusAtLogin = true;
    AwaitNextDay(players, player);
    return answer;
  });
  server.On<QxQuest_QuestInstancesRequest>([&players](const QxQuest_QuestInstancesRequest& ask, Player& player) {
    QxQuest_QuestInstancesResponse answer;
    answer.status = StatusOfQuests(player, QuestNews::All);
    AwaitNextDay(players, player);  // a client that reconnects to a restarted realm only sends this request
    if (!ask.includeClientSideQuests)
      std::erase_if(answer.status.activeInstances, [&](const QxQuest_QuestInstance& active) {
        return QuestOf(player, active.questKey).questType == QxQuest_Constants::QUESTTYPE_CLIENT;
      });
    return answer;
  });
  server.On<QxDebug_ResetQuestsRequest>([](const QxDebug_ResetQuestsRequest&, Player& player) {
    player.Of<QuestLog>() = {};
    return QxDebug_ResetQuestsResponse();
  });
  server.On<QxQuest_SetHasSeenStoryRequest>([](const QxQuest_SetHasSeenStoryRequest& ask, Player& player) {
    // QuestOf refuses an unknown key before the log is touched; otherwise the index operator would
    // create an entry for a quest that does not exist.
    player.Of<QuestLog>().quests[QuestOf(player, ask.questKey).questKey].hasSeenStory = true;
    QxQuest_SetHasSeenStoryResponse answer;
    answer.questKey = ask.questKey;
    return answer;
  });
  server.On<QxQuest_ClientSideQuestCompletedRequest>(
      [](const QxQuest_ClientSideQuestCompletedRequest& ask, Player& player) {
        for (const std::string& key : ask.questKeys) {
          const DB_quest_Entry& quest = QuestOf(player, key);
          if (quest.questType != QxQuest_Constants::QUESTTYPE_CLIENT) throw Refusal("label_error");
          QuestLog::Entry& entry = player.Of<QuestLog>().quests[key];
          // A repeated report must not set a completed or rewarded quest back to Completed, as its
          // rewards could then be claimed again.
          if (entry.state != QuestState::Open) continue;
          entry.state = QuestState::Completed;
          entry.told = false;
        }
        QxQuest_ClientSideQuestCompletedResponse answer;
        answer.status = StatusOfQuests(player, QuestNews::Fresh);
        return answer;
      });
  server.On<QxQuest_CompletedQuestRewardsRequest>([](const QxQuest_CompletedQuestRewardsRequest& ask, Player& player) {
    const DB_quest_Entry& quest = QuestOf(player, ask.questKey);
    BeginDay(player);  // must come before `entry` is found, because it removes entries
    QuestLog::Entry& entry = player.Of<QuestLog>().quests[ask.questKey];
    // The whole answer is kept in the entry at the first claim. A client that asks again gets that
    // same answer, and nothing is granted a second time. This must come before the check of the
    // state, which is Rewarded by then and would be refused.
    if (*entry.rewards) return **entry.rewards;
    if (entry.state != QuestState::Completed) throw Refusal("label_error");
    entry.state = QuestState::Rewarded;
    entry.told = false;
    QxQuest_CompletedQuestRewardsResponse answer;
    answer.questKey = ask.questKey;
    answer.rewards = Grant(player,
                           {{quest.rewardItem1, quest.rewardAmt1},
                            {quest.rewardItem2, quest.rewardAmt2},
                            {quest.rewardItem3, quest.rewardAmt3}},
                           quest.accountXpReward);
    answer.status = StatusOfQuests(player, QuestNews::Fresh);
    // This instance lets the client start the quest's last tutorial.
    QxQuest_QuestInstance& claimed = answer.status.activeInstances.emplace_back();
    claimed.questKey = quest.questKey;
    claimed.questStatus = std::string(QxQuest_Constants::REWARDED_QUEST_KEY);
    // Copied from the log, so the added instance agrees with what SetHasSeenStory recorded.
    claimed.hasSeenStory = entry.hasSeenStory;
    *entry.rewards = answer;
    return answer;
  });
}

}  // namespace corvane::realm
