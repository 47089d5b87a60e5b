#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/PlayerGuild.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "features/guildwar/WarBoard.h"
#include "features/guildwar/WarManager.h"
#include "features/vouchers/VoucherManager.h"
#include "features/worldmap/board/RiftUnlockController.h"
#include "foundation/Random.h"
#include "journeys/Battles.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"
#include "protocol/debug.h"
#include "protocol/guild.h"
#include "realm/Realm.h"
#include "realm/game/GuildWars.h"
#include "support/LogLines.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/lists/ScrollViewContentController.h"

namespace corvane {
namespace {

std::string WithOneAirship(std::string player) {
  constexpr std::string_view airships = "\"airships\": ";
  return player.replace(player.find(airships) + airships.size(), 1, "1");
}

/// An officer whose guild is at war from the first minute on.
struct GuildWarJourney : testing::Test {
  static GuildWarManager& Manager() { return LocalPlayer().Get<GuildWarManager>(); }
  static const GuildWarData& War() { return *Manager().guildWar(); }
  static std::size_t Busy() { return LocalPlayer().getOccupiedItemIDsByContext(BusyContext::GuildWar).size(); }

  bool SeesWar() {
    return game.SeesMap() && game.Until([] { return Manager().HasGuildWarData(); });
  }

  /// Skips time in steps of half a minute, because the realm updates the war that often.
  void Pass(int minutes) {
    for (int seconds = 0; seconds < minutes * 60; seconds += 31) {
      Clock::Skip(TimeSpan::FromSeconds(30));
      game.driver.RunFor(1);
    }
  }
  static bool Shows(const char* dialog) { return ScreenDirector::Director().IsDialogActive(dialog); }
  static void TapOnPlace() {
    WorldMapBoard::Kept().Get()->Find("guildWarController")->Get<RiftUnlockController>()->OnClick();
  }
  /// Enters the war after its battles have begun.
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

  static realm::GuildWar<realm::FirstWar>& WarAtRealm(realm::Players& players) {
    return std::get<0>(players.wars)->Of(*players.Find(LocalPlayer().KesplayerGukey()));
  }

  bool TapOnPost(int post, const char* button) {
    game.Front().Find("nodesScrollView")->Get<ScrollViewContentController>()->ScrollToIndex(post);
    game.driver.RunFor(1);
    engine::SceneObject* row = game.Front().Find("GuildWarNodeContentCell-" + std::to_string(post));
    return row && engine::Touch::ClickOn(*row->Find(button));
  }
  std::string GuardLevels() {
    std::string levels;
    game.Front().ForEachInChildren<CharacterPortraitContainer>([&](const CharacterPortraitContainer& portrait) {
      if (const auto guard = portrait.GetCharacter()) levels += std::to_string(guard->Level()) + ' ';
    });
    return levels;
  }
  /// Wins the post from its territory's dialog.
  void WinPost(const char* territory, int post) {
    ASSERT_TRUE(TapOnPost(post, "battleButton")) << log.Text();
    const auto screen = std::make_shared<BriefScreen>();
    BattleHost::SetCurrent(screen);
    const bool isSent = SendTeam(game);
    const auto results = isSent ? PlayToTheEnd(game, *screen) : std::nullopt;
    BattleHost::SetCurrent(nullptr);
    ASSERT_TRUE(results) << log.Text();
    EXPECT_EQ(results->result, QxMission_MissionResult::Victory);
    game.driver.RunFor(2);
    EXPECT_EQ(War().getTerritoryByID(territory)->nodes.at(static_cast<std::size_t>(post)).controllingGuildID,
              LocalPlayer().Get<AccountGuild>().guildData()->guildID);
  }
  static auto Battle() { return Services::Get<MissionManager>().currentVisibleInstance(); }
  /// Enters the war and attacks the first post of an island.
  void BeginBattle() {
    EnterWar();
    TapOnBoard("territory_2");
    ASSERT_TRUE(TapOnPost(0, "battleButton")) << log.Text();
    ASSERT_TRUE(SendTeam(game)) << log.Text();
    ASSERT_TRUE(game.Until([] { return Battle() && Battle()->characterTurnsTaken > 0; })) << log.Text();
  }
  std::string IsTold() {
    if (!game.Until([] { return Shows("BasicDialog"); })) return "nothing";
    game.driver.RunFor(1);
    const std::string message = game.Reads("DialogMessage");
    game.Tap("ConfirmButton");
    game.driver.RunFor(1);
    ScreenDirector::Director().PopAllDialogs();
    game.driver.RunFor(1);
    return message;
  }

