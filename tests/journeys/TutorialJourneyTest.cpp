/*
 * Plays the lessons for newcomers in real battles, following the spotlight with Obey and
 * NextStepOfTutorial. The tests watch the list of active scripts, the turns taken and the requests
 * that reach the realm. They cover taps outside the spotlight, a restart in the middle of a
 * lesson, a lost connection, waits for certain deaths and a lost first battle. Every game here is
 * started with Lessons::On.
 */
#include "account/ClientAccountData.h"
#include "battle/flow/BattleHost.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionInstance.h"
#include "battleview/stage/MissionInstanceVisualizer.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/input/Input.h"
#include "features/quests/QuestManager.h"
#include "features/tutorial/TutorialBattle.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/TutorialOverlay.h"
#include "gamedata/Definitions.h"
#include "journeys/Lessons.h"
#include "realm/Realm.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

struct TutorialJourney : testing::Test {
  // Each name is followed by a space, so expected texts end with one, and an empty text means that
  // no lesson is active.
  static std::string Running() {
    std::string names;
    for (const std::string& name : TutorialManager::Instance().ActiveScriptList()) names += name + ' ';
    return names;
  }
  /// Goes from the login into the first battle.
  static bool BeginsToLearn(Game& game) {
    const auto seesButton = [&] {
      const engine::SceneObject* button = game.Front().Find("PlayButton");
      return button && button->ActiveInTree();
    };
    return game.Until(seesButton) && game.Tap("PlayButton") && game.Until([] { return BattleOnScreen() != nullptr; });
  }
  static bool IsLit() { return TutorialManager::Instance().SpotlightIsShowing(); }

  const LogLines log;
  realm::Realm realm{{.content = Game::Content()}};
  // The games of one test share this folder, which lets a later game find what an earlier one
  // stored.
  const engine::TemporaryFolder data;
};

TEST_F(TutorialJourney, NewcomersAreLedThroughTheirFirstBattles) {
  {
    // The block ends this game before the next one starts on the same folder.
    Game game(realm.LaunchRoot(), data.Path(), Lessons::On);
    ASSERT_TRUE(BeginsToLearn(game)) << log.Text();
    EXPECT_EQ(Running(), "tutorial_intro_battle_1 tutorial_intro_battle_2 ");
    ASSERT_TRUE(Obey(game, IsLit)) << log.Text();
    // Taps outside the spotlight do nothing.
    const auto turns = BattleOnScreen()->GetMissionData()->characterTurnsTaken;
    for (const engine::Vec2 point : {engine::Vec2{200, 400}, engine::Vec2{900, 350}, engine::Vec2{1240, 40}}) {
      for (const auto kind : {engine::InputEvent::Kind::PointerDown, engine::InputEvent::Kind::PointerUp}) {
        // Press and release are given a frame each, as with a real tap.
        engine::Input::Current().Add({.kind = kind, .position = point});
        game.driver.Step();
      }
      game.driver.RunFor(1);
    }
    EXPECT_TRUE(IsLit());
    EXPECT_EQ(BattleOnScreen()->GetMissionData()->characterTurnsTaken, turns);
    // Inside it, the first tap selects and the second one strikes.
    for (int taps = 0; taps < 2; ++taps) {
      // The step must be ready as well as lit: after the first tap the lesson needs time before it
      // offers the second.
      ASSERT_TRUE(game.Until([] { return IsLit() && NextStepOfTutorial(); })) << log.Text();
      NextStepOfTutorial()();
      game.driver.RunFor(1);
    }
    EXPECT_TRUE(game.Until([&] { return BattleOnScreen()->GetMissionData()->characterTurnsTaken > turns; }));
  }
  {
    // A player who closed the program during a lesson starts that lesson again.
    Game game(realm.LaunchRoot(), data.Path(), Lessons::On);
    ASSERT_TRUE(BeginsToLearn(game)) << log.Text();
    EXPECT_EQ(Running(), "tutorial_intro_battle_1 tutorial_intro_battle_2 ");
    // The first battle continues without a connection.
    ASSERT_TRUE(Obey(game, IsLit)) << log.Text();
    // The fault is set before the connection is cut, so the attempts to log in again already meet
    // it.
    realm.Disturb(realm::Fault::Parse("hangup:QxLogin_LoginPlayerRequest:5"));
    realm.HangUp();
    game.driver.RunFor(40);
    EXPECT_FALSE(Session::Current().LoggedIn());
    ASSERT_TRUE(Obey(game, [] { return Running() == "tutorial_intro_battle_2 "; })) << log.Text();
    const auto isOnMap = [] { return ScreenDirector::Director().CurrentScreen()->ScreenKey() == "WorldMap"; };
    ASSERT_TRUE(Obey(game, isOnMap)) << log.Text();
    EXPECT_EQ(Running(), "");
    for (const char* quest : {"intro_battle_1", "intro_battle_2"})
      EXPECT_EQ(LocalPlayer().Get<QuestManager>().GetStateForQuest(quest), QuestInstanceState::Completed) << quest;
  }
  // A third start finds both lessons completed, so it goes to the map and starts no script.
  Game game(realm.LaunchRoot(), data.Path(), Lessons::On);
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  EXPECT_EQ(Running(), "");
}

