#include "account/AccountGuild.h"
#include "engine/files/TemporaryFolder.h"
#include "features/arena/ArenaController.h"
#include "features/arena/ArenaFights.h"
#include "features/arena/ArenaScreenController.h"
#include "features/arena/DuelingHallScreenController.h"
#include "features/launch/MissionLaunchBaseScreenController.h"
#include "features/raids/QxArenaRaidTask.h"
#include "features/worldmap/regions/ArenaRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "journeys/Battles.h"
#include "realm/Realm.h"
#include "support/LogLines.h"
#include "ui/heroes/PlayerInfoPanel.h"

namespace corvane {
namespace {

struct ArenaJourney : testing::Test {
  ArenaJourney() { BattleHost::SetCurrent(screen); }
  ~ArenaJourney() override { BattleHost::SetCurrent(nullptr); }

  static std::int64_t Has(const char* currency) { return LocalPlayer().currency.getCurrency(currency); }
  static std::shared_ptr<ArenaRegion> Region() { return LocalPlayer().Get<WorldMap>().GetArenaRegion(); }
  bool Sees(const char* screenKey) { return game->SeesScreen(screenKey); }
  bool SeesDialog(const char* dialog) { return game->SeesDialog(dialog); }
  static void TapOnMap() { WorldMapBoard::Kept().Get()->Find("arenaController")->Get<ArenaController>()->OnClick(); }
  std::string Opponent() {
    return game->Front().Find("opponentPlayerInfoPanel")->Find("playerNameText")->Get<engine::Text>()->GetText();
  }

  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = *engine::Files::Read("realm/players/experienced.json")}};
  const engine::TemporaryFolder data;
  std::optional<Game> game{std::in_place, realm.LaunchRoot(), data.Path()};
  const std::shared_ptr<BriefScreen> screen = std::make_shared<BriefScreen>();
};