  const LogLines log;
  realm::Realm realm{{.content = Game::Content(),
                      .newPlayer = WithOneAirship(*engine::Files::Read("realm/players/experienced.json"))}};
  Game game{realm.LaunchRoot()};
};

TEST_F(GuildWarJourney, TheWarOpensAlthoughTheConnectionIsLostMeanwhile) {
  ASSERT_TRUE(SeesWar()) << log.Text();
  realm.Disturb(realm::Fault::Parse("hangup:QxGuildWar_GetStateRequest"));
  TapOnPlace();
  EXPECT_TRUE(game.Until([] { return ScreenDirector::Director().IsScreenActive("GuildWar"); })) << log.Text();
}

TEST_F(GuildWarJourney, DefendersStayBusyUntilTheWarEnds) {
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
  Pass(122);
  EXPECT_TRUE(War().times.inPostPhase());
  EXPECT_EQ(Busy(), 0u);
}

TEST_F(GuildWarJourney, PostsAreTakenFromNobodyAndThenFromARival) {
  Random::Seed(1);
  EnterWar();
  const QxGukey guild = LocalPlayer().Get<AccountGuild>().guildData()->guildID;
  const std::int64_t energy = LocalPlayer().currency.getCurrency("guild_war_energy");
  TapOnBoard("territory_3");
  ASSERT_TRUE(game.Tap("battleButton")) << log.Text();
  EXPECT_EQ(IsTold(), "You can only attack islands next to your guild's own.");
  std::set<std::string> guards;
  for (int i = 0; i < 2; ++i) {
    TapOnBoard("territory_2");
    guards.insert(GuardLevels());
    ScreenDirector::Director().PopAllDialogs();
    game.driver.RunFor(1);
  }
  EXPECT_EQ(guards.size(), 1u) << "the guards must stay the same";
  for (const int post : {0, 1}) {
    TapOnBoard("territory_2");
    EXPECT_EQ(game.Reads("territoryNameText"), "Windmill Rock");
    WinPost("2", post);
    EXPECT_EQ(War().guildControlsTerritory(guild, "2"), post == 1)
        << "a guild needs most posts of a territory to control it";
  }
  for (const int post : {0, 2}) {  // the second one has no defenders
    TapOnBoard("territory_3");
    WinPost("3", post);
  }
  EXPECT_EQ(LocalPlayer().currency.getCurrency("guild_war_energy"), energy - 4);
  EXPECT_GT(War().getGuildInfo(guild)->score, 0);
  EXPECT_TRUE(ScreenDirector::Director().IsScreenActive("GuildWar"));

  // The victories count on the war's leaderboards.
  ASSERT_TRUE(game.Tap("deeds")) << log.Text();
  ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsScreenActive("GuildWarData"); })) << log.Text();
  for (const auto& [tab, deeds] : {std::pair{"combat", "Attacks: 4"}, std::pair{"energy", "War Horns: 4"}}) {
    game.driver.RunFor(1);
    ASSERT_TRUE(game.Tap(tab) && game.Tap("corvane")) << log.Text();
    game.driver.RunFor(1);
    EXPECT_EQ(game.Reads("pointsText"), deeds) << log.Text();
  }
}

