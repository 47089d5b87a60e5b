#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/PlayerGuild.h"
#include "features/guildwar/WarBoard.h"
#include "features/guildwar/WarManager.h"
#include "features/worldmap/board/RiftUnlockController.h"
#include "foundation/Random.h"
#include "journeys/Battles.h"
#include "realm/Realm.h"
#include "support/LogLines.h"
#include "ui/screens/KeptBoard.h"

namespace corvane {
namespace {

/// A member in the second guild war, whose battles have begun.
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
  /// True when the territory's dialog opens and has such a button.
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

  /// True when it is granted; what it brought was told before.
  template <class Request>
  bool Asks(const Request& request, std::function<void(typename Request::Response&)> then = {}) {
    std::optional<bool> isGranted;
    CommsManager::Instance().Request(request, {}, [&](ResponseResult, auto* answer) {
      isGranted = answer && answer->success;
      if (*isGranted && then) then(*answer);
    });
    return game.Until([&] { return isGranted.has_value(); }) && *isGranted;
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

  // The airship on the board tells of itself.
  ASSERT_FALSE(War().GetDeployingAirships().empty());
  engine::SceneObject* airship = GuildWar2Board::Kept().Get()->Find("airshipButton");
  ASSERT_TRUE(airship && engine::Touch::ClickOn(*airship)) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("speedUpButton")) << log.Text();
  ASSERT_TRUE(Confirms()) << log.Text();
  ASSERT_TRUE(game.Until([] { return War().GetDeployingAirships().empty(); })) << log.Text();
  EXPECT_LT(LocalPlayer().currency.getCurrency("hard_currency"), gems);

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
  EXPECT_EQ(node.controllingTeamDamageData.size(), 5u);
  EXPECT_EQ(Busy(), before + 6) << "they defend it";
}

TEST_F(AirshipWarJourney, WhoHasFallenComesBackInTimeOrForGems) {
  EnterWar();
  const auto fall = [&](const QxGukey& hero) {
    QxGuildWar2_DeployAirshipRequest flight;
    flight.airshipID = LocalPlayer().firstAvailableAirshipID(BusyContext::GuildWar2);
    flight.participantIDs = {hero};
    flight.startTerritoryID = "1";
    flight.endTerritoryID = "2";
    EXPECT_TRUE(Asks(flight));
    QxGuildWar2_SpeedUpDeployingAirshipRequest hurry;
    hurry.airshipID = flight.airshipID;
    EXPECT_TRUE(Asks(hurry));
    QxGuildWar2_BeginMissionRequest attack;
    attack.nodeID = "2_1";
    attack.deployedAirshipID = flight.airshipID;
    attack.characterIDs = {hero};
    QxGuildWar2_BattleResultsRequest defeat;
    EXPECT_TRUE(Asks(attack, [&](auto& granted) { defeat.ticket = granted.missionInfo.ticket.ticket; }));
    defeat.result = QxMission_MissionResult::Defeat;
    defeat.playerCharacterIDs = {hero};
    defeat.playerCharacterHealthPerc = {0};
    defeat.enemyCharacterDamage = {0.5f};
    EXPECT_TRUE(Asks(defeat));
  };
  const QxGukey first = LocalPlayer().getAllHeroes()[0]->uniqueID, second = LocalPlayer().getAllHeroes()[1]->uniqueID;
  fall(first);
  fall(second);
  EXPECT_EQ(War().GetHealthFractionForCharacter(first), 0);
  EXPECT_EQ(War().getNodeByID("2_1")->controllingTeamDamageData[0].healthPerc, 0) << "twice a half";
  QxGuildWar2_ReviveCharacterRequest revival;
  revival.characterID = first;
  EXPECT_TRUE(Asks(revival));
  EXPECT_EQ(War().GetHealthFractionForCharacter(first), 1);
  EXPECT_EQ(War().GetHealthFractionForCharacter(second), 0);
  game.driver.RunFor(601);
  EXPECT_EQ(War().GetHealthFractionForCharacter(second), 1);
}

}  // namespace
}  // namespace corvane
