#include "account/ClientAccountData.h"
#include "features/quests/QuestManager.h"
#include "foundation/Logger.h"
#include "foundation/TextTools.h"
#include "protocol/quest.h"
#include "session/BuildConfig.h"

namespace corvane {

using State = QuestInstanceState;

bool QuestManager::IntroTutorialsCompleted() const {
  return introTutorialsCompleted_ || BuildConfig::GetBoolConfigValue("FORCE_NO_TUTORIAL");
}

QuestManager::Quest QuestManager::GetQuestInstanceForKey(std::string_view key) const {
  const Quest* quest = questInstances_.Find(key);
  return quest ? *quest : nullptr;
}

QuestManager::Quest QuestManager::getOrMakeQuestInstance(std::string_view key) {
  if (Quest quest = GetQuestInstanceForKey(key)) return quest;
  auto info = QuestInfo::Find(key);
  if (!info) return nullptr;
  questsPerStateAreOld_ = true;
  return questInstances_.Put(key, std::make_shared<QuestInstance>(*std::move(info)));
}

State QuestManager::GetStateForQuest(std::string_view key) const {
  if (const Quest quest = GetQuestInstanceForKey(key)) return quest->state;
  return QuestInfo::Find(key) ? State::NotStarted : State::Invalid;
}

bool QuestManager::GetLiveStateForQuest(std::string_view key) const {
  if (const Quest quest = GetQuestInstanceForKey(key)) return quest->questInfo.isLive;
  const auto info = QuestInfo::Find(key);
  return info && info->isLive;
}

bool QuestManager::QuestBelongsToPlayersTutorialFlow(std::string_view key) const {
  const Quest quest = GetQuestInstanceForKey(key);
  const auto info = quest ? quest->questInfo : QuestInfo::Find(key);
  if (!info) return false;
  return info->tutorialFlowID.empty() ||
         info->tutorialFlowID == (introTutorialFlowID_.empty() ? "legacy" : introTutorialFlowID_);
}

QuestManager::Quests QuestManager::AllQuests() const {
  Quests all;
  for (const auto& [key, quest] : questInstances_) all.push_back(quest);
  return all;
}

QuestManager::Quests QuestManager::GetQuestsWithState(State state, bool checkPrereqs) {
  Quests found;
  for (const auto& [key, quest] : questInstances_) {
    if (!quest->questInfo.isLive) continue;
    const bool canBegin = state == State::Active && quest->state == State::NotStarted && checkPrereqs;
    if (state == State::Active && quest->state == State::NewlyActive) {
      found.push_back(quest);
    } else if (quest->state == state || canBegin) {
      if (checkPrereqs && !checkQuestPrereqs(*quest)) continue;
      if (canBegin) Change(*quest, State::Active);
      found.push_back(quest);
    }
  }
  return found;
}

const QuestManager::Quests& QuestManager::GetQuestsWithStateCached(State state) const {
  if (std::exchange(questsPerStateAreOld_, false)) {
    for (Quests& quests : questsPerState_) quests.clear();
    for (const auto& [key, quest] : questInstances_)
      questsPerState_[static_cast<std::size_t>(quest->state)].push_back(quest);
  }
  return questsPerState_[static_cast<std::size_t>(state)];
}

bool QuestManager::checkQuestPrereqs(const QuestInstance& quest) const {
  const QuestInfo& info = quest.questInfo;
  const std::int32_t level = account_.AccountLevel();
  return info.isLive && info.IsActiveForTimespan() && level >= info.prereqAccountLevel &&
         (info.prereqMaxAccountLevel <= 0 || level <= info.prereqMaxAccountLevel) &&
         HasRewardedAllOf(info.prereqQuestComplete, quest) &&
         (introTutorialFlowID_.empty() || info.tutorialFlowID.empty() || info.tutorialFlowID == introTutorialFlowID_);
}

bool QuestManager::HasRewardedAllOf(std::string keys, const QuestInstance& quest) const {
  std::erase_if(keys, [](char c) { return c == '\\' || c == ' '; });
  bool hasAll = true;
  for (const std::string_view key : Split(keys, ',')) {
    const State state = GetStateForQuest(key);
    hasAll &= state == State::Rewarded;
    if (state == State::Invalid && !GetQuestInstanceForKey(key))
      Logger::Error("Prereq for quest " + quest.questInfo.questKey + " does not exist: " + std::string(key));
  }
  return hasAll;
}

}  // namespace corvane
