#include "features/quests/QuestManager.h"

#include "account/ServerTest.h"
#include "account/events.h"
#include "engine/scene/SceneObject.h"
#include "features/notifications/NotificationsManager.h"
#include "features/quests/OnObjectEnabledQuestCondition.h"
#include "features/quests/QuestConditions.h"
#include "features/quests/QuestHudIcon.h"
#include "features/quests/events.h"
#include "foundation/TextTools.h"
#include "gamedata/Timespans.h"
#include "protocol/copy.h"
#include "session/Dialogs.h"
#include "ui/events.h"

namespace corvane {
namespace {

using State = QuestInstanceState;
using Objective = QxQuest_ObjectiveType;
using Status = QxQuest_QuestInstanceStatusMessage;

class QuestManagerTest : public ServerTest {
 protected:
  /// Rows contain the key, type, objective, argument and quantity, then other columns as "column=value column=value".
  void UseQuests(const std::vector<std::array<std::string, 6>>& rows) {
    static constexpr const char* more[] = {"prereqQuestComplete",
                                           "prereqAccountLevel",
                                           "tutorialFlowID",
                                           "tutorialOnActivate",
                                           "tutorialOnComplete",
                                           "activeTimespan",
                                           "inactiveTimespan",
                                           "autoShowIntroConvo",
                                           "autoShowQuestInfo",
                                           "autoShowQuestComplete",
                                           "syncClientState",
                                           "isIntroTutorial",
                                           "rewardItem1",
                                           "rewardAmt1",
                                           "rewardItem2",
                                           "rewardAmt2",
                                           "rewardItem3",
                                           "rewardAmt3",
                                           "isLive"};
    std::string csv = "questKey,questType,questObjective,questArgument,questQuantity";
    for (const char* column : more) csv.append(",").append(column);
    for (const auto& row : rows) {
      csv += '\n' + row[0] + ',' + row[1] + ',' + row[2] + ",\"" + row[3] + "\"," + row[4];
      const auto given = Split(row[5], ' ');
      for (const std::string_view column : more) {
        std::string value = column == "isLive" ? "true" : "";
        for (const std::string_view its : given)
          if (its.starts_with(std::string(column) + '=')) value = its.substr(column.size() + 1);
        csv += value.empty() ? "," : ",\"" + value + '"';
      }
    }
    GameData::SetCurrent(SmallGameData(
        {{"quests", csv}, {"quest_achievement_mapping", "questKey,GPGAchievementID\nstory,achievement_story"}}));
    features = {FeatureManager::Make<ClientNotificationsManager>, FeatureManager::Make<QuestManager>};
    session->account = std::make_unique<ClientAccountData>(Key(1), features);
  }
  QuestManager& quests() { return account().Get<QuestManager>(); }
  auto Next() { return account().Get<ClientNotificationsManager>().NextNotif(); }