TEST_F(GuildWarJourney, AVictoryAfterTheEndOfTheWarTakesNothing) {
  ASSERT_NO_FATAL_FAILURE(BeginBattle());
  Clock::Skip(TimeSpan::FromMinutes(121));
  Battle()->instantWinBattle(true);
  ASSERT_TRUE(game.SeesDialog("BasicDialog")) << log.Text();
  EXPECT_EQ(game.Reads("DialogMessage"), "The war is over.");
  const QxGukey holder = realm.WithPlayers(
      [](realm::Players& players) { return WarAtRealm(players).Territory("2").nodes[0].controllingPlayerID; });
  EXPECT_NE(holder, LocalPlayer().KesplayerGukey());
}

TEST_F(GuildWarJourney, APlayerWhoWinsTooLateIsToldAndLeavesTheBattle) {
  ASSERT_NO_FATAL_FAILURE(BeginBattle());
  QxDebug_GuildWarsClaimTerritoryRequest claim;
  claim.guildID = LocalPlayer().Get<AccountGuild>().guildData()->guildID;
  claim.territoryID = "2";
  CommsManager::Instance().SendServerMessage(std::move(claim));
  game.driver.RunFor(1);

  Battle()->instantWinBattle(true);
  ASSERT_TRUE(game.Until([] { return Shows("BasicDialog"); })) << log.Text();
  game.driver.RunFor(1);
  EXPECT_EQ(game.Reads("DialogMessage"), "Somebody has won there already.");
  ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
  ASSERT_TRUE(game.Until([] { return Shows("RewardDialog"); })) << log.Text();
  const auto isInBattle = [] { return ScreenDirector::Director().IsScreenActive("Combat"); };
  EXPECT_TRUE(game.Until([&] {
    game.Tap("continuePromptText") || game.Tap("confirm");
    return !isInBattle();
  })) << log.Text();
}

TEST_F(GuildWarJourney, AnAttackOnAPostThatChangedMeanwhileLeadsBackToTheWar) {
  EnterWar();
  TapOnBoard("territory_2");
  ASSERT_TRUE(TapOnPost(0, "battleButton")) << log.Text();
  realm.WithPlayers([](realm::Players& players) { ++WarAtRealm(players).Territory("2").nodes[0].versionNumber; });
  ASSERT_TRUE(SendTeam(game)) << log.Text();
  EXPECT_EQ(IsTold(), "Somebody got there first.");
  EXPECT_TRUE(ScreenDirector::Director().IsScreenActive("GuildWar")) << log.Text();
}

TEST_F(GuildWarJourney, AFortAndABountyAreBoughtForEnergy) {
  Random::Seed(1);
  EnterWar();
  for (const int post : {0, 1, 2}) {  // the mission of the last one comes from the realm
    TapOnBoard("territory_2");
    WinPost("2", post);
  }
  TapOnBoard("territory_2");
  ASSERT_TRUE(game.Tap("fortifyButton")) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
  EXPECT_EQ(IsTold(), "The fort stands.");
  EXPECT_TRUE(War().getTerritoryByID("2")->fortBuilt);

  TapOnBoard("territory_3");
  ASSERT_TRUE(game.Tap("bountyButton")) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
  EXPECT_EQ(IsTold(), "A bounty is set.");
  EXPECT_EQ(War().getTerritoryByID("3")->bounties.size(), 1u);
  EXPECT_EQ(LocalPlayer().currency.getCurrency("guild_war_energy"), 0);
}

TEST_F(GuildWarJourney, DevelopersTakeATerritoryAtOnce) {
  EnterWar();
  LocalPlayer().HasDeveloperPermissons = true;
  TapOnBoard("territory_3");
  ASSERT_TRUE(game.Tap("claimTerritoryButton")) << log.Text();
  const QxGukey guild = LocalPlayer().Get<AccountGuild>().guildData()->guildID;
  EXPECT_TRUE(game.Until([&] { return War().guildControlsTerritory(guild, "3"); })) << log.Text();
}