TEST_F(ArenaJourney, AnotherOpponentIsBeatenBladesAreTradedAndARaidIsCollectedAfterTheNextLogin) {
  ASSERT_TRUE(game->SeesMap()) << log.Text();
  game->driver.RunFor(1);
  TapOnMap();
  ASSERT_TRUE(Sees("Arena")) << log.Text();

  // The opponent stays the same until the player pays gold for another one.
  ASSERT_TRUE(game->Tap("fightButton")) << log.Text();
  ASSERT_TRUE(Sees("MissionLaunch")) << log.Text();
  const std::string first = Opponent();
  ASSERT_TRUE(game->Tap("CharacterChooserScrollViewContentCell-5")) << log.Text();
  const std::int64_t gold = Has("soft_currency");
  ASSERT_TRUE(game->Tap("arenaRefreshButton")) << log.Text();
  ASSERT_TRUE(game->Until([&] { return Opponent() != first; })) << log.Text();
  game->driver.RunFor(1);
  EXPECT_EQ(Has("soft_currency"), gold - 1000);
  const auto* launch = dynamic_cast<MissionLaunchBaseScreenController*>(ScreenDirector::Director().CurrentScreen());
  EXPECT_EQ(launch->currentTeam().size(), 1u) << "selected heroes stay selected";
  game->Front()
      .Find("opponentPlayerInfoPanel")
      ->Get<PlayerInfoPanel>()
      ->setPlayer(LocalPlayer().KesplayerGukey().ToString(), false, false);
  EXPECT_TRUE(game->Until([&] { return Opponent() == "Captain Ember's reflection"; })) << Opponent();

  for (const char* hero : {"-0", "-1", "-2", "-3"})
    ASSERT_TRUE(game->Tap((std::string("CharacterChooserScrollViewContentCell") + hero).c_str())) << log.Text();
  const std::int64_t trophies = Has("trophy"), blades = Has("pvpblades"), tokens = Has("arena_energy");
  ASSERT_TRUE(game->Tap("confirmButton")) << log.Text();
  const auto results = PlayToTheEnd(*game, *screen);
  ASSERT_TRUE(results) << log.Text();
  EXPECT_EQ(results->result, QxMission_MissionResult::Victory);
  EXPECT_GT(Has("trophy"), trophies);
  EXPECT_GT(Has("pvpblades"), blades);
  EXPECT_EQ(Has("arena_energy"), tokens - 1);

  ASSERT_TRUE(Sees("Arena")) << log.Text();
  EXPECT_TRUE(game->Reads("rankingText").starts_with("Your rank: ")) << game->Reads("rankingText");
  const std::int64_t before = Has("pvpblades");
  ASSERT_TRUE(game->Tap("turnInButton")) << log.Text();
  const auto offers = [&](const char* marks) {
    return SeesDialog("StoreEquipmentPurchaseConfirm") &&
           game->Until([&] { return game->Front().Find("quantity") && game->Reads("quantity") == marks; });
  };
  EXPECT_TRUE(offers("x35,000")) << log.Text();
  realm.WithPlayers([](realm::Players& players) {  // the next rank gets another reward for more blades
    players.Find(LocalPlayer().KesplayerGukey())->Earn("trophy", 500);
  });
  game->driver.RunFor(1);
  ASSERT_TRUE(game->Tap("offerPurchaseButton")) << log.Text();
  EXPECT_TRUE(offers("x50,000")) << log.Text();
  EXPECT_EQ(Has("pvpblades"), before);
  ASSERT_TRUE(game->Tap("offerPurchaseButton")) << log.Text();
  ASSERT_TRUE(game->Until([&] { return Has("pvpblades") == before - 150; })) << log.Text();
  game->driver.RunFor(5);

  ASSERT_TRUE(game->Tap("raidButton")) << log.Text();
  ASSERT_TRUE(Sees("MissionLaunch")) << log.Text();
  EXPECT_EQ(dynamic_cast<MissionLaunchBaseScreenController*>(ScreenDirector::Director().CurrentScreen())
                ->currentTeam()
                .size(),
            5u)
      << "the last team is offered";
  ASSERT_TRUE(game->Tap("raidAllButton")) << log.Text();
  ASSERT_TRUE(SeesDialog("RaidAmount")) << log.Text();
  ASSERT_TRUE(game->Tap("ConfirmButton")) << log.Text();
  ASSERT_TRUE(SeesDialog("ArenaRaid")) << log.Text();
  EXPECT_TRUE(ScreenDirector::Director().IsScreenActive("WorldMap"));
  ASSERT_TRUE(Region()->raidTask());
  EXPECT_EQ(Region()->raidTask()->raidState(), QxWorldMap_RaidState::Active);

  game.reset();
  game.emplace(realm.LaunchRoot(), data.Path());
  ASSERT_TRUE(game->SeesMap()) << log.Text();
  game->driver.RunFor(300);
  ScreenDirector::Director().PopAllDialogs();
  game->driver.RunFor(1);
  TapOnMap();
  ASSERT_TRUE(SeesDialog("ArenaRaid")) << log.Text();
  const std::int64_t won = Has("trophy");
  ASSERT_TRUE(game->Tap("claimRewardsBtn")) << log.Text();
  ASSERT_TRUE(game->Until([] { return !Region()->isRaiding(); })) << log.Text();
  EXPECT_GT(Has("trophy"), won);
}

TEST_F(ArenaJourney, AnOpponentIsShownEvenIfTheAnswerWasLost) {
  ASSERT_TRUE(game->SeesMap()) << log.Text();
  ScreenDirector::Director().PushScreenWithKey("Arena");
  ASSERT_TRUE(Sees("Arena")) << log.Text();
  realm.Disturb(realm::Fault::Parse("hangup:QxPVP_GetArenaOpponentRequest"));
  ASSERT_TRUE(game->Tap("fightButton")) << log.Text();
  ASSERT_TRUE(Sees("MissionLaunch")) << log.Text();
  for (const char* fault : {"hangup=done", "garble"}) {
    SCOPED_TRACE(fault);
    const std::string first = Opponent();
    const std::int64_t gold = Has("soft_currency");
    realm.Disturb(realm::Fault::Parse(std::string(fault) + ":QxPVP_RefreshArenaOpponentRequest"));
    ASSERT_TRUE(game->Tap("arenaRefreshButton")) << log.Text();
    if (fault == std::string_view("garble")) {
      EXPECT_TRUE(game->SeesDialog("BasicDialog") && game->Tap("ConfirmButton")) << log.Text();
    }
    EXPECT_TRUE(game->Until([&] { return Opponent() != first; })) << log.Text();
    game->driver.RunFor(2);
    EXPECT_EQ(Has("soft_currency"), gold - 1000);
  }
}