TEST_F(TutorialJourney, OnlyDeathsAtTheNamedPlacesCountAndInvalidPlacesAreIgnored) {
  Game game(realm.LaunchRoot(), data.Path(), Lessons::On);
  ASSERT_TRUE(BeginsToLearn(game)) << log.Text();
  // The list names places 1 and 3 and one invalid entry, "first". Deaths at 1 and 2 count as one,
  // and the death at 3 makes two and ends the script. Had place 2 counted, the script would have
  // ended one death earlier.
  const auto wait = Definitions::Read<TutorialXML>(
      "deaths", R"(<tutorial><commands><wait deathcount="2" deathspawner="first, 1, 3"/></commands></tutorial>)");
  TutorialManager::Instance().PlayTutorial(wait, "deaths");
  // One frame lets the script reach its wait before the deaths are reported.
  game.driver.Step();
  const auto dies = [](std::int32_t place) {
    EventManager::Fire(TutorialSignal(TutorialSignal::Kind::EnemyDeath, {}, place));
    // The script leaves the active list when its wait is fulfilled, so true means that this death
    // was the last one needed.
    return std::ranges::count(TutorialManager::Instance().ActiveScriptList(), "deaths") == 0;
  };
  EXPECT_FALSE(dies(1) || dies(2));
  EXPECT_TRUE(dies(3));
  EXPECT_NE(log.Text().find("invalid position"), std::string::npos);
}

TEST_F(TutorialJourney, LosingTheFirstBattleRestartsItOnce) {
  // The realm belongs to the fixture and outlives the local variables of this test, so its handler
  // shares ownership of the counter. It is atomic because requests may be handled on another
  // thread.
  const auto begun = std::make_shared<std::atomic<int>>(0);
  realm.OnAsked([begun](const MessageClass& request, realm::Player&) {
    *begun += &request == &QxMission_BeginStoryMissionRequest::Class;
  });
  Game game(realm.LaunchRoot(), data.Path(), Lessons::On);
  ASSERT_TRUE(BeginsToLearn(game)) << log.Text();
  const auto pointsAtEnemy = [] {
    return IsLit() && TutorialOverlay::Find()->Object().Find("spotlight_spot")->ActiveInTree();
  };
  ASSERT_TRUE(Obey(game, pointsAtEnemy)) << log.Text();
  const auto lost = BattleOnScreen()->getMissionInstance();
  TutorialManager::Instance().PlayTutorial(
      Definitions::Read<TutorialXML>("exit", "<tutorial><commands><controlmissionexit/><wait/></commands></tutorial>"),
      "exit");
  lost->quitMission();
  ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsDialogActive("Defeat"); })) << log.Text();
  game.driver.RunFor(1);
  EXPECT_TRUE(game.Tap("endButton"));
  BattleHost::Current().LeaveBattleScreen();  // as the answer to the result does if it arrives quickly
  // Comparing with the lost battle tells the restarted one apart from the old one still on the
  // screen.
  const auto isAnother = [&] { return BattleOnScreen() && BattleOnScreen()->getMissionInstance() != lost; };
  ASSERT_TRUE(game.Until(isAnother)) << log.Text();
  const auto battle = BattleOnScreen()->getMissionInstance();
  EXPECT_EQ(battle->missionInfo->getNodeKey(), "story_1_1");
  game.driver.RunFor(5);
  // The two are the first battle and its one restart. Both the button and the direct call leave
  // the lost battle, and the five seconds before give a second restart time to show itself.
  EXPECT_EQ(*begun, 2) << "another battle would make this one invalid";
  EXPECT_EQ(BattleOnScreen()->getMissionInstance(), battle);
}

}  // namespace
}  // namespace corvane
