#pragma once

#include <functional>
#include <set>

#include "account/FeatureManager.h"
#include "features/quests/QuestInstance.h"
#include "gamedata/Keyed.h"

namespace corvane {

class QxQuest_QuestInstance;
class QxQuest_QuestInstanceStatusMessage;
class QxQuest_QuestResetMessage;
class QxReward_RewardDefinition;

/// The player's quests. The server counts the progress, except for quests of the type "client", which are counted here:
/// features fire a `QuestObjective` when the player does something that counts.
class QuestManager final : public FeatureManager {
 public:
  using Quest = std::shared_ptr<QuestInstance>;
  using Quests = std::vector<Quest>;

  explicit QuestManager(ClientAccountData& account);
  ~QuestManager() override;
  void Start(const LoginAccountData& login) override;
  void LocalPlayerDidLogin() override;

  /// True once the state of the quests is known.
  bool IsReady() const { return isReady_; }
  /// Also true if the build has no tutorials.
  bool IntroTutorialsCompleted() const;
  const std::string& introTutorialFlowID() const { return introTutorialFlowID_; }

  // --- one quest ---
  /// Returns null if the player does not have this quest yet.
  Quest GetQuestInstanceForKey(std::string_view key) const;
  /// Returns null only if the quest does not exist or is invalid.
  Quest getOrMakeQuestInstance(std::string_view key);
  QuestInstanceState GetStateForQuest(std::string_view key) const;
  bool GetLiveStateForQuest(std::string_view key) const;
  bool QuestBelongsToPlayersTutorialFlow(std::string_view key) const;

  // --- many quests; badges ask for the counts every second ---
  /// Returns visible quests in the order in which they were added. Asking for active quests with `checkPrereqs` also
  /// starts all quests whose requirements are met.
  Quests GetQuestsWithState(QuestInstanceState state, bool checkPrereqs);
  /// Valid until a quest changes.
  const Quests& GetQuestsWithStateCached(QuestInstanceState state) const;
  std::int32_t GetQuestCountForState(QuestInstanceState state) const {
    return static_cast<std::int32_t>(GetQuestsWithStateCached(state).size());
  }
  std::int32_t GetNewlyActiveQuestCount() const { return static_cast<std::int32_t>(newlyActiveQuests_.size()); }
  void ClearNewlyActiveQuestCount() { newlyActiveQuests_.clear(); }
  std::int32_t GetDailyQuestsCount() const { return dailyQuestsCount_; }
  std::int32_t GetDailyQuestsCompletedCount() const { return dailyQuestsCompletedCount_; }

  // --- progress that the client counts, see QuestScoring.cpp ---
  void CheckAndScoreLocalObjective(QxQuest_ObjectiveType objective, std::string_view argument0 = {},
                                   std::string_view argument1 = {});
  void SetClientQuestComplete(std::string_view key);
  /// Sends quests that were completed on the client to the server. Returns false if there are none. After success,
  /// calls `onAnswer(false)`. If the server refuses them and the player wants to retry, calls `onAnswer(true)`, or
  /// sends them again if there is no callback.
  bool SyncLocalClientSideQuestStateToServer(std::function<void(bool wasError)> onAnswer = nullptr);

  /// `rewards` is null if there was nothing to claim. Not called if the request fails.
  using OnQuestRewardsClaimedCallback = std::function<void(const Quest&, const QxReward_RewardDefinition* rewards)>;
  void ClaimQuestRewards(const Quest& quest, OnQuestRewardsClaimedCallback callback = nullptr);

  /// For testers: resets all quests.
  void DebugResetQuests();

 private:
  void OnQuestInstanceStatusMessage(const QxQuest_QuestInstanceStatusMessage& status);
  void OnNewlyActive(const Quest& quest, bool isStatusAtLogin);
  void AnnounceCompleted(const Quest& quest) const;
  void ConsumeQuestInstanceStatusMessage(const QxQuest_QuestInstanceStatusMessage& status);
  void TakeDailyCounts(const QxQuest_QuestInstanceStatusMessage& status);
  void RequestQuestInstances();
  Quest UpdateFrom(const QxQuest_QuestInstance& record);
  Quest Finish(const std::string& key, QuestInstanceState state);
  void Restart(const std::function<bool(const QuestInstance&)>& which);

  bool checkQuestPrereqs(const QuestInstance& quest) const;
  bool HasRewardedAllOf(std::string keys, const QuestInstance& quest) const;
  void Change(QuestInstance& quest, QuestInstanceState state, std::int32_t count);
  void Change(QuestInstance& quest, QuestInstanceState state) { Change(quest, state, quest.objectiveCount); }
  void PlayTutorialOnComplete(const QuestInstance& quest) const;
  void RepeatTutorials() const;
  /// Returns a copy, since event listeners may add quests.
  Quests AllQuests() const;
  void OnScreenEntered(const std::string& screenKey);
  void OnClientQuestsRefused(const Quests& sent, std::function<void(bool wasError)> onAnswer);

  ClientAccountData& account_;
  Keyed<Quest> questInstances_;
  std::unique_ptr<QxQuest_QuestInstanceStatusMessage> loginStatus_;  // kept until the login is complete
  bool isReady_ = false;
  bool introTutorialsCompleted_ = false;
  std::string introTutorialFlowID_;
  std::set<std::string> newlyActiveQuests_;  // daily quests are added again each day
  DateTime day_;                             // of the daily quests
  std::int32_t dailyQuestsCount_ = 0;
  std::int32_t dailyQuestsCompletedCount_ = 0;

  mutable std::array<Quests, 8> questsPerState_;
  mutable bool questsPerStateAreOld_ = false;
  std::vector<Subscription> subscriptions_;
};

}  // namespace corvane
