#include "features/quests/QuestManager.h"

#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "account/LoginAccountData.h"
#include "account/events.h"
#include "features/notifications/NotificationsManager.h"
#include "features/quests/events.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"
#include "protocol/debug.h"
#include "session/BuildConfig.h"
#include "session/Dialogs.h"
#include "ui/events.h"

namespace corvane {

using State = QuestInstanceState;

QuestManager::QuestManager(ClientAccountData& account) : account_(account) {
  CommsManager& comms = CommsManager::Instance();
  subscriptions_.push_back(comms.AddServerMessageListener<QxQuest_QuestInstanceStatusMessage>(
      [this](const auto& status) { OnQuestInstanceStatusMessage(status); }));
  subscriptions_.push_back(comms.AddServerMessageListener<QxQuest_QuestResetMessage>([this](const auto& reset) {
    Restart([&](const auto& quest) { return std::ranges::count(reset.questKeys, quest.questInfo.questKey) > 0; });
  }));
  subscriptions_.push_back(comms.AddServerMessageListener<QxQuest_DailyQuestResetMessage>([this](const auto&) {
    day_ = ClientTime::CurrentTime().Date();
    dailyQuestsCompletedCount_ = 0;
    Restart([](const auto& quest) { return quest.questInfo.questType == "daily"; });
  }));
  subscriptions_.push_back(EventManager::Listen<QuestObjective>(
      [this](const auto& done) { CheckAndScoreLocalObjective(done.type, done.argument0, done.argument1); }));
  subscriptions_.push_back(
      EventManager::Listen<ScreenEntered>([this](const auto& entered) { OnScreenEntered(entered.screenKey); }));
}

QuestManager::~QuestManager() = default;

void QuestManager::Start(const LoginAccountData& login) {
  if (!login.quests) return;
  loginStatus_ = std::make_unique<QxQuest_QuestInstanceStatusMessage>(*login.quests);
  OnQuestInstanceStatusMessage(*loginStatus_);
}

void QuestManager::LocalPlayerDidLogin() {
  const auto status = std::move(loginStatus_);
  if (!status) {
    // The server does not repeat this message if the connection was lost at midnight.
    if (day_ < ClientTime::CurrentTime().Date())
      CommsManager::Instance().ReceiveForwardedServerMessage(QxQuest_DailyQuestResetMessage());
    return RequestQuestInstances();
  }
  day_ = ClientTime::CurrentTime().Date();
  ConsumeQuestInstanceStatusMessage(*status);
  RepeatTutorials();
}

/// Tutorials that the player has not finished ended with the last login. The first battles start their own.
void QuestManager::RepeatTutorials() const {
  if (!introTutorialsCompleted_) return;
  for (const Quest& quest : AllQuests())
    if (const QuestInfo& info = quest->questInfo;
        quest->IsActive() && quest->objectiveCount == 0 && !info.tutorialOnActivate.empty())
      EventManager::Fire(QuestTutorialEvent(info.tutorialOnActivate, true, info.questKey));
}

void QuestManager::RequestQuestInstances() {
  QxQuest_QuestInstancesRequest request;
  request.includeClientSideQuests = false;  // the client knows more about them than the server
  CommsManager::Instance().Request(request, {.shield = TapShieldType::None},
                                   Bound(this, [this](ResponseResult result, QxQuest_QuestInstancesResponse* response) {
                                     if (response && response->success)
                                       ConsumeQuestInstanceStatusMessage(response->status);
                                     else if (result != ResponseResult::CANCELLED)  // the next login asks again
                                       AskAgainLater(*this, [this] { RequestQuestInstances(); });
                                   }));
}

// --- messages of the server ---

void QuestManager::OnQuestInstanceStatusMessage(const QxQuest_QuestInstanceStatusMessage& status) {
  const QxQuest_IntroTutorialStatus& intro = status.introTutorialStatus;
  if (!introTutorialsCompleted_ && intro.introTutorialCompleted) {
    introTutorialsCompleted_ = true;
    if (!intro.isStatusAtLogin) EventManager::Fire(IntroTutorialCompletedEvent());
  }
  if (introTutorialFlowID_.empty()) introTutorialFlowID_ = intro.tutorialFlowID;
  TakeDailyCounts(status);

  auto* notifs = account_.Find<ClientNotificationsManager>();
  for (const QxQuest_QuestInstance& record : status.activeInstances) {
    const Quest quest = UpdateFrom(record);
    if (!quest) continue;
    if (record.newlyActive) OnNewlyActive(quest, intro.isStatusAtLogin);
    if (notifs && !record.hasSeenStory && quest->questInfo.autoShowQuestInfo)
      // Low priority, because the dialog leads away from the map, where new places must be shown first.
      notifs->AddNotifWithPriority(std::make_shared<AutoShowStoryDialogEvent>(quest), NotificationsPriority::Low);
  }
  const auto finish = [&](const std::string& key, State state) {
    const Quest quest = Finish(key, state);
    if (!quest) return;
    if (state == State::Completed) AnnounceCompleted(quest);
    if (const Row achievement = GameData::Current().questAchievementData.Find(key))
      EventManager::Fire(AchievementEvent(achievement.GetOr("GPGAchievementID", "")));
  };
  for (const std::string& key : status.completedInstances) finish(key, State::Completed);
  for (const std::string& key : status.rewardedInstances) finish(key, State::Rewarded);
  EventManager::Fire(QuestsUpdatedEvent());
}

void QuestManager::TakeDailyCounts(const QxQuest_QuestInstanceStatusMessage& status) {
  dailyQuestsCount_ = status.dailyQuestCounts.dailyQuestsCount;
  dailyQuestsCompletedCount_ = status.dailyQuestCounts.dailyQuestsCompletedCount;
}

void QuestManager::OnNewlyActive(const Quest& quest, bool isStatusAtLogin) {
  const QuestInfo& info = quest->questInfo;
  newlyActiveQuests_.emplace(info.questKey);
  if (info.IsStoryQuest()) EventManager::Fire(NewlyActiveQuestEvent(quest));
  if (!info.tutorialOnActivate.empty() && !introTutorialsCompleted_)
    EventManager::Fire(QuestTutorialEvent(info.tutorialOnActivate, true, info.questKey));
  auto* notifs = account_.Find<ClientNotificationsManager>();
  if (notifs && info.autoShowIntroConvo && !isStatusAtLogin && !quest->hasSeenStory)
    notifs->AddNotif(std::make_shared<AutoShowStoryConvoEvent>(quest, info.introConvo));
}

void QuestManager::AnnounceCompleted(const Quest& quest) const {
  auto* notifs = account_.Find<ClientNotificationsManager>();
  if (notifs && quest->questInfo.autoShowQuestComplete)
    notifs->AddNotif(std::make_shared<AutoShowStoryDialogEvent>(quest, false));
}

void QuestManager::ConsumeQuestInstanceStatusMessage(const QxQuest_QuestInstanceStatusMessage& status) {
  TakeDailyCounts(status);
  for (const QxQuest_QuestInstance& record : status.activeInstances) {
    const Quest quest = UpdateFrom(record);
    if (quest && quest->questInfo.IsStoryQuest()) EventManager::Fire(UpdatedStoryQuestEvent(quest));
  }
  for (const std::string& key : status.completedInstances) {
    const Quest quest = getOrMakeQuestInstance(key);
    const bool isNews = quest && !quest->IsCompleted();  // the server's message was lost with the connection
    Finish(key, State::Completed);
    if (isNews) AnnounceCompleted(quest);
  }
  for (const std::string& key : status.rewardedInstances) Finish(key, State::Rewarded);
  isReady_ = true;
  EventManager::Fire(QuestsUpdatedEvent());
}

QuestManager::Quest QuestManager::UpdateFrom(const QxQuest_QuestInstance& record) {
  const Quest quest = getOrMakeQuestInstance(record.questKey);
  if (!quest) {
    Logger::Warning("Missing active quest data for quest " + record.questKey);
    return nullptr;
  }
  quest->hasSeenStory = record.hasSeenStory;
  const std::string& status = record.questStatus;
  if (status == QxQuest_Constants::COMPLETED_QUEST_KEY) {
    Change(*quest, State::Completed);
  } else if (status == QxQuest_Constants::REWARDED_QUEST_KEY) {
    // Logins and reconnects repeat known states.
    const bool isNews = std::exchange(quest->isClaimed, false) || quest->IsActive() || quest->state == State::Completed;
    Change(*quest, State::Rewarded);
    if (isNews && !quest->questInfo.IsClientQuest()) PlayTutorialOnComplete(*quest);
  } else if (status == QxQuest_Constants::NOPREREQS_QUEST_KEY) {
    Change(*quest, State::NotStarted, 0);
  } else if (const auto count = ParseInteger<std::int32_t>(status)) {
    Change(*quest, record.newlyActive ? State::NewlyActive : State::Active, *count);
  } else {
    Change(*quest, State::Invalid, 0);
  }
  return quest;
}

QuestManager::Quest QuestManager::Finish(const std::string& key, State state) {
  const Quest quest = getOrMakeQuestInstance(key);
  if (!quest) {
    Logger::Warning(state == State::Completed ? "Could not find quest info for completed quest"
                                              : "Could not find quest info for rewarded quest",
                    Logger::LocalAndRemote, {{"quest", key}});
    return nullptr;
  }
  Change(*quest, state, quest->questInfo.questQuantity);
  if (quest->questInfo.IsStoryQuest()) EventManager::Fire(UpdatedStoryQuestEvent(quest));
  return quest;
}

void QuestManager::Restart(const std::function<bool(const QuestInstance&)>& which) {
  for (const Quest& quest : AllQuests())
    if (which(*quest)) Change(*quest, State::NotStarted, 0);
  EventManager::Fire(QuestsUpdatedEvent());
}

void QuestManager::Change(QuestInstance& quest, State state, std::int32_t count) {
  quest.state = state;
  quest.objectiveCount = count;
  questsPerStateAreOld_ = true;
}

void QuestManager::PlayTutorialOnComplete(const QuestInstance& quest) const {
  const QuestInfo& info = quest.questInfo;
  if (!info.tutorialOnComplete.empty() && !(info.isIntroTutorial && introTutorialsCompleted_))
    EventManager::Fire(QuestTutorialEvent(info.tutorialOnComplete, true, info.questKey));
}

// --- rewards ---

void QuestManager::ClaimQuestRewards(const Quest& quest, OnQuestRewardsClaimedCallback callback) {
  if (quest->state != State::Completed) {
    if (callback) callback(quest, nullptr);
    return;
  }
  Change(*quest, State::Rewarded);
  quest->isClaimed = true;
  QxQuest_CompletedQuestRewardsRequest request;
  request.questKey = quest->questInfo.questKey;
  const auto claim = [](QuestManager& self, Quest quest, QxQuest_CompletedQuestRewardsRequest request,
                        OnQuestRewardsClaimedCallback callback) -> engine::Routine {
    const auto reply = co_await AskAcrossReconnects(std::move(request));
    if (!reply) co_return Dialogs::Current().PresentBasicConnectionErrorDialog("");
    if (!reply->success) {
      // Daily quests may have restarted meanwhile.
      if (std::exchange(quest->isClaimed, false) && quest->state == State::Rewarded)
        self.Change(*quest, State::Completed);
      co_return Dialogs::Current().PresentMessage("refusal_title", reply->failReasonStr);
    }
    CommsManager::Instance().ReceiveForwardedServerMessage(reply->status);
    EventManager::Fire(QuestRewardsClaimedEvent(quest));
    if (callback) callback(quest, &reply->rewards);
  };
  engine::Run(claim(*this, quest, std::move(request), std::move(callback)), this);
}

void QuestManager::DebugResetQuests() {
  CommsManager::Instance().Request(
      QxDebug_ResetQuestsRequest(), {}, Bound(this, [this](ResponseResult, QxDebug_ResetQuestsResponse*) {
        std::string tutorialOf;
        for (const Quest& quest : AllQuests()) {
          Change(*quest, checkQuestPrereqs(*quest) ? State::NewlyActive : State::NotStarted, 0);
          const QuestInfo& info = quest->questInfo;
          if (info.tutorialOnActivate.empty() || introTutorialsCompleted_ || !tutorialOf.empty()) continue;
          tutorialOf = info.questKey;
          EventManager::Fire(QuestTutorialEvent(info.tutorialOnActivate, false, info.questKey));
        }
      }));
}

}  // namespace corvane
