/*
 * Covers testers' tools whose effects reach beyond a message in the menu: keys that send requests,
 * a battle and its trace in the log, heroes sent by mail, the choice of a server, and the console
 * of log lines. Each test starts on the fixture's open Debug screen and looks at the far end, such
 * as the realm's handler, the opened address or the scene.
 */
#include <thread>

#include "account/ClientAccountData.h"
#include "battle/flow/BattleTrace.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionManager.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "features/profile/BarracksExport.h"
#include "journeys/Battles.h"
#include "journeys/TesterMenu.h"
#include "protocol/corvaneraids.h"
#include "protocol/login.h"

namespace corvane {
namespace {

TEST_F(TesterJourney, HotkeysSendHuntCheats) {
  std::string cheats;
  realm.On<QxCorvaneRaid_CheatRequest>([&](const auto& ask, realm::Player&) { cheats += ask.cheatCode + ' '; });
  ASSERT_TRUE(game.Tap("corvaneRaids"));
  EXPECT_EQ(Do("Enable Hotkey Cheats"), "Enabled:\n\tF2: Trash All Bounties\n\tF3: Near Kill Boss\n\tF4: ResetAll");
  // F3 is pressed before F2, so the expected text also proves that the requests arrive in the
  // order of the keys.
  engine::Touch::Press(engine::Key::F3);
  engine::Touch::Press(engine::Key::F2);
  EXPECT_TRUE(game.Until(
      [&] { return realm.WithPlayers([&](auto&) { return cheats; }) == "near_kill_boss trash_all_bounties "; }));
}

TEST_F(TesterJourney, FightsAnyMissionAndLogsTheBattle) {
  BuildConfig::Set("COMBAT_DEBUG", true);
  BuildConfig::Set("AI_DEBUG", true);
  ASSERT_TRUE(game.Tap("other"));
  Choose("Play Mission", "mission_story_1_3 2");
  ASSERT_TRUE(SendTeam(game)) << log.Text();
  const auto& battles = Services::Get<MissionManager>();
  ASSERT_TRUE(game.Until([&] { return battles.currentVisibleInstance() != nullptr; })) << log.Text();
  EXPECT_EQ(battles.currentVisibleInstance()->missionInfo->missionType, MissionType::TestBattle);
  ASSERT_TRUE(game.Until([&] { return log.Contain("Turn begins for "); }));
  game.driver.RunFor(3);
  battles.currentVisibleInstance()->requestAutoplayToggleMessage();
  // Autoplay fights on until somebody falls. By then turns, choices and attacks have been logged,
  // so the lines below are checked without further waiting.
  EXPECT_TRUE(game.Until([&] { return log.Contain("killed "); }));
  for (const char* line : {"Begin Stage 1", "Turn begins for ", "chooseAction begins for ", " valid targets",
                           " after armour", " health of "})
    EXPECT_TRUE(log.Contain(line)) << line;
  // These switches belong to the whole program and not to this battle. Left on, they would make
  // the battles of later tests write traces too.
  BattleTrace::attacks = BattleTrace::choices = false;
}

TEST_F(TesterJourney, SendsThePlayersHeroesByMail) {
  ScreenDirector::Director().PopScreen();
  DumpBarracksJSONToEmail();
  ASSERT_TRUE(game.Until([&] { return !opened.empty(); })) << log.Text();
  EXPECT_TRUE(opened.starts_with("mailto:?subject=Morlithe%20Barracks%20Data&body=Barracks%20Information%20for%20"));
  // The body is JSON in percent-encoding: %22 is a quotation mark, %3A a colon, and %5B and %7B
  // open an array and an object. The search is for a list of heroes whose first entry begins with
  // its equipment.
  EXPECT_NE(opened.find("%22heroes%22%3A%5B%7B%22equipment%22%3A%5B"), std::string::npos) << opened;
}

TEST_F(TesterJourney, AChosenServerIsUsedUntilTheProgramEnds) {
  const std::string device = Session::Current().NetworkID();
  const char* const token = "known to both";
  // The launch answer comes from the first realm while the login goes to the other one. Both must
  // therefore know the same token for this device.
  realm.EditLaunch([=](JsonObject& reply) { reply.Put("playerAccessToken", token); });
  realm::Realm other{{.content = Game::Content()}};
  other.WithPlayers([&](realm::Players& players) {
    players.OfDevice(device).accessToken = token;
    // The 77 blades mark the account on the other realm, so the balance tells which server the
    // player has reached.
    players.OfDevice(device).currencies["pvpblades"] = 77;
  });

  ASSERT_TRUE(game.Tap("other"));
  Choose("Show Server Debug");
  ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsScreenActive("ServerDebug"); }));
  game.driver.RunFor(0.5);
  const auto type = [&](const std::string& address) {
    game.Front().Find("InputField")->Get<engine::InputField>()->SetText(address);
    EXPECT_TRUE(game.Tap("force"));
  };
  type("localhost");
  ASSERT_TRUE(game.SeesDialog());
  EXPECT_EQ(game.Reads("DialogMessage"), "Please enter a valid IP address");
  ScreenDirector::Director().PopAllDialogs();
  game.driver.RunFor(0.5);
  type(other.Address());
  for (int i = 0; i < 2; ++i) {  // the choice survives another login
    // The first round uses the button and the second a forced logout. The comma expression gives
    // the logout the value true, so that one assertion serves both.
    ASSERT_TRUE(i == 0 ? game.Tap("relogin") : (Session::Current().ForceLogout("again"), true));
    // Waiting until the old player is gone keeps the map of the earlier session from passing as
    // the new one.
    ASSERT_TRUE(game.Until([] { return !Session::Current().HasLocalPlayer(); }));
    ASSERT_TRUE(game.SeesMap()) << log.Text();
    EXPECT_EQ(LocalPlayer().currency.getCurrency("pvpblades"), 77);
  }
}