  static void AddActive(Status& status, std::string key, std::string its = "0", bool newly = false) {
    QxQuest_QuestInstance& record = status.activeInstances.emplace_back();
    record.questKey = std::move(key);
    record.questStatus = std::move(its);
    record.newlyActive = newly;
  }
  void LogInWith(Status status) {
    LoginAccountData login;
    status.introTutorialStatus.isStatusAtLogin = true;
    login.quests = std::move(status);
    LogIn(std::move(login));
  }
  static std::string Keys(const QuestManager::Quests& quests) {
    std::string keys;
    for (const auto& quest : quests) keys += quest->questInfo.questKey + ' ';
    return keys;
  }
  static void Do(Objective type, std::string argument0 = {}, std::string argument1 = {}) {
    EventManager::Fire(QuestObjective(type, std::move(argument0), std::move(argument1)));
  }
};

TEST_F(QuestManagerTest, TheServerDefinesTheStateOfQuests) {
  UseQuests({{"count", "daily", "NodePlay", "", "20", ""},
             {"odd", "side", "NodePlay", "", "3", ""},
             {"idle", "side", "NodePlay", "", "3", ""},
             {"story", "main", "NodePlay", "", "7", ""},
             {"done", "side", "NodePlay", "", "2", ""},
             {"broken", "side", "NoSuchThing", "", "2", ""}});
  std::string told;
  const Subscription updated = EventManager::Listen<UpdatedStoryQuestEvent>(
      [&](const auto& event) { told += event.questInstance->questInfo.questKey + ' '; });
  Status status;
  status.dailyQuestCounts.dailyQuestsCount = 3;
  AddActive(status, "count", "17");
  AddActive(status, "odd", "?");
  AddActive(status, "idle", "I");
  AddActive(status, "unknown");
  AddActive(status, "broken");
  status.completedInstances = {"story", "done"};
  status.rewardedInstances = {"story", "unknown"};
  LogInWith(status);

  EXPECT_TRUE(quests().IsReady());
  EXPECT_EQ(quests().GetDailyQuestsCount(), 3);
  const std::tuple<const char*, State, int> expected[] = {{"count", State::Active, 17},
                                                          {"odd", State::Invalid, 0},
                                                          {"idle", State::NotStarted, 0},
                                                          {"story", State::Rewarded, 7},
                                                          {"done", State::Completed, 2}};
  for (const auto& [key, state, count] : expected) {
    EXPECT_EQ(quests().GetStateForQuest(key), state) << key;
    EXPECT_EQ(quests().GetQuestInstanceForKey(key)->objectiveCount, count) << key;
  }
  EXPECT_EQ(quests().GetStateForQuest("unknown"), State::Invalid);
  EXPECT_TRUE(told.ends_with("odd idle story done story ")) << told;
  EXPECT_EQ(quests().GetQuestCountForState(State::Active), 1);

  QxQuest_QuestResetMessage reset;
  reset.questKeys = {"story", "unknown"};
  Push(reset);
  Push(QxQuest_DailyQuestResetMessage());
  EXPECT_EQ(Keys(quests().GetQuestsWithStateCached(State::NotStarted)), "count idle story ");

  ConditionsChecker::Add(QuestConditions());
  EXPECT_TRUE(ConditionsChecker::HasMetAllConditions("quest_completed DONE, quest_not_completed count"));
  EXPECT_FALSE(ConditionsChecker::HasMetAllConditions("quest_completed count"));
  EXPECT_FALSE(ConditionsChecker::HasMetAllConditions("quest_not_completed nowhere"));
}

TEST_F(QuestManagerTest, ANewQuestStartsItsStoryAndTutorials) {
  UseQuests({{"story", "main", "NodePlay", "", "1",
              "autoShowIntroConvo=true autoShowQuestInfo=true autoShowQuestComplete=true tutorialOnActivate=begin "
              "tutorialOnComplete=end"}});
  std::string told;
  const Subscription tutorials =
      EventManager::Listen<QuestTutorialEvent>([&](const auto& event) { told += event.script + ' '; });
  const Subscription achievements =
      EventManager::Listen<AchievementEvent>([&](const auto& event) { told += event.achievementID + ' '; });
  const Subscription intro = EventManager::Listen<IntroTutorialCompletedEvent>([&](const auto&) { told += "intro "; });
  LogInWith({});
  Status status;
  AddActive(status, "story", "0", true);
  Push(status);
  EXPECT_EQ(quests().GetNewlyActiveQuestCount(), 1);
  EXPECT_EQ(Keys(quests().GetQuestsWithState(State::Active, false)), "story ");
  EXPECT_NE(dynamic_cast<const AutoShowStoryConvoEvent*>(Next().get()), nullptr);
  const auto shown = Next();
  ASSERT_NE(dynamic_cast<const AutoShowStoryDialogEvent*>(shown.get()), nullptr);
  EXPECT_TRUE(dynamic_cast<const AutoShowStoryDialogEvent&>(*shown).allowCancel);

  status = {};
  status.introTutorialStatus.introTutorialCompleted = true;
  status.completedInstances = {"story"};
  Push(status);
  const auto done = Next();
  ASSERT_NE(dynamic_cast<const AutoShowStoryDialogEvent*>(done.get()), nullptr);
  EXPECT_FALSE(dynamic_cast<const AutoShowStoryDialogEvent&>(*done).allowCancel);
  EXPECT_TRUE(quests().IntroTutorialsCompleted());
  status = {};
  AddActive(status, "story", "r");
  Push(status);
  EXPECT_EQ(told, "begin intro achievement_story end ");
  Push(status);  // happens after a lost connection
  EXPECT_EQ(told, "begin intro achievement_story end ");
}

TEST_F(QuestManagerTest, QuestsStartWhenTheirConditionsAreMet) {
  QxTimeSpanData span;
  span.key = "open";
  span.startTime = "20290101-0-0";
  span.endTime = "20310101-0-0";
  SetTimeSpan(span);
  UseQuests({{"first", "main", "NodePlay", "", "1", ""},
             {"next", "main", "NodePlay", "", "1", "prereqQuestComplete=first"},
             {"last", "main", "NodePlay", "", "1", "prereqQuestComplete=first\\,next"},
             {"high", "main", "NodePlay", "", "1", "prereqAccountLevel=2"},
             {"other", "main", "NodePlay", "", "1", "tutorialFlowID=b"},
             {"mine", "main", "NodePlay", "", "1", "tutorialFlowID=a"},
             {"open", "daily", "NodePlay", "", "1", "activeTimespan=open"},
             {"shut", "side", "NodePlay", "", "1", "activeTimespan=open inactiveTimespan=x,open"},
             {"daily", "daily", "NodePlay", "", "1", ""},
             {"hidden", "side", "NodePlay", "", "1", "isLive=false"}});
  Status status;
  status.introTutorialStatus.tutorialFlowID = "a";
  status.rewardedInstances = {"first"};
  for (const char* key : {"next", "last", "high", "other", "mine", "open", "shut", "daily", "hidden"})
    AddActive(status, key, "I");
  LogInWith(status);
  EXPECT_EQ(Keys(quests().GetQuestsWithState(State::Active, false)), "");
  EXPECT_EQ(QuestHudIcon::QuestsToShow(), (std::vector<std::string>{"next", "mine"}))
      << "icons do not wait until the quest log is opened";
  EXPECT_EQ(Keys(quests().GetQuestsWithState(State::Active, true)), "next mine open ");
  EXPECT_EQ(Keys(quests().GetQuestsWithStateCached(State::Active)), "next mine open ");
  EXPECT_TRUE(quests().QuestBelongsToPlayersTutorialFlow("mine"));
  EXPECT_FALSE(quests().QuestBelongsToPlayersTutorialFlow("other"));
}

TEST_F(QuestManagerTest, ClientQuestsCountMatchingObjectives) {
  struct Case {
    const char* objective;
    const char* argument;
    Objective done;
    const char* argument0;
    const char* argument1;
    bool counts;
  };
  const Case cases[] = {{"EnterScreen", "ALL", Objective::EnterScreen, "Heroes", "", true},
                        {"EnterScreen", "", Objective::GuildChat, "", "", false},
                        {"GuildChat", "true", Objective::GuildChat, "", "", true},
                        {"EnterScreen", "Store,Heroes", Objective::EnterScreen, "Heroes", "", true},
                        {"EnterScreen", "Store, Heroes", Objective::EnterScreen, "Heroes", "", false},
                        {"EnterScreen", "heroes", Objective::EnterScreen, "Heroes", "", false},
                        {"EnterScreen", ",", Objective::EnterScreen, "", "", false},
                        {"OnObjectEnabled", "button", Objective::OnObjectEnabled, "Button", "World", true},
                        {"24", "button:world", Objective::OnObjectEnabled, "Button", "World", true},
                        {"OnObjectEnabled", "button:store", Objective::OnObjectEnabled, "Button", "World", false},
                        {"OnObjectEnabled", "button:world", Objective::OnObjectEnabled, "Button", "", false},
                        {"StartMissionStage", "cave", Objective::StartMissionStage, "cave", "1", true},
                        {"StartMissionStage", "cave", Objective::StartMissionStage, "cave", "2", false},
                        {"StartMissionStage", "cave:3", Objective::StartMissionStage, "cave", "3", true},
                        {"StartMissionStage", "Cave", Objective::StartMissionStage, "cave", "1", false}};
  std::vector<std::array<std::string, 6>> rows = {{"servers", "side", "EnterScreen", "", "9", ""}};
  for (const Case& its : cases)
    rows.push_back({"quest" + std::to_string(rows.size()), "client", its.objective, its.argument, "99", ""});
  UseQuests(rows);
  Status status;
  for (const auto& row : rows) AddActive(status, row[0]);
  LogInWith(status);
  std::size_t row = 0;
  for (const Case& its : cases) {
    const auto quest = quests().GetQuestInstanceForKey(rows[++row][0]);
    const std::int32_t before = quest->objectiveCount;
    Do(its.done, its.argument0, its.argument1);
    EXPECT_EQ(quest->objectiveCount - before, its.counts) << its.objective << ' ' << its.argument;
    EXPECT_EQ(quest->state, State::Active);
  }
  EXPECT_EQ(quests().GetQuestInstanceForKey("servers")->objectiveCount, 0);
}

TEST_F(QuestManagerTest, FinishedClientQuestsAreSentOnceAndAgainIfRefused) {
  UseQuests({{"a", "client", "EnterScreen", "", "1", "syncClientState=true"},
             {"b", "client", "EnterScreen", "", "1", "tutorialOnComplete=bravo"}});
  std::string told;
  const Subscription tutorials =
      EventManager::Listen<QuestTutorialEvent>([&](const auto& event) { told += event.script; });
  Status status;
  AddActive(status, "a");
  AddActive(status, "b");
  LogInWith(status);
  EventManager::Fire(ScreenEntered("World"));
  EXPECT_EQ(told, "bravo");
  EXPECT_EQ(Keys(quests().GetQuestsWithStateCached(State::Rewarded)), "a b ");
  EXPECT_FALSE(quests().SyncLocalClientSideQuestStateToServer());
  QxQuest_ClientSideQuestCompletedResponse answer;
  answer.status.completedInstances = {"a", "b"};
  EXPECT_EQ(Answer<QxQuest_ClientSideQuestCompletedRequest>(answer).questKeys, (std::vector<std::string>{"a", "b"}));
  StepUntil([&] { return quests().GetQuestCountForState(State::Completed) == 2; });

  quests().SetClientQuestComplete("a");
  std::optional<bool> wasError;
  EXPECT_TRUE(quests().SyncLocalClientSideQuestStateToServer([&](bool error) { wasError = error; }));
  Answer<QxQuest_ClientSideQuestCompletedRequest>(answer, false);
  StepUntil([&] { return quests().GetStateForQuest("a") == State::ClientSideCompleted; });
  EXPECT_TRUE(quests().SyncLocalClientSideQuestStateToServer([&](bool error) { wasError = error; }));
  Answer<QxQuest_ClientSideQuestCompletedRequest>(answer);
  StepUntil([&] { return wasError.has_value(); });
  EXPECT_FALSE(*wasError);
}

TEST_F(QuestManagerTest, RewardsAreClaimedOnce) {
  UseQuests({{"story", "main", "NodePlay", "", "1",
              "rewardItem1=gold rewardAmt1=5 rewardItem2=gems rewardItem3=x rewardAmt3=1"}});
  Status status;
  status.completedInstances = {"story"};
  LogInWith(status);
  const auto quest = quests().GetQuestInstanceForKey("story");
  quests().ClaimQuestRewards(quest);
  Answer<QxQuest_CompletedQuestRewardsRequest>(QxQuest_CompletedQuestRewardsResponse(), false);
  StepUntil([&] { return quest->state == State::Completed; });  // can be claimed again after a refusal

  ASSERT_EQ(quest->questInfo.questRewardItems.size(), 2u);
  EXPECT_EQ(quest->questInfo.questRewardItems[1].name, "x");
  int claimed = 0, nothing = 0;
  for (int i = 0; i < 2; ++i)
    quests().ClaimQuestRewards(quest, [&](const auto&, const auto* rewards) { ++(rewards ? claimed : nothing); });
  EXPECT_EQ(nothing, 1);
  EXPECT_EQ(quest->state, State::Rewarded);
  Answer<QxQuest_CompletedQuestRewardsRequest>(QxQuest_CompletedQuestRewardsResponse());
  StepUntil([&] { return claimed == 1; });
}

TEST_F(QuestManagerTest, QuestsAreRequestedAgainAfterALostConnection) {
  UseQuests(
      {{"story", "main", "NodePlay", "", "3", ""}, {"won", "main", "NodePlay", "", "1", "autoShowQuestComplete=true"}});
  Status before;
  AddActive(before, "won");
  LogInWith(before);
  account().LocalPlayerDidLogout();
  account().LocalPlayerDidLogin();
  QxQuest_QuestInstancesResponse answer;
  AddActive(answer.status, "story", "2");
  answer.status.completedInstances = {"won"};
  EXPECT_FALSE(Answer<QxQuest_QuestInstancesRequest>(answer).includeClientSideQuests);
  StepUntil([&] { return quests().GetStateForQuest("story") == State::Active; });
  EXPECT_EQ(quests().GetQuestInstanceForKey("story")->objectiveCount, 2);
  EXPECT_TRUE(dynamic_cast<const AutoShowStoryDialogEvent*>(Next().get())) << "the player has not heard of it yet";
}

TEST_F(QuestManagerTest, AnObjectCountsAsSeenOnlyOnce) {
  int seen = 0;
  const Subscription objectives = EventManager::Listen<QuestObjective>([&](const QuestObjective& done) {
    ++seen;
    EXPECT_EQ(done.argument0, "Lamp");
  });
  engine::SceneObject& lamp = engine::SceneObject::Create("Lamp");
  lamp.Add<OnObjectEnabledQuestCondition>();
  for (const bool active : {false, true, false, true}) lamp.SetActive(active);
  EXPECT_EQ(seen, 1);
}

}  // namespace
}  // namespace corvane
