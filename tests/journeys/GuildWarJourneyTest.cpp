#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/PlayerGuild.h"
#include "battle/units/Character.h"
#include "features/guildwar/WarBoard.h"
#include "features/guildwar/WarManager.h"
#include "features/worldmap/board/RiftUnlockController.h"
#include "foundation/Random.h"
#include "journeys/Battles.h"
#include "net/CommsManager.h"
#include "realm/Realm.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

/// An officer whose guild is at war from the first minute on.
struct GuildWarJourney : testing::Test {
  static GuildWarManager& Manager() { return LocalPlayer().Get<GuildWarManager>(); }
  static const GuildWarData& War() { return *Manager().guildWar(); }
  static std::size_t Busy() { return LocalPlayer().getOccupiedItemIDsByContext(BusyContext::GuildWar).size(); }

  bool SeesWar() {
    return game.SeesMap() && game.Until([] { return Manager().HasGuildWarData(); });
  }

  static bool Shows(const char* dialog) { return ScreenDirector::Director().IsDialogActive(dialog); }
  static void TapOnPlace() {
    WorldMapBoard::Kept().Get()->Find("guildWarController")->Get<RiftUnlockController>()->OnClick();
  }
  /// Into the war, once its battles have begun.
  void EnterWar() {
    ASSERT_TRUE(SeesWar()) << log.Text();
    game.driver.RunFor(61);
    TapOnPlace();
    ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsScreenActive("GuildWar"); })) << log.Text();
    game.driver.RunFor(1);
  }
  void TapOnBoard(const char* territory) {
    engine::SceneObject* board = GuildWarBoard::Kept().Get();
    ASSERT_TRUE(board && engine::Touch::ClickOn(*board->Find(territory))) << log.Text();
    ASSERT_TRUE(game.Until([] { return Shows("GuildWarTerritory"); })) << log.Text();
    game.driver.RunFor(1);
  }

  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = *engine::Files::Read("realm/players/experienced.json")}};
  Game game{realm.LaunchRoot()};
};

TEST_F(GuildWarJourney, WhoDefendsIsBusyAlsoAfterAReconnectUntilTheWarIsOver) {
  ASSERT_TRUE(SeesWar()) << log.Text();
  const auto isFree = [](const QxGuildWar_Node& node) { return node.controllingTeamIDs.empty(); };
  const auto& home = War().territories().front().nodes;
  const auto node = std::ranges::find_if(home, isFree);
  ASSERT_NE(node, home.end());
  QxGuildWar_SetDefenseRequest request;
  request.nodeID = node->nodeID;
  request.nodeVersionNumber = node->versionNumber;
  request.airshipID = LocalPlayer().firstAvailableAirshipID(BusyContext::GuildWar);
  for (const auto& hero : LocalPlayer().getAllHeroes())
    if (request.characterIDs.size() < 3) request.characterIDs.push_back(hero->uniqueID);
  bool isSet = false;
  CommsManager::Instance().Request(request, {},
                                   [&](ResponseResult, auto* answer) { isSet = answer && answer->success; });
  ASSERT_TRUE(game.Until([&] { return isSet; })) << log.Text();
  EXPECT_EQ(Busy(), 4u);

  realm.HangUp();
  game.driver.RunFor(20);
  ASSERT_TRUE(game.Until([] { return CommsManager::Instance().IsConnected(); })) << log.Text();
  Manager().LoadGuildWar(nullptr, TapShieldType::None);
  game.driver.RunFor(1);
  EXPECT_EQ(Busy(), 4u);
  game.driver.RunFor(122 * 60);
  EXPECT_TRUE(War().times.inPostPhase());
  EXPECT_EQ(Busy(), 0u);
}

TEST_F(GuildWarJourney, AFreePostIsTakenAndTheBoardShowsIt) {
  Random::Seed(1);
  EnterWar();
  TapOnBoard("territory_2");
  EXPECT_EQ(game.Reads("territoryNameText"), "Windmill Rock");
  const std::string post = War().getTerritoryByID("2")->nodes.front().nodeID;
  const std::int64_t energy = LocalPlayer().currency.getCurrency("guild_war_energy");
  ASSERT_TRUE(game.Tap("battleButton")) << log.Text();
  const auto screen = std::make_shared<BriefScreen>();
  BattleHost::SetCurrent(screen);
  ASSERT_TRUE(SendTeam(game)) << log.Text();
  const auto results = PlayToTheEnd(game, *screen);
  BattleHost::SetCurrent(nullptr);
  ASSERT_TRUE(results) << log.Text();
  EXPECT_EQ(results->result, QxMission_MissionResult::Victory);
  EXPECT_EQ(LocalPlayer().currency.getCurrency("guild_war_energy"), energy - 1);
  game.driver.RunFor(2);
  const QxGukey guild = LocalPlayer().Get<AccountGuild>().guildData()->guildID;
  EXPECT_EQ(War().getNodeByID(post)->controllingGuildID, guild);
  EXPECT_TRUE(ScreenDirector::Director().IsScreenActive("GuildWar"));
  EXPECT_GT(War().getGuildInfo(guild)->score, 0);
}

TEST_F(GuildWarJourney, BetweenTwoWarsThePlaceNamesTheNext) {
  ASSERT_TRUE(SeesWar()) << log.Text();
  game.driver.RunFor(127 * 60);
  TapOnPlace();
  ASSERT_TRUE(game.SeesDialog()) << log.Text();
  game.driver.RunFor(1);
  EXPECT_EQ(game.Reads("DialogTitleText"), "Soon") << log.Text();
}

}  // namespace
}  // namespace corvane