TEST_F(TesterJourney, TheLoginWaitsForTheChoiceOfAServer) {
  BuildConfig::Set("SERVER_DEBUG", true);
  // The login request is lost, so the login is still open when the tester reaches the server
  // screen.
  realm.Disturb({.kind = realm::Fault::Kind::Drop, .request = &QxLogin_LoginPlayerRequest::Class});
  Session::Current().ForceLogout("another server");
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("ServerDebugButton"));
  ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsScreenActive("ServerDebug"); }));
  // For twenty seconds with this screen open there must be neither a login nor a dialog about its
  // failure. Closing the screen lets the login go on to the map.
  game.driver.RunFor(20);
  EXPECT_FALSE(Session::Current().LoggedIn());
  EXPECT_FALSE(ScreenDirector::Director().CurrentDialog());
  ScreenDirector::Director().PopScreen();
  EXPECT_TRUE(game.SeesMap()) << log.Text();
}

TEST_F(TesterJourney, TheConsoleShowsTheLatestLogLines) {
  const auto panel = [] { return engine::Scene::Current().Find("DebugConsole")->Find("panel"); };
  Logger::Error("the lamp went out");
  const auto file = engine::Files::Read(engine::Files::DataFolder() / "corvane_game_log.txt");  // written at once
  ASSERT_TRUE(file);
  EXPECT_TRUE(file->starts_with("=============== Game started ================\n\n ")) << file->substr(0, 99);
  EXPECT_NE(file->find(" Error \n the lamp went out\n "), std::string::npos) << file->substr(file->size() - 200);

  ASSERT_TRUE(game.Tap("other"));
  EXPECT_FALSE(panel()->ActiveSelf());
  Choose("Show Debug Console");
  // The lines are written from another thread and joined before the check. The short run that
  // follows gives the console frames in which to show them.
  std::jthread([] {
    for (int i = 0; i < 150; ++i) Logger::Log("line " + std::to_string(i));
  }).join();
  game.driver.RunFor(0.1);
  EXPECT_TRUE(panel()->ActiveSelf());
  const std::string shown = panel()->Find("debugText")->Get<engine::Text>()->GetText();
  EXPECT_LT(shown.find("line 149\n"), shown.find("line 148\n"));
  EXPECT_NE(shown.find("line 50\n"), std::string::npos);
  EXPECT_EQ(shown.find("line 49\n"), std::string::npos);
  engine::Input::Current().Add({.kind = engine::InputEvent::Kind::KeyDown, .key = engine::Key::F12});
  game.driver.RunFor(0.1);
  EXPECT_FALSE(panel()->ActiveSelf());
}

}  // namespace
}  // namespace corvane
