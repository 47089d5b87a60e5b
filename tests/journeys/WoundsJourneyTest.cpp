/*
 * Plays through the client and its realm to check that heroes who fell in a guild war battle
 * cannot be chosen again until payment or time revives them. LoseBattle sends the requests of a
 * whole deployment, from the flight over the defeat to the return, and ChooseTeam then opens the
 * launch screen. The remaining helpers work on that screen, so they need both steps first. Changes
 * made in the realm reach the client only as the game runs, which is why most steps are followed
 * by RunFor.
 */
#include "account/ClientAccountData.h"
#include "account/Team.h"
#include "battle/flow/MissionXML.h"
#include "battle/units/Character.h"
#include "features/guildwar/GuildWar2MissionLaunch.h"
#include "features/guildwar/WarManager.h"
#include "gamedata/Definitions.h"
#include "journeys/Game.h"
#include "net/CommsManager.h"
#include "protocol/mission.h"
#include "realm/Realm.h"
#include "support/LogLines.h"
#include "ui/heroes/CharacterPortraitContainer.h"

namespace corvane {
namespace {

/// A member in the second guild war whose whole team has fallen in a battle.
struct WoundsJourney : testing::Test {
  // Dereferences the war without a check, so a war must have been loaded before.
  static const GuildWar2Data& War() { return *LocalPlayer().Get<GuildWar2Manager>().guildWar(); }

  // Sends a request and runs the game until its callback has come, then returns a copy of the
  // response. A null response is replaced by a default one, so that the wait still ends and there
  // is something to inspect.
  template <class Request>
  typename Request::Response Ask(Request request) {
    std::optional<typename Request::Response> answer;
    CommsManager::Instance().Request(std::move(request), {}, [&](ResponseResult, const auto* response) {
      answer = response ? *response : typename Request::Response();
    });
    EXPECT_TRUE(game.Until([&] { return answer.has_value(); })) << log.Text();
    EXPECT_TRUE(answer->success) << answer->failReasonStr;
    return *answer;
  }

  /// Loses a battle in which all heroes fall.
  void LoseBattle() {
    ASSERT_TRUE(game.SeesMap()) << log.Text();
    std::vector<QxGukey> heroes;
    // Takes at most the first five heroes. The same ids then serve as passengers, fighters and
    // casualties.
    for (const auto& hero : LocalPlayer().getAllHeroes())
      if (heroes.size() < 5) heroes.push_back(hero->uniqueID);
    game.driver.RunFor(61);
    bool isLoaded = false;
    // A failed load leaves isLoaded false, so the wait below runs out and the function returns
    // before War() is used.
    LocalPlayer().Get<GuildWar2Manager>().LoadGuildWar([&](bool success, const auto&) { isLoaded = success; },
                                                       TapShieldType::None);
    ASSERT_TRUE(game.Until([&] { return isLoaded; })) << log.Text();

    QxGuildWar2_DeployAirshipRequest flight;
    flight.airshipID = LocalPlayer().firstAvailableAirshipID(BusyContext::GuildWar2);
    flight.participantIDs = heroes;
    flight.startTerritoryID = "1";
    flight.endTerritoryID = "2";
    Ask(flight);
    game.driver.RunFor(181);
    ASSERT_TRUE(game.Until([] { return War().IsPlayerDeployedAtTerritory(LocalPlayer().KesplayerGukey(), "2"); }))
        << log.Text();

    QxGuildWar2_BeginMissionRequest battle;
    // Read after the flight, so that the id and version are those of the client's present war
    // data.
    const auto& node = War().getTerritoryByID("2")->nodes.front();
    battle.nodeID = node.nodeID;
    battle.nodeVersionNumber = node.versionNumber;
    battle.characterIDs = heroes;
    battle.deployedAirshipID = flight.airshipID;
    QxGuildWar2_BattleResultsRequest results;
    // The result must carry the ticket that the begun mission returns, so these two requests
    // cannot change places.
    results.ticket = Ask(battle).missionInfo.ticket.ticket;
    results.result = QxMission_MissionResult::Defeat;
    results.playerCharacterIDs = heroes;
    // One entry per hero, in the order of playerCharacterIDs: five heroes give five zeros, so
    // nobody has health left.
    results.playerCharacterHealthPerc.assign(heroes.size(), 0);
    Ask(results);

    QxGuildWar2_ReturnDeployedAirshipRequest back;
    back.airshipID = flight.airshipID;
    Ask(back);
  }