TEST_F(ArenaJourney, TheLaunchScreenDoesNotCoverABattleThatWasOrderedDuringAnOutage) {
  ASSERT_TRUE(game->SeesMap()) << log.Text();
  ScreenDirector::Director().PushScreenWithKey("Arena");
  ASSERT_TRUE(Sees("Arena")) << log.Text();
  ASSERT_TRUE(game->Tap("fightButton")) << log.Text();
  ASSERT_TRUE(Sees("MissionLaunch")) << log.Text();
  for (const char* hero : {"-0", "-1", "-2", "-3", "-4"})
    ASSERT_TRUE(game->Tap((std::string("CharacterChooserScrollViewContentCell") + hero).c_str())) << log.Text();
  realm.Disturb(realm::Fault::Parse("hangup:QxLogin_LoginPlayerRequest:2"));
  realm.Disturb(realm::Fault::Parse("delay=3:QxPVP_GetArenaOpponentRequest"));  // the screen asks again after an outage
  realm.HangUp();
  ASSERT_TRUE(game->Until([] { return !Session::Current().LoggedIn(); }));
  ASSERT_TRUE(game->Tap("confirmButton")) << log.Text();
  ASSERT_TRUE(game->Until([] { return Services::Get<MissionManager>().currentVisibleInstance() != nullptr; }));
  game->driver.RunFor(5);
  EXPECT_EQ(realm.Calm(), 0U);
  EXPECT_FALSE(ScreenDirector::Director().IsScreenActive("MissionLaunch")) << "it covers the battle\n" << log.Text();
}

TEST_F(ArenaJourney, RankingsOfGuildAndFriendsAreUpToDate) {
  ASSERT_TRUE(game->SeesMap()) << log.Text();
  realm.Disturb(realm::Fault::Parse("drop:QxFriends_ListFriendsRequest"));
  TapOnMap();
  ASSERT_TRUE(Sees("Arena")) << log.Text();
  game->driver.RunFor(30);
  EXPECT_FALSE(ScreenDirector::Director().CurrentDialog()) << "the old list of friends is enough" << log.Text();
  ScreenDirector::Director().PopScreen();
  ASSERT_TRUE(game->SeesMap()) << log.Text();
  game->driver.RunFor(1);
  const auto scores = [&](const char* tab) {
    EXPECT_TRUE(game->Tap(tab)) << log.Text();
    game->driver.RunFor(1);
    std::map<std::string, std::int32_t> all;
    for (const auto& rank : dynamic_cast<ArenaScreenController&>(*ScreenDirector::Director().CurrentScreen()).Items())
      all[rank.entityID] = rank.score;
    return all;
  };
  const auto ids = [](const auto& players) {
    std::vector<std::string> ids;
    for (const auto& player : players) ids.push_back(player.playerID);
    return ids;
  };
  const auto& known = LocalPlayer().Get<AccountGuild>();
  const std::string own = LocalPlayer().KesplayerGukey().ToString();
  const std::pair<const char*, std::vector<std::string>> boards[] = {{"guild", ids(known.guildmateSummaries())},
                                                                     {"friends", ids(known.friendSummaries())}};
  realm.WithPlayers([&](realm::Players& players) {
    for (realm::Player* player : players.Inhabitants()) player->Earn("trophy", 7000 - player->Balance("trophy"));
  });
  ScreenDirector::Director().PushScreenWithKey("Arena");
  ASSERT_TRUE(Sees("Arena")) << log.Text();
  for (const auto& [tab, players] : boards) {
    SCOPED_TRACE(tab);
    EXPECT_GT(players.size(), 1u);
    auto now = scores(tab);
    EXPECT_TRUE(now.contains(own));
    for (const std::string& id : players) EXPECT_TRUE(id == own || now[id] == 7000) << now[id];
  }
}

