#include "account/ClientAccountData.h"
#include "engine/files/Files.h"
#include "engine/ui/Button.h"
#include "features/festivals/EventActions.h"
#include "features/quests/QuestDialogController.h"
#include "features/quests/events.h"
#include "foundation/Clock.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "realm/game/QuestLog.h"
#include "support/LogLines.h"
#include "ui/texts/FloatyTextManagerReward.h"

namespace corvane {
namespace {

using State = QuestInstanceState;

struct QuestJourney : testing::Test {
  void SetUp() override { ASSERT_TRUE(game.SeesMap()) << log.Text(); }

  void HasDone(QxQuest_ObjectiveType objective, const char* what, int times) {
    realm.WithPlayers([&, id = LocalPlayer().KesplayerGukey()](realm::Players& players) {
      Score(*players.Find(id), objective, what, times);
    });
  }
  static State StateOf(const char* quest) { return LocalPlayer().Get<QuestManager>().GetStateForQuest(quest); }
  /// The quest log, or null if another dialog is in front.
  static const QuestDialogController* Log() {
    return dynamic_cast<const QuestDialogController*>(ScreenDirector::Director().CurrentDialog());
  }
  int Rows() { return const_cast<QuestDialogController*>(Log())->NumberOfCellsInTable(); }

  const LogLines log;
  realm::Realm realm{{.content = Game::Content()}};
  Game game{realm.LaunchRoot()};
};

TEST_F(QuestJourney, DailyQuestsAreClaimedAndRestartTheNextDay) {
  HasDone(QxQuest_ObjectiveType::NodeDefeat, "story_9_9", 10);
  HasDone(QxQuest_ObjectiveType::HeroSummon, "basic", 1);
  ASSERT_TRUE(game.Until([] { return StateOf("daily_lantern") == State::Completed; })) << log.Text();
  PerformAction("worldmap|quest|daily");
  ASSERT_TRUE(game.Until([&] { return Log() && Rows() == 7; })) << log.Text();

  const std::int64_t gold = LocalPlayer().currency.getCurrency("soft_currency");
  for (const int rowsLeft : {6, 5}) {
    game.driver.RunFor(0.5);
    ASSERT_TRUE(game.Tap("claimRewardsButton"));
    ASSERT_TRUE(game.Until([&] { return Log() && Rows() == rowsLeft; })) << log.Text();
  }
  EXPECT_EQ(LocalPlayer().currency.getCurrency("soft_currency"), gold + 5000);
  const auto showsExperience = [] {
    bool found = false;
    FloatyTextManagerReward::Instance()->Object().ForEachInChildren<engine::Text>(
        [&](const engine::Text& text) { found |= text.GetText().starts_with("Experience x"); });
    return found;
  };
  EXPECT_TRUE(game.Until(showsExperience)) << log.Text();

  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("goButton"));  // of the quest that asks for trained heroes
  EXPECT_TRUE(game.Until([] { return !ScreenDirector::Director().IsScreenActive("WorldMap"); })) << log.Text();