  // Opens the launch screen by its key for the same node where the battle was lost. The setup is
  // captured by value, so the initializer does not depend on this function's locals.
  void ChooseTeam() {
    MissionLaunchSetup setup;
    setup.type = MissionType::GuildWar2Deploy;
    setup.context = BusyContext::GuildWar2;
    setup.mission = Definitions::Load<MissionXML>(War().getTerritoryByID("2")->nodes.front().missionXML);
    ScreenDirector::Director().PushScreenWithKey("MissionLaunchGuildWar2",
                                                 [setup](MissionLaunchScreen& screen) { screen.Initialize(setup); });
    game.driver.RunFor(1);
  }
  /// The strongest hero, who comes first in the list.
  engine::SceneObject& Strongest() { return *game.Front().Find("CharacterChooserScrollViewContentCell-0"); }
  // Asks the current screen for its team. The cast to a reference throws if a different kind of
  // screen is current.
  static bool HasTeam() {
    return !dynamic_cast<GuildWar2MissionLaunch&>(*ScreenDirector::Director().CurrentScreen()).currentTeam().empty();
  }
  // Taps the strongest hero and tells whether a team is chosen afterwards. This is a toggle and
  // not a mere query: a second call takes the hero out again.
  bool CanGo() {
    engine::Touch::ClickOn(Strongest());
    game.driver.RunFor(0.5);
    return HasTeam();
  }
  // Reads the hero from the first cell, so the launch screen must be open.
  void SaveTeamOfStrongest() {
    const auto team = std::make_shared<Team>(QxGukey::NewRandom(), "Dawn");
    team->addBattleEntity(Strongest().GetInChildren<CharacterPortraitContainer>()->GetCharacter(), false);
    LocalPlayer().addTeam(team);
  }

  // Members are built in this order and destroyed in reverse: the log covers the start of the
  // others, and the game, which needs the realm's root, ends before the realm.
  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = *engine::Files::Read("realm/players/experienced.json")}};
  Game game{realm.LaunchRoot()};
};

TEST_F(WoundsJourney, FallenHeroesCannotFightUntilRevived) {
  LoseBattle();
  ChooseTeam();
  EXPECT_FALSE(CanGo());
  // Saved while the hero is still fallen, so that the end of the test can show that the revival
  // reaches this team as well.
  SaveTeamOfStrongest();
  const std::int64_t gems = LocalPlayer().currency.getCurrency("hard_currency");
  // Changes the balance in the realm, not in the client, so the game must run before the client
  // can see it.
  const auto earn = [&](std::int64_t amount) {
    realm.WithPlayers(
        [&](realm::Players& players) { players.Find(LocalPlayer().KesplayerGukey())->Earn("hard_currency", amount); });
  };
  // Leaves exactly 49, one less than the price. With 1000 at first, this earns -951, and the later
  // call earns 951 to restore the 1000.
  earn(49 - gems);
  game.driver.RunFor(1);
  ASSERT_TRUE(engine::Touch::ClickOn(*Strongest().Find("reviveButton"))) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
  EXPECT_TRUE(game.SeesDialog("StoreContextual")) << "Starglass is missing";
  // Clears the store away so that the hero's button can be tapped again.
  ScreenDirector::Director().PopAllDialogs();
  earn(gems - 49);
  game.driver.RunFor(1);
  ASSERT_TRUE(engine::Touch::ClickOn(*Strongest().Find("reviveButton"))) << log.Text();
  game.driver.RunFor(1);
  EXPECT_EQ(game.Reads("DialogMessage"), "For 50 Starglass they fight again at once.");
  ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
  game.driver.RunFor(2);
  EXPECT_EQ(game.Reads("DialogMessage"), "Back on their feet!") << log.Text();
  ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
  game.driver.RunFor(1);
  // The attempt that ended in the store has cost nothing.
  EXPECT_EQ(LocalPlayer().currency.getCurrency("hard_currency"), gems - 50);
  EXPECT_TRUE(CanGo());
  // This also empties the team, without which the last check would pass before the saved team is
  // tapped.
  EXPECT_FALSE(CanGo()) << "a second tap deselects the hero";
  ASSERT_TRUE(game.Tap("teams")) << log.Text();
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("TeamPortraitContentCell-1")) << log.Text();
  game.driver.RunFor(0.5);
  EXPECT_TRUE(HasTeam()) << "saved teams can use the revived hero, too";
}

TEST_F(WoundsJourney, TimeHealsTheFallen) {
  LoseBattle();
  ChooseTeam();
  // Compares only the minutes, as the seconds depend on how long the steps before took. A timer
  // that begins with 9m has less than ten minutes left, so the run below outlasts it.
  EXPECT_EQ(Strongest().Find("deathTimer")->Get<engine::Text>()->GetText().substr(0, 2), "9m");
  game.driver.RunFor(10 * 60);
  EXPECT_FALSE(Strongest().Find("deathTimer")->ActiveInTree());
  EXPECT_TRUE(CanGo());
}

}  // namespace
}  // namespace corvane
