#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/PlayerGuild.h"
#include "features/guildwar/WarBoard.h"
#include "features/guildwar/WarManager.h"
#include "features/guildwar/events.h"
#include "features/worldmap/board/RiftUnlockController.h"
#include "foundation/Localized.h"
#include "foundation/Random.h"
#include "journeys/Battles.h"
#include "realm/Realm.h"
#include "realm/game/GuildWars.h"
#include "support/LogLines.h"
#include "ui/screens/KeptBoard.h"

namespace corvane {
namespace {

/// A guild member in the second guild war.
struct AirshipWarJourney : testing::Test {
  static const GuildWar2Data& War() { return *LocalPlayer().Get<GuildWar2Manager>().guildWar(); }
  static std::size_t Busy() { return LocalPlayer().getOccupiedItemIDsByContext(BusyContext::GuildWar2).size(); }
  static bool Shows(const char* screen) { return ScreenDirector::Director().CurrentScreen()->ScreenKey() == screen; }

  void EnterWar() {
    ASSERT_TRUE(game.SeesMap()) << log.Text();
    game.driver.RunFor(61);
    WorldMapBoard::Kept().Get()->Find("guildWar2Controller")->Get<RiftUnlockController>()->OnClick();
    ASSERT_TRUE(game.Until([] { return Shows("GuildWar2"); })) << log.Text();
    game.driver.RunFor(1);
  }
  /// Opens the territory's dialog and taps the button. Returns false if either fails.
  bool TapAt(const char* territory, const char* button) {
    engine::SceneObject* board = GuildWar2Board::Kept().Get();
    if (!board || !engine::Touch::ClickOn(*board->Find(territory))) return false;
    if (!game.Until([] { return ScreenDirector::Director().IsDialogActive("GuildWar2Territory"); })) return false;
    game.driver.RunFor(1);
    return game.Tap(button);
  }
  bool Confirms() {
    if (!game.Until([] { return ScreenDirector::Director().IsDialogActive("BasicDialog"); })) return false;
    game.driver.RunFor(1);
    const bool isTapped = game.Tap("ConfirmButton");
    game.driver.RunFor(1);
    return isTapped;
  }
  /// Sends out every other airship with one hero each.
  void SendTheOthers() {
    for (const auto& hero : LocalPlayer().getAllHeroes()) {
      QxGuildWar2_DeployAirshipRequest flight;
      flight.airshipID = LocalPlayer().firstAvailableAirshipID(BusyContext::GuildWar2);
      if (flight.airshipID.IsEmpty()) return;
      if (War().IsItemOccupied(hero->uniqueID)) continue;
      flight.participantIDs = {hero->uniqueID};
      flight.startTerritoryID = "1";
      flight.endTerritoryID = "2";
      CommsManager::Instance().Request(std::move(flight), {}, [](ResponseResult, const auto*) {});
      game.driver.RunFor(1);
    }
    FAIL() << "an airship is still free\n" << log.Text();
  }

  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = *engine::Files::Read("realm/players/experienced.json")}};
  Game game{realm.LaunchRoot()};
};