TEST_F(GuildWarJourney, AMemberDefendsAnOpenPost) {
  EnterWar();
  TapOnBoard("territory_1");
  EXPECT_FALSE(TapOnPost(0, "defenseButton")) << "a guildmate already defends this post";
  ASSERT_TRUE(TapOnPost(2, "defenseButton")) << log.Text();
  ASSERT_TRUE(SendTeam(game)) << log.Text();
  ASSERT_TRUE(game.Until([] { return Busy() > 1; })) << log.Text();
  EXPECT_TRUE(ScreenDirector::Director().IsScreenActive("GuildWar"));
  EXPECT_EQ(War().getTerritoryByID("1")->nodes[2].controllingPlayerID, LocalPlayer().KesplayerGukey());

  // Defending earns banners, which a tap collects.
  game.driver.RunFor(62);
  ASSERT_TRUE(game.Front().Find("GuildWarToastCell-0")) << log.Text();
  EXPECT_NE(game.Reads("messageText").find("West Harbour"), std::string::npos) << game.Reads("messageText");
  const auto banners = [] { return War().getTerritoryByID("1")->nodes[2].unclaimedBanners.front().banners; };
  EXPECT_GT(banners(), 0);
  const auto score = [] { return War().getGuildInfo(LocalPlayer().Get<AccountGuild>().guildData()->guildID)->score; };
  const std::int32_t before = score();
  ASSERT_TRUE(game.Tap("GuildWarToastCell-0")) << log.Text();
  game.driver.RunFor(1);
  EXPECT_EQ(banners(), 0);
  EXPECT_GT(score(), before);

  realm.WithPlayers([](realm::Players& players) {
    realm::Player& player = *players.Find(LocalPlayer().KesplayerGukey());
    players.guilds.Leave(player);
    player.Push(QxGuild_GuildMembershipChangedMessage());
  });
  EXPECT_TRUE(game.Until([] { return Busy() == 0; })) << "heroes of former members are free";
}

TEST_F(GuildWarJourney, TheTeamOfABusyAirshipCanBeChangedOrCalledBack) {
  EnterWar();
  TapOnBoard("territory_1");
  ASSERT_TRUE(TapOnPost(2, "defenseButton")) << log.Text();
  ASSERT_TRUE(SendTeam(game)) << log.Text();
  ASSERT_TRUE(game.Until([] { return Busy() > 1; })) << log.Text();
  const auto busy = Busy();

  const auto wantsToFight = [&] {
    game.driver.RunFor(1);
    TapOnBoard("territory_2");
    ASSERT_TRUE(TapOnPost(0, "battleButton")) << log.Text();
    ASSERT_TRUE(game.Until([] { return Shows("GuildWarTeamManager"); })) << log.Text();
    game.driver.RunFor(1);
    EXPECT_EQ(game.Reads("title"), "All airships are away");
    EXPECT_EQ(game.Reads("territoryNameText"), "West Harbour");
  };
  wantsToFight();
  ASSERT_TRUE(game.Tap("editButton")) << log.Text();
  ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsScreenActive("MissionLaunch"); })) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("CharacterChooserScrollViewContentCell-0")) << "deselects one hero";
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("confirmButton")) << log.Text();
  ASSERT_TRUE(game.Until([&] { return Busy() == busy - 1; })) << log.Text();

  wantsToFight();
  ASSERT_TRUE(game.Tap("removeTeamButton")) << log.Text();
  ASSERT_TRUE(game.Until([] { return Busy() == 0; })) << log.Text();
  game.driver.RunFor(0.5);
  EXPECT_FALSE(game.Front().Find("GuildWarTeamManagerContentCell-0")) << "it is gone from the list";
}