TEST(ArenaRanking, BeginnersWithoutAGuildSeeThemselves) {
  const LogLines log;
  const realm::Realm realm{{.content = Game::Content()}};
  Game game{realm.LaunchRoot()};
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ScreenDirector::Director().PushScreenWithKey("Arena");
  ASSERT_TRUE(game.SeesScreen("Arena")) << log.Text();
  for (const char* tab : {"guild", "friends"}) {
    ASSERT_TRUE(game.Tap(tab)) << log.Text();
    game.driver.RunFor(1);
    const auto& ranks = dynamic_cast<ArenaScreenController&>(*ScreenDirector::Director().CurrentScreen()).Items();
    EXPECT_EQ(std::ranges::count(ranks, LocalPlayer().KesplayerGukey().ToString(), &QxLeaderboardRank::entityID), 1)
        << tab;
  }
}

TEST_F(ArenaJourney, TheDuelingHallSavesDefendersStartsDuelsAndListsEverybodyOnce) {
  ASSERT_TRUE(game->SeesMap()) << log.Text();
  realm.Disturb(realm::Fault::Parse("garble:QxPVP_GetPVPTeamsRequest:4"));
  ScreenDirector::Director().PushScreenWithKey("DuelingHall");
  ASSERT_TRUE(Sees("DuelingHall")) << log.Text();
  EXPECT_TRUE(game->Until([this] { return game->Front().Find("heroPortraits1")->ActiveInTree(); }))
      << "the player's defenders are requested again";
  const auto hall = [] {
    return ScreenDirector::Director().CurrentScreen()->Object().Get<DuelingHallScreenController>();
  };
  const auto names = [&] {
    std::vector<std::string> all;
    for (const DuelingHallPlayer& its : hall()->Items()) all.push_back(its.player.accountName);
    std::ranges::sort(all);
    return all;
  };
  ASSERT_TRUE(game->Until([&] { return !names().empty(); })) << "the opponents are requested again";
  game->driver.RunFor(3);
  const std::vector<std::string> listed = names();
  EXPECT_GE(listed.size(), LocalPlayer().Get<AccountGuild>().guildmateSummaries().size() - 1);
  EXPECT_EQ(std::ranges::adjacent_find(listed), listed.end());

  ASSERT_TRUE(game->Tap("setDefenseButton")) << log.Text();
  ASSERT_TRUE(Sees("MissionLaunch")) << log.Text();
  ASSERT_TRUE(game->Tap("CharacterChooserScrollViewContentCell-0")) << log.Text();  // a current defender
  ASSERT_TRUE(game->Tap("confirmButton")) << log.Text();
  ASSERT_TRUE(Sees("DuelingHall")) << log.Text();
  EXPECT_EQ(LocalPlayer().getHeroesForPVPTeam(QxPVP_TeamType::FRIENDLY_DUEL).size(), 4u);

  realm.Disturb(realm::Fault::Parse("garble:QxPVP_UpdateTeamRequest"));
  game->driver.RunFor(1);
  ASSERT_TRUE(game->Tap("setDefenseButton")) << log.Text();
  ASSERT_TRUE(Sees("MissionLaunch")) << log.Text();
  ASSERT_TRUE(game->Tap("CharacterChooserScrollViewContentCell-1")) << log.Text();
  ASSERT_TRUE(game->Tap("confirmButton")) << log.Text();
  ASSERT_TRUE(game->SeesDialog("BasicDialog")) << log.Text();
  ScreenDirector::Director().PopAllDialogs();
  ScreenDirector::Director().PopScreen();
  ASSERT_TRUE(Sees("DuelingHall")) << log.Text();
  game->driver.RunFor(1);
  EXPECT_FALSE(game->Front().Find("heroPortraits3")->ActiveInTree()) << "the server knows only three defenders";

  game->driver.RunFor(3);
  realm.Disturb(realm::Fault::Parse("refuse:QxPVP_GetPVPTeamsRequest"));
  ASSERT_TRUE(game->Tap("fightButton")) << log.Text();
  ASSERT_TRUE(game->SeesDialog("BasicDialog")) << log.Text();
  EXPECT_EQ(game->Reads("DialogTitleText"), "Something went wrong") << "the opponent may have defenders";
  ASSERT_TRUE(game->Tap("ConfirmButton"));
  game->driver.RunFor(1);
  ASSERT_TRUE(game->Tap("fightButton")) << log.Text();
  ASSERT_TRUE(SendTeam(*game)) << log.Text();
  ASSERT_TRUE(game->Until([] { return Services::Get<MissionManager>().currentVisibleInstance() != nullptr; }));
  EventManager::Fire(ShutdownMissionEvent(Services::Get<MissionManager>().currentVisibleInstance()->missionInfo));
  MissionLoadingScreen::Cancel();
  ASSERT_TRUE(Sees("DuelingHall")) << log.Text();
  // Come back to the hall while its list is still loading.
  ScreenDirector::Director().PushScreenWithKey("Arena");
  game->driver.RunFor(0.1);
  ScreenDirector::Director().PopScreen();
  game->driver.RunFor(3);
  EXPECT_EQ(names(), listed);
}