TEST_F(AirshipWarJourney, ATeamFliesToTheNextPlaceAndStaysThereToDefendIt) {
  Random::Seed(1);
  EnterWar();
  const std::int64_t gems = LocalPlayer().currency.getCurrency("hard_currency");
  const std::size_t before = Busy();
  ASSERT_TRUE(TapAt("territory_2", "deployButton")) << log.Text();
  ASSERT_TRUE(SendTeam(game, "MissionLaunchGuildWar2")) << log.Text();
  ASSERT_TRUE(Confirms()) << log.Text();
  EXPECT_TRUE(Shows("GuildWar2"));
  EXPECT_EQ(Busy(), before + 6);

  // A tap on the flying airship opens its details.
  ASSERT_FALSE(War().GetDeployingAirships().empty());
  engine::SceneObject* airship = GuildWar2Board::Kept().Get()->Find("airshipButton");
  ASSERT_TRUE(airship && engine::Touch::ClickOn(*airship)) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("speedUpButton")) << log.Text();
  ASSERT_TRUE(Confirms()) << log.Text();
  ASSERT_TRUE(game.Until([] { return War().GetDeployingAirships().empty(); })) << log.Text();
  EXPECT_FALSE(game.Tap("removeTeamButton")) << "the details are closed";
  EXPECT_LT(LocalPlayer().currency.getCurrency("hard_currency"), gems);

  SendTheOthers();
  realm.WithPlayers([](realm::Players& players) {  // teams that have arrived can fight for the guild's last posts, too
    realm::Player& player = *players.Find(LocalPlayer().KesplayerGukey());
    auto& war = std::get<1>(players.wars)->Of(player);
    // Nobody can take the place of a missing hero, so the game does not ask about it.
    war.Territory("2").deployedAirships.front().participantIDs.pop_back();
    for (const int post : {1, 2}) std::get<1>(players.wars)->Conquer(player, war, war.Territory("2").nodes[post]);
  });
  game.driver.RunFor(1);
  const std::size_t away = Busy();
  ASSERT_TRUE(TapAt("territory_2", "battleButton")) << log.Text();
  ASSERT_TRUE(game.Until([] { return Shows("MissionLaunchGuildWar2Deploy"); })) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("hero1")) << log.Text();
  const auto screen = std::make_shared<BriefScreen>();
  BattleHost::SetCurrent(screen);
  const bool isSent = game.Tap("confirmButton");
  const auto results = isSent ? PlayToTheEnd(game, *screen) : std::nullopt;
  BattleHost::SetCurrent(nullptr);
  ASSERT_TRUE(results) << log.Text();
  EXPECT_EQ(results->result, QxMission_MissionResult::Victory);
  game.driver.RunFor(2);
  const auto& node = War().getTerritoryByID("2")->nodes[0];
  EXPECT_EQ(node.controllingPlayerID, LocalPlayer().KesplayerGukey());
  EXPECT_EQ(node.controllingTeamDamageData.size(), 4u);
  EXPECT_EQ(Busy(), away) << "the heroes defend the territory";

  realm.HangUp();
  game.driver.RunFor(20);
  ASSERT_TRUE(game.Until([] { return CommsManager::Instance().IsConnected(); })) << log.Text();
  game.driver.RunFor(2);
  EXPECT_TRUE(Shows("GuildWar2")) << log.Text();
  EXPECT_EQ(Busy(), away) << "they still defend it after a reconnect";
  realm.Push(QxGuildWar2_MaintenanceMessage());
  ASSERT_TRUE(game.Until([] { return LocalPlayer().Get<GuildWar2Manager>().MaintenanceActive(); })) << log.Text();
  EXPECT_EQ(Busy(), away) << "they still defend it during maintenance";
}

TEST_F(AirshipWarJourney, ASavedTeamWithABusyHeroSaysWhereTheHeroIs) {
  EnterWar();
  ASSERT_TRUE(TapAt("territory_2", "deployButton")) << log.Text();
  ASSERT_TRUE(SendTeam(game, "MissionLaunchGuildWar2")) << log.Text();
  ASSERT_TRUE(Confirms()) << log.Text();
  ASSERT_TRUE(TapAt("territory_2", "deployButton")) << log.Text();
  ASSERT_TRUE(game.Until([] { return Shows("MissionLaunchGuildWar2"); })) << log.Text();
  for (const char* part : {"teams", "TeamPortraitContentCell-0/nameLabel"}) {
    game.driver.RunFor(1);
    ASSERT_TRUE(game.Tap(part)) << part;
  }
  ASSERT_TRUE(game.SeesDialog("BasicDialog"));
  EXPECT_TRUE(game.Reads("DialogMessage").ends_with(" is fighting in the guild war.")) << game.Reads("DialogMessage");
}

