#include "realm/game/QuestLog.h"

#include <algorithm>

#include "foundation/TextTools.h"
#include "protocol/EnumNames.h"
#include "realm/game/Player.h"
#include "realm/game/Rewards.h"

namespace corvane::realm {
namespace {

bool MayBegin(Player& player, const DB_quest_Entry& quest) {
  const std::int32_t level = AccountLevel(player);
  if (!quest.isLive || level < quest.prereqAccountLevel) return false;
  if (quest.prereqMaxAccountLevel > 0 && level > quest.prereqMaxAccountLevel) return false;
  const auto& quests = player.Of<QuestLog>().quests;
  return std::ranges::all_of(Split(quest.prereqQuestComplete, ','), [&](std::string_view key) {
    const auto before = quests.find(key);
    return before != quests.end() && before->second.state == QuestState::Rewarded;
  });
}

bool Asks(const DB_quest_Entry& quest, std::string_view argument) {
  const auto wanted = Split(quest.questArgument, ',');
  return wanted.empty() || wanted.front() == "all" || std::ranges::count(wanted, argument) > 0;
}

/// Regions can be conquered before anybody asks for it, and only once.
bool IsConquered(const Player& player, const DB_quest_Entry& quest) {
  if (quest.questObjective != convertToString(QxQuest_ObjectiveType::RegionDefeat)) return false;
  return quest.questQuantity <= std::ranges::count_if(player.map.storyRegions, [&](const auto& region) {
           return !region.completedDifficulties.empty() && Asks(quest, region.regionKey);
         });
}

}  // namespace

QxQuest_QuestInstanceStatusMessage StatusOfQuests(Player& player, QuestNews news) {
  QxQuest_QuestInstanceStatusMessage status;
  status.introTutorialStatus.introTutorialCompleted = true;
  QxQuest_DailyQuestCounts& daily = status.dailyQuestCounts;
  for (const DB_quest_Entry& quest : player.content.Quests()) {
    QuestLog::Entry& entry = player.Of<QuestLog>().quests[quest.questKey];
    if (entry.state == QuestState::Open) {
      if (!MayBegin(player, quest)) continue;
      if (IsConquered(player, quest)) entry.state = QuestState::Completed, entry.told = false;
    }
    if (quest.questType == QxQuest_Constants::QUESTTYPE_DAILY) {
      ++daily.dailyQuestsCount;
      daily.dailyQuestsCompletedCount += entry.state != QuestState::Open;
    }
    if (news == QuestNews::Fresh && entry.told) continue;
    if (entry.state == QuestState::Open) {
      QxQuest_QuestInstance& active = status.activeInstances.emplace_back();
      active.questKey = quest.questKey;
      active.questStatus = std::to_string(entry.count);
      active.newlyActive = !entry.told;
      active.hasSeenStory = entry.hasSeenStory;
    } else {
      (entry.state == QuestState::Completed ? status.completedInstances : status.rewardedInstances)
          .push_back(quest.questKey);
    }
    entry.told = true;
  }
  daily.allCompleted = daily.dailyQuestsCompletedCount == daily.dailyQuestsCount;
  return status;
}

void Score(Player& player, QxQuest_ObjectiveType objective, std::string_view argument, std::int32_t amount) {
  bool scored = false;
  for (const DB_quest_Entry& quest : player.content.Quests()) {
    if (quest.questObjective != convertToString(objective) || !Asks(quest, argument)) continue;
    if (quest.questType == QxQuest_Constants::QUESTTYPE_CLIENT || !MayBegin(player, quest)) continue;
    QuestLog::Entry& entry = player.Of<QuestLog>().quests[quest.questKey];
    if (entry.state != QuestState::Open) continue;
    entry.count = std::min(entry.count + amount, quest.questQuantity);
    if (entry.count == quest.questQuantity) entry.state = QuestState::Completed;
    entry.told = false;
    scored = true;
  }
  if (scored) player.Push(StatusOfQuests(player, QuestNews::Fresh));
}

}  // namespace corvane::realm