TEST(DuelJourney, ADuelWaitsForItsHeroesButNotForALostConnection) {
  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = *engine::Files::Read("realm/players/experienced.json")}};
  Game game(realm.LaunchRoot());
  for (const bool isConnected : {false, true}) {
    SCOPED_TRACE(isConnected);
    ASSERT_TRUE(game.SeesMap()) << log.Text();
    // The first duel can end before the connection is back.
    ASSERT_TRUE(game.Until([] { return Session::Current().LoggedIn(); })) << log.Text();
    ScreenDirector::Director().PushScreenWithKey("DuelingHall");
    ASSERT_TRUE(game.SeesScreen("DuelingHall")) << log.Text();
    game.driver.RunFor(3);
    ASSERT_TRUE(game.Tap("fightButton")) << log.Text();
    ASSERT_TRUE(game.SeesScreen("MissionLaunch")) << log.Text();
    if (isConnected) {
      realm.Disturb(realm::Fault::Parse("delay=9:QxAccount_CommanderSkillsWalletRequest"));  // skills of the opponent
    } else {
      realm.Disturb(realm::Fault::Parse("hangup:QxLogin_LoginPlayerRequest:4"));  // for half a minute
      realm.HangUp();
      ASSERT_TRUE(game.Until([] { return !Session::Current().LoggedIn(); })) << log.Text();
    }
    ASSERT_TRUE(SendTeam(game)) << log.Text();
    ASSERT_TRUE(game.Until([] { return Services::Get<MissionManager>().currentVisibleInstance() != nullptr; }));
    const auto battle = Services::Get<MissionManager>().currentVisibleInstance();
    ASSERT_TRUE(game.Until([&] { return battle->currentlyActiveEntity != nullptr; })) << log.Text();
    EXPECT_TRUE(battle->IsPrepared()) << "later, it would heal the heroes after their first turns";
    EXPECT_EQ(Session::Current().LoggedIn(), isConnected) << "the duel does not wait for the connection";
    battle->autoPlayState = AutoplayState::Active;
    if (battle->acceptingUserClicks()) battle->doAIAction();
    ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsDialogActive("ReplayComplete"); })) << log.Text();
    game.driver.RunFor(1);
    ASSERT_TRUE(game.Tap("done")) << log.Text();
  }
}

TEST(ArenaFightsTest, TheChosenOpponentIsFoughtFirst) {
  const auto opponents = [](std::string_view ids) {
    std::vector<QxPVP_ArenaOpponent> all;
    for (const char id : ids) all.emplace_back().player.playerID = id;
    return all;
  };
  constexpr std::pair<std::string_view, std::string_view> cases[] = {
      {"BC", "ACB"}, {"AC", "AC"}, {"", "A"}, {"BA", "AAB"}};
  for (const auto& [given, wanted] : cases) {
    std::string order;
    for (const auto& its : ArenaFights::BeginningWith(opponents("A").front(), opponents(given)))
      order += its.player.playerID;
    EXPECT_EQ(order, wanted);
  }
}

}  // namespace
}  // namespace corvane