TEST_F(AirshipWarJourney, ShowsItsOwnDeeds) {
  EnterWar();
  realm.WithPlayers([](realm::Players& players) {
    realm::Player& player = *players.Find(LocalPlayer().KesplayerGukey());
    const auto attack = [&](auto& wars, int times) {
      wars.Count(wars.Of(player), player, QxGuildWar_Definitions::GUILDWAR_LEADERBOARD_ATTACKS, times);
    };
    attack(*std::get<0>(players.wars), 3);
    attack(*std::get<1>(players.wars), 5);
  });
  ASSERT_TRUE(game.Tap("deeds")) << log.Text();
  ASSERT_TRUE(game.SeesScreen("GuildWarData")) << log.Text();
  ASSERT_TRUE(game.Tap("combat")) << log.Text();
  game.driver.RunFor(1);
  EXPECT_EQ(game.Reads("pointsText"), "Attacks: 5") << log.Text();
}

TEST_F(AirshipWarJourney, MaintenanceClosesTheWar) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  realm.Push(QxGuildWar2_MaintenanceMessage());
  EnterWar();
  ASSERT_TRUE(game.SeesDialog("BasicDialog")) << log.Text();
  EXPECT_EQ(game.Reads("DialogTitleText"), "A truce");

  realm.HangUp();
  game.driver.RunFor(20);
  ASSERT_TRUE(game.Until([] { return CommsManager::Instance().IsConnected(); })) << log.Text();
  EXPECT_FALSE(LocalPlayer().Get<GuildWar2Manager>().MaintenanceActive()) << "it ended meanwhile";
}

TEST_F(AirshipWarJourney, AFlightIsConfirmedAlthoughItsFirstAnswerWasLost) {
  EnterWar();
  realm.Disturb(realm::Fault::Parse("hangup=done:QxGuildWar2_DeployAirshipRequest"));
  ASSERT_TRUE(TapAt("territory_2", "deployButton")) << log.Text();
  ASSERT_TRUE(SendTeam(game, "MissionLaunchGuildWar2")) << log.Text();
  ASSERT_TRUE(game.SeesDialog("BasicDialog")) << log.Text();
  EXPECT_EQ(game.Reads("DialogTitleText"), Localized("guildwar2_deployed_title"));
  EXPECT_TRUE(Shows("GuildWar2")) << log.Text();
  EXPECT_EQ(War().GetDeployingAirships().size(), 1u);
}

TEST_F(AirshipWarJourney, ALogoutDuringATakeOffLeadsToTheLogin) {
  EnterWar();
  realm.Disturb(realm::Fault::Parse("drop:QxGuildWar2_DeployAirshipRequest"));
  ASSERT_TRUE(TapAt("territory_2", "deployButton")) << log.Text();
  ASSERT_TRUE(SendTeam(game, "MissionLaunchGuildWar2")) << log.Text();
  Session::Current().ForceLogout("test");
  EXPECT_TRUE(game.SeesMap()) << log.Text();
  EXPECT_FALSE(ScreenDirector::Director().IsDialogActive("BasicDialog")) << game.Reads("DialogMessage");
}

TEST_F(AirshipWarJourney, TheDetailsOfAnAirshipCloseIfItArrivesDuringALostConnection) {
  EnterWar();
  SendTheOthers();
  const auto flight = War().GetDeployingAirships().begin()->first;
  EventManager::Fire(GuildWar2ToggleShowDeployingTask(flight));  // as after a tap
  const auto showsDetails = [&] { return game.Front().Find("removeTeamButton")->ActiveInTree(); };
  EXPECT_TRUE(showsDetails());
  realm.HangUp();
  Clock::Skip(TimeSpan::FromMinutes(60));
  ASSERT_TRUE(game.Until([&] { return !War().GetDeployingAirships().contains(flight); })) << log.Text();
  EXPECT_FALSE(showsDetails());
}

}  // namespace
}  // namespace corvane