TEST_F(GuildWarJourney, ShowsItsRewards) {
  EnterWar();
  ASSERT_TRUE(game.Tap("stakes")) << log.Text();
  game.driver.RunFor(1);
  EXPECT_EQ(game.Reads("currentRankNameText"), "Silver");
  EXPECT_EQ(game.Reads("currentRankAmountText"), "1,748");
  EXPECT_TRUE(game.Reads("endsInText").starts_with("Ends in 1h5")) << game.Reads("endsInText");
  ScreenDirector::Director().PopAllDialogs();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("tiers")) << log.Text();
  game.driver.RunFor(1);
  EXPECT_EQ(game.Front().Find("rewardsScrollView")->Get<ScrollViewContentController>()->GetCells().size(), 12u);
  EXPECT_EQ(game.Reads("tierTitleText"), "Starglass: 1st place");
}

TEST_F(GuildWarJourney, ABoostIsBoughtForTheWholeGuildAndEnds) {
  EnterWar();
  engine::SceneObject& boost = *game.Front().Find("boostsParent")->Find("damage");
  const auto isSold = [&] { return boost.Find("button")->ActiveInTree(); };
  const std::int64_t gems = LocalPlayer().currency.getCurrency("hard_currency");
  realm.WithPlayers(
      [](realm::Players& players) { std::get<1>(players.wars)->Of(*players.Find(LocalPlayer().KesplayerGukey())); });
  ASSERT_TRUE(engine::Touch::ClickOn(*boost.Find("button"))) << log.Text();
  game.driver.RunFor(1);
  EXPECT_EQ(game.Reads("DialogMessage"), "+20% damage for 1h.");
  ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
  EXPECT_EQ(IsTold(), "The drums beat!") << log.Text();
  EXPECT_EQ(LocalPlayer().currency.getCurrency("hard_currency"), gems - 50);
  EXPECT_FALSE(isSold());
  const GuildWar2Data* airshipWar = LocalPlayer().Get<GuildWar2Manager>().guildWar();
  ASSERT_TRUE(airshipWar) << log.Text();
  EXPECT_EQ(airshipWar->getGuilds().front().perks.size(), 1u) << "it also counts there";
  Pass(61);
  EXPECT_TRUE(isSold());
}

TEST_F(GuildWarJourney, HoldingAPostEarnsArtifactCores) {
  EnterWar();
  const auto cores = [] { return LocalPlayer().currency.getCurrency("artifact_core"); };
  const std::int64_t before = cores();
  ASSERT_TRUE(game.Tap("artifact")) << log.Text();
  EXPECT_EQ(IsTold(), "Take posts and defend them first.");
  TapOnBoard("territory_1");
  ASSERT_TRUE(TapOnPost(2, "defenseButton")) << log.Text();
  ASSERT_TRUE(SendTeam(game)) << log.Text();
  // On a busy machine the realm falls behind the game's time.
  for (int minutes = 0; minutes < 70 && game.Reads("badgeCount") != "1"; ++minutes) game.driver.RunFor(60);
  EXPECT_EQ(game.Reads("badgeCount"), "1");
  ASSERT_TRUE(game.Tap("artifact")) << log.Text();
  ASSERT_TRUE(game.Until([] { return Shows("ItemRewardDialog"); })) << log.Text();
  EXPECT_EQ(cores(), before + 1);
  game.driver.RunFor(3);
  EXPECT_LT(War().playerData.FreeArtifactPoints, 100) << "the war was loaded again";
}

TEST_F(GuildWarJourney, ActionsUnlockWhenTheBattlesBegin) {
  ASSERT_TRUE(SeesWar()) << log.Text();
  TapOnPlace();
  ASSERT_TRUE(game.SeesScreen("GuildWar")) << log.Text();
  TapOnBoard("territory_2");
  const auto canSetBounty = [&] { return game.Front().Find("bountyButton")->Get<engine::Button>()->Interactable(); };
  for (; War().times.inPrepPhase(); game.driver.RunFor(0.1)) EXPECT_FALSE(canSetBounty());
  game.driver.RunFor(1.1);
  EXPECT_TRUE(canSetBounty());
}