  const DateTime now = Clock::UtcNow();
  Clock::Skip(now.Date() + TimeSpan::FromHours(24) - now);
  EXPECT_TRUE(game.Until([] { return StateOf("daily_battles") == State::NewlyActive; })) << log.Text();
  EXPECT_EQ(LocalPlayer().Get<QuestManager>().GetQuestInstanceForKey("daily_battles")->objectiveCount, 0);
}

TEST_F(QuestJourney, AnOpenQuestLogDoesNotOfferYesterdaysRewards) {
  HasDone(QxQuest_ObjectiveType::NodeDefeat, "story_9_9", 10);
  ASSERT_TRUE(game.Until([] { return StateOf("daily_battles") == State::Completed; })) << log.Text();
  PerformAction("worldmap|quest|daily");
  const auto offersReward = [&] { return game.Front().Find("claimRewardsButton")->ActiveInTree(); };
  ASSERT_TRUE(game.Until([&] { return Log() && Rows() == 7 && offersReward(); })) << log.Text();
  EXPECT_EQ(LocalPlayer().Get<QuestManager>().GetDailyQuestsCompletedCount(), 1);
  Clock::Skip(TimeSpan::FromHours(24));
  EXPECT_TRUE(game.Until([&] { return !offersReward(); })) << log.Text();
  EXPECT_EQ(LocalPlayer().Get<QuestManager>().GetDailyQuestsCompletedCount(), 0);
  EXPECT_LE(LocalPlayer().Get<QuestManager>().GetNewlyActiveQuestCount(),
            LocalPlayer().Get<QuestManager>().GetQuestCountForState(State::NewlyActive));
}

TEST_F(QuestJourney, AnOpenQuestLogFollowsProgressEvenAcrossAReconnect) {
  PerformAction("worldmap|quest|daily");
  ASSERT_TRUE(game.Until([&] { return Log() && Rows() == 7; })) << log.Text();
  const auto shows = [&](const std::string& progress) {
    return [&, progress] {
      bool found = false;
      game.Front().ForEachInChildren<engine::Text>(
          [&](const engine::Text& text) { found |= text.Object().ActiveInTree() && text.GetText() == progress; });
      return found;
    };
  };
  ASSERT_TRUE(game.Until(shows("0/10"))) << log.Text();
  HasDone(QxQuest_ObjectiveType::NodeDefeat, "story_9_9", 3);
  EXPECT_TRUE(game.Until(shows("3/10"))) << log.Text();
  realm.HangUp();
  HasDone(QxQuest_ObjectiveType::NodeDefeat, "story_9_9", 4);
  EXPECT_TRUE(game.Until(shows("7/10"))) << log.Text();
}

TEST_F(QuestJourney, AClaimPaysOnceWhateverGoesWrong) {
  const std::int64_t gold = LocalPlayer().currency.getCurrency("soft_currency");
  HasDone(QxQuest_ObjectiveType::NodeDefeat, "story_9_9", 10);
  HasDone(QxQuest_ObjectiveType::HeroSummon, "basic", 1);
  const auto count = [](State state) {
    return (StateOf("daily_battles") == state) + (StateOf("daily_lantern") == state);
  };
  ASSERT_TRUE(game.Until([&] { return count(State::Completed) == 2; })) << log.Text();
  int paid = 0;
  for (const std::string fault : {"refuse", "drop", "hangup"}) {
    SCOPED_TRACE(fault);
    realm.Disturb(realm::Fault::Parse(fault + ":QxQuest_CompletedQuestRewardsRequest"));
    PerformAction("worldmap|quest|daily");
    ASSERT_TRUE(game.Until([&] { return Log() && Rows() > 0; })) << log.Text();
    game.driver.RunFor(0.5);
    ASSERT_TRUE(game.Tap("claimRewardsButton"));
    if (fault == "refuse") {
      game.driver.RunFor(1);
      ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
      game.driver.RunFor(1);
      ASSERT_TRUE(Log()) << "a refusal is not a lost connection";
      EXPECT_TRUE(game.Front().Find("claimRewardsButton")->Get<engine::Button>()->Interactable());
      ScreenDirector::Director().PopAllDialogs();
    }
    const auto isBack = [&] {  // closes any dialog
      if (ScreenDirector::Director().CurrentDialog()) game.Tap(Log() ? "close" : "ConfirmButton");
      return Session::Current().LoggedIn() && !Log() && !ScreenDirector::Director().CurrentDialog() &&
             ScreenDirector::Director().IsScreenActive("WorldMap");
    };
    game.driver.RunFor(1);
    ASSERT_TRUE(game.Until(isBack)) << game.Front().Path() << log.Text();
    game.driver.RunFor(2);
    paid += fault != "refuse";  // without an answer, the client claims again
    EXPECT_EQ(count(State::Rewarded), paid);
    EXPECT_EQ(count(State::Completed), 2 - paid);
  }
  EXPECT_EQ(LocalPlayer().currency.getCurrency("soft_currency"), gold + 5000);
}

TEST_F(QuestJourney, AStoryQuestPaysAndEndsWithAConversation) {
  int lessons = 0;
  const Subscription tutorials = EventManager::Listen<QuestTutorialEvent>([&](const auto&) { ++lessons; });
  HasDone(QxQuest_ObjectiveType::NodeDefeat, "story_1_2", 1);
  ASSERT_TRUE(game.Until([] { return StateOf("intro_battle_2") == State::Completed; })) << log.Text();
  const std::int64_t gold = LocalPlayer().currency.getCurrency("soft_currency");
  ASSERT_TRUE(game.SeesDialog()) << "a completed quest opens by itself";
  game.driver.RunFor(0.5);
  EXPECT_EQ(game.Reads("titleText"), "Rats!");
  ASSERT_TRUE(game.Tap("claimRewardsButton"));
  game.driver.RunFor(2);
  ASSERT_TRUE(game.Tap("confirm")) << "a wisp was among the rewards" << log.Text();

  const auto talks = [] {
    const auto* dialog = ScreenDirector::Director().CurrentDialog();
    return dialog && dialog->ScreenKey() == "NPCDialog";
  };
  ASSERT_TRUE(game.Until(talks)) << log.Text();
  EXPECT_EQ(LocalPlayer().currency.getCurrency("soft_currency"), gold + 2000);
  for (const char* speaker : {"nameTextLeftBG", "nameTextRightBG"}) {
    game.driver.RunFor(0.5);
    EXPECT_TRUE(game.Front().Find(speaker)->ActiveInTree()) << speaker;
    ASSERT_TRUE(game.Tap("nextSequenceButton"));
  }
  // The next quest is shown at once, and later by its icon.
  const auto tellsOfNext = [&] {
    return ScreenDirector::Director().IsDialogActive("StoryQuestSummary") && game.Reads("titleText") == "First Steps";
  };
  ASSERT_TRUE(game.Until(tellsOfNext)) << log.Text();
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("closeDialogButton"));
  game.driver.RunFor(3);
  ASSERT_TRUE(game.Tap("QuestHudIcon"));
  ASSERT_TRUE(game.SeesDialog());
  EXPECT_EQ(game.Reads("progressText"), "0/3");
  HasDone(QxQuest_ObjectiveType::NodeDefeat, "story_1_3", 1);
  EXPECT_TRUE(game.Until([&] { return game.Reads("progressText") == "1/3"; })) << "the open dialog follows";

  realm.HangUp();
  game.driver.RunFor(5);
  EXPECT_EQ(StateOf("intro_battle_2"), State::Rewarded);
  EXPECT_EQ(lessons, 0);
}

TEST(RescueJourney, TheIconIsMarkedWhileAHeroWaitsToBeCollected) {
  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = *engine::Files::Read("realm/players/experienced.json")}};
  Game game{realm.LaunchRoot()};
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  const auto isMarked = [] {
    auto* icon = ScreenDirector::Director().CurrentScreen()->Object().Find("HeroRescueHUDIcon");
    return icon && icon->Find("completedStateImage")->ActiveSelf();
  };
  ASSERT_TRUE(game.Until(isMarked)) << log.Text();
  auto& quests = LocalPlayer().Get<QuestManager>();
  quests.ClaimQuestRewards(quests.GetQuestInstanceForKey("rescue_pim"), nullptr);
  EXPECT_TRUE(game.Until([&] { return !isMarked(); })) << log.Text();
}

}  // namespace
}  // namespace corvane