TEST_F(GuildWarJourney, TheResultsAreShownOnceWhenTheWarEnds) {
  EnterWar();
  const std::string guild = LocalPlayer().Get<AccountGuild>().guildData()->name;
  const std::int32_t letters = LocalPlayer().Get<VoucherManager>().GetNumVouchers();
  realm.WithPlayers([](realm::Players& players) {
    auto& banners = WarAtRealm(players).Territory("1").nodes[2].unclaimedBanners.emplace_back();
    banners.playerID = LocalPlayer().KesplayerGukey();
    banners.banners = 10000;
  });
  realm.Disturb({.kind = realm::Fault::Kind::Drop, .request = &QxGuildWar_GetStateRequest::Class});
  Pass(121);
  ASSERT_TRUE(game.Until([] { return Shows("GuildWarEnd"); })) << log.Text();
  game.driver.RunFor(1);
  EXPECT_EQ(game.Reads("victorText"), guild + " has won!") << "banners count even if they were not collected";
  game.Tap("done");
  game.driver.RunFor(40);
  EXPECT_EQ(LocalPlayer().Get<VoucherManager>().GetNumVouchers(), letters + 2) << "the rewards";
  EXPECT_FALSE(Shows("GuildWarEnd")) << "shown only once";
  Pass(6);
  EXPECT_EQ(IsTold(), "The war is over.");
}

TEST_F(GuildWarJourney, PlayersCanLeaveTheWarDuringALongOutageEvenIfItEnds) {
  EnterWar();
  Clock::Skip(War().times.GetPostPhaseStart() - ClientTime::CurrentTime() - TimeSpan::FromSeconds(30));
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Until([] { return Session::Current().LoggedIn(); })) << log.Text();
  realm.DelayWeb("/launch/", 1000);
  realm.HangUp();
  game.driver.RunFor(70);
  ASSERT_FALSE(Session::Current().LoggedIn());
  EXPECT_TRUE(War().times.inPostPhase());
  EXPECT_TRUE(game.Tap("backButton")) << log.Text();
}

TEST_F(GuildWarJourney, AGameThatSleptUntilTheNextWarShowsNoResults) {
  EnterWar();
  const DateTime end = War().times.endTime;
  Clock::Skip(TimeSpan::FromMinutes(137));
  ASSERT_TRUE(game.Until([&] { return War().times.endTime > end; })) << log.Text();
  game.driver.RunFor(1);
  EXPECT_FALSE(ScreenDirector::Director().CurrentDialog());
}

TEST_F(GuildWarJourney, BetweenWarsTheMapAnnouncesTheNext) {
  ASSERT_TRUE(SeesWar()) << log.Text();
  Pass(127);
  TapOnPlace();
  ASSERT_TRUE(game.SeesDialog()) << log.Text();
  game.driver.RunFor(1);
  EXPECT_EQ(game.Reads("DialogTitleText"), "Soon") << log.Text();
}

TEST(GuildWarWithoutGuild, TellsNewPlayersWhenGuildsOpen) {
  const LogLines log;
  const realm::Realm realm({.content = Game::Content()});
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  WorldMapBoard::Kept().Get()->Find("guildWarController")->Get<RiftUnlockController>()->OnClick();
  ASSERT_TRUE(game.SeesDialog()) << log.Text();
  game.driver.RunFor(1);
  EXPECT_EQ(game.Reads("DialogTitleText"), "No guild, no war");
  ASSERT_TRUE(game.Tap("ConfirmButton"));
  game.driver.RunFor(1);
  EXPECT_EQ(game.Reads("DialogMessage"), "Guilds from level 5") << log.Text();
  ASSERT_TRUE(game.Tap("ConfirmButton"));
  EXPECT_FALSE(ScreenDirector::Director().CurrentDialog());
}

}  // namespace
}  // namespace corvane
