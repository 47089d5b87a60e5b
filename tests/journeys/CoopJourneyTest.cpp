#include <fstream>

#include "account/AccountGuild.h"
#include "account/GlobalDataCache.h"
#include "battle/flow/MissionManager.h"
#include "features/coop/CoopDifficultySelectDialog.h"
#include "features/coop/CoopGame.h"
#include "features/coop/CoopHeroFilter.h"
#include "features/coop/QxCoopTask.h"
#include "features/worldmap/board/WorldPlane.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameData.h"
#include "journeys/Battles.h"
#include "journeys/CoopJourney.h"
#include "journeys/TesterMenu.h"
#include "protocol/multiplayer.h"
#include "realm/chat/ChatServer.h"
#include "realm/game/NewItems.h"
#include "services/AlarmsStandIn.h"
#include "ui/CameraService.h"

namespace corvane {
namespace {

TEST_F(CoopJourney, AnAlliedTeamJoinsRaids) {
  BeginRaid();
  ASSERT_TRUE(SeesDialog("CoopRaid")) << log.Text();
  const auto task = region->coopTask();
  ASSERT_TRUE(task);
  EXPECT_EQ(task->GetRaidSegments().size(), 2u);
  EXPECT_EQ(Balance("coop_dungeon_energy"), 0);
  EXPECT_TRUE(LocalPlayer().firstAvailableAirshipID(BusyContext::RiftExploreMission).IsEmpty());
  EXPECT_FALSE(game->Tap("claimRewardsBtn"));
  ScreenDirector::Director().PopAllDialogs();
  game->driver.RunFor(1);
  CoopGame::JoinFromInvite(task->GetAllyID());
  ASSERT_TRUE(SeesDialog("CoopRaid")) << "one game at a time" << log.Text();
  game->driver.SetFocused(false);
  const auto reminders = static_cast<const AlarmsStandIn&>(*engine::Alarms::Current()).Waiting();
  EXPECT_EQ(std::ranges::count(reminders, "asyncCoopComplete", &engine::Alarms::Alarm::id), 1);
  game->driver.SetFocused(true);
  game->driver.RunFor(1);

  ASSERT_TRUE(game->Tap("speedUpButton")) << log.Text();
  game->driver.RunFor(1);
  ASSERT_TRUE(game->Tap("ConfirmButton")) << log.Text();
  ASSERT_TRUE(game->Until([&] { return task->IsComplete(); })) << log.Text();
  EXPECT_EQ(Balance("hard_currency"), 100 - 2 * 5);
  const std::int64_t gold = Balance("soft_currency");
  game->driver.RunFor(2);
  ASSERT_TRUE(game->Tap("showBattleDetailsButton")) << log.Text();
  ASSERT_TRUE(SeesDialog("CoopDifficultySelectDialog")) << log.Text();
  std::vector<std::int32_t> offered;
  game->Front().ForEachInChildren<CoopDifficultyButton>([&](const auto& floor) {
    if (floor.Object().ActiveInTree() && floor.button().Interactable()) offered.push_back(floor.floorIndex);
  });
  ASSERT_FALSE(offered.empty());
  EXPECT_EQ(offered.front(), 1) << "the first floor was won before the raid";
  ScreenDirector::Director().CurrentDialog()->CloseDialog();
  game->driver.RunFor(1);
  ASSERT_TRUE(game->Tap("claimRewardsBtn")) << log.Text();
  ASSERT_TRUE(SeesScreen("TempleCoop2vBoss_new")) << log.Text();
  EXPECT_GT(Balance("soft_currency"), gold);
  EXPECT_FALSE(region->coopTask());
  EXPECT_EQ(region->GetHighestPlayableNodeIndex(), 2) << "raids open no floors";
  EXPECT_FALSE(LocalPlayer().firstAvailableAirshipID(BusyContext::RiftExploreMission).IsEmpty());
}

/// Opens the dungeon, moves on by that many floors, enters and chooses a team.
#define CHOOSE_FLOOR(steps)                                                                               \
  PerformAction("worldmap|coop");                                                                         \
  ASSERT_TRUE(SeesScreen("TempleCoop2vBoss_new")) << log.Text();                                          \
  for (int step = 0; step < (steps); ++step) ASSERT_TRUE(game->Tap("moreDifficultButton")) << log.Text(); \
  ASSERT_TRUE(game->Tap("enterButton")) << log.Text();                                                    \
  ASSERT_TRUE(SeesScreen("MissionLaunchCoop2VBoss")) << log.Text();                                       \
  ChooseTeam()

TEST_F(CoopJourney, TwoPlayersWinAFloorTogether) {
  CHOOSE_FLOOR(1);  // the first floor that was not won yet
  EXPECT_FALSE(CanConfirm()) << "alone";
  ASSERT_TRUE(game->Until([this] { return CanConfirm(); })) << log.Text();
  ASSERT_TRUE(game->Tap("confirmButton")) << log.Text();
  ASSERT_TRUE(game->Until([this] { return region->coopTask() != nullptr; })) << log.Text();
  const QxGukey partner = region->coopTask()->record().teams.at(0).ownerGukey;
  GlobalDataCache::removePlayerSummary(partner.ToString());  // as after a new login
  ASSERT_TRUE(SeesDialog("CoopSyncResultsDialog")) << log.Text();
  EXPECT_EQ(Balance("coop_dungeon_energy"), 1);
  ASSERT_EQ(region->coopTask()->record().result, QxMission_MissionResult::Victory);
  EXPECT_EQ(region->GetHighestPlayableNodeIndex(), 3);
  const std::string name =
      realm.WithPlayers([&](realm::Players& players) { return players.Find(partner)->account.accountName; });
  EXPECT_TRUE(game->Until([&] {
    const std::string said = realm.WithChat([](const realm::ChatServer& chat) { return chat.Heard(); });
    const std::size_t news = said.find("CoopDungeonWin");
    return news != said.npos && said.find(name) != said.npos;
  })) << "the guild chat names the partner\n"
      << log.Text();

  ASSERT_TRUE(game->Tap("replayButton")) << log.Text();
  ASSERT_TRUE(SeesScreen("CoopReplay")) << log.Text();
  game->driver.RunFor(5);
  ASSERT_TRUE(game->Tap("quitButton")) << log.Text();
  ASSERT_TRUE(SeesDialog("CoopSyncResultsDialog")) << "the rewards are still waiting" << log.Text();
  const std::int64_t gold = Balance("soft_currency");
  ASSERT_TRUE(game->Tap("doneButton")) << log.Text();
  ASSERT_TRUE(game->Until([this] { return !region->coopTask(); })) << log.Text();
  EXPECT_GT(Balance("soft_currency"), gold);
}

TEST_F(CoopJourney, AGuestSeesHowTheLeadersBattleEnded) {
  realm::RawClient leader = realm::PlayerAt(realm, "leader");
  const auto [id, heroes] = realm.WithPlayers([](realm::Players& players) {
    const auto& player = players.OfDevice("leader");
    std::vector<QxGukey> ids;
    for (const auto& hero : player.heroes) ids.push_back(hero.uniqueID);
    return std::pair(player.id, ids);
  });
  QxMultiplayer_StartMultiplayerRequest open;
  open.missionXML = "mission_coop_dungeon_1";
  open.metaData = JsonObject{{"regionKey", "coop_dungeon_1"}, {"nodeKey", "coop_dungeon_1_3"}}.ToJson();
  ASSERT_TRUE(leader.Ask(open)->success);
  CoopGame::JoinFromInvite(id);
  ASSERT_TRUE(SeesScreen("MissionLaunchCoop2VBoss")) << log.Text();
  ChooseTeam();
  QxMultiplayer_ReportTeamGukeysMessage team;
  team.heroGukeys = heroes;
  leader.Send(team);
  leader.Send(QxMultiplayer_ReadyMessage());
  ASSERT_TRUE(game->Until([this] { return CanConfirm(); })) << log.Text();
  ASSERT_TRUE(game->Until([this] { return !CanConfirm(); })) << "the battle is about to begin" << log.Text();
  leader.Send(QxMultiplayer_UnreadyMessage());
  ASSERT_TRUE(game->Until([this] { return CanConfirm(); })) << "the leader is no longer ready" << log.Text();
  leader.Send(QxMultiplayer_ReadyMessage());
  game->driver.RunFor(1);
  ASSERT_TRUE(game->Tap("confirmButton")) << log.Text();
  ASSERT_TRUE(game->Until([this] { return region->coopTask() != nullptr; })) << log.Text();
  EXPECT_EQ(region->coopTask()->record().leaderID, id);
  game->driver.RunFor(3);
  EXPECT_EQ(region->coopTask()->GetCoopState(), QxCoop_CoopState::PreComputing)
      << "only the leader simulates the battle";

  Play();
  ASSERT_TRUE(SeesDialog("RaidStart")) << "a new login still waits for the battle" << log.Text();
  QxCoop_ReportReplayCompletedRequest report;
  report.leaderID = id;
  report.result = QxMission_MissionResult::Victory;
  leader.Send(report);
  ASSERT_TRUE(SeesDialog("CoopSyncResultsDialog")) << log.Text();
  EXPECT_EQ(region->GetHighestPlayableNodeIndex(), 3);
  ASSERT_TRUE(game->Tap("doneButton")) << log.Text();
  EXPECT_TRUE(game->Until([this] { return !region->coopTask(); })) << log.Text();
}

TEST_F(CoopJourney, PlayersLeaveARoomWhoseMissionIsMissing) {
  realm::RawClient leader = realm::PlayerAt(realm, "leader"), other = realm::PlayerAt(realm, "other");
  QxMultiplayer_StartMultiplayerRequest open;
  open.missionXML = "mission_missing";
  ASSERT_TRUE(leader.Ask(open)->success);
  QxMultiplayer_JoinMultiplayerWithLeaderRequest join;
  join.leaderGukey = realm.WithPlayers([](realm::Players& players) { return players.OfDevice("leader").id; });
  CoopGame::JoinFromInvite(join.leaderGukey);
  ASSERT_TRUE(game->SeesDialog()) << log.Text();
  EXPECT_TRUE(game->Until([&] { return other.Ask(join)->success; })) << "there is room for another player";
}

TEST_F(CoopJourney, LosingAFloorIsShownAndOpensNothing) {
  realm.WithPlayers([](realm::Players& players) {
    for (const auto& [device, player] : players)
      if (!player->map.coopRegions.empty()) {
        auto& raid = player->map.storyRegions[0].raidTask;  // heroes who are busy elsewhere can come along
        raid.isNull = false;
        raid.raidState = QxWorldMap_RaidState::Active;
        raid.beginDate = raid.stoppedDate = Clock::UtcNow();
        for (auto& hero : player->heroes) {
          hero.xp = 0;
          raid.participantIDs.push_back(hero.uniqueID);
        }
        player->map.coopRegions[0].floorsDefeated = 4;
      }
  });
  Play();
  CHOOSE_FLOOR(1);
  ASSERT_TRUE(game->Until([this] { return CanConfirm(); })) << log.Text();
  ASSERT_TRUE(game->Tap("confirmButton")) << log.Text();
  ASSERT_TRUE(SeesDialog("CoopSyncResultsDialog")) << log.Text();
  EXPECT_TRUE(game->Front().Find("defeatTMP")->ActiveInTree());
  EXPECT_EQ(region->GetHighestPlayableNodeIndex(), 4);
  ASSERT_TRUE(game->Tap("replayButton")) << log.Text();
  ASSERT_TRUE(SeesScreen("CoopReplay")) << log.Text();
  game->driver.RunFor(5);
  ASSERT_TRUE(game->Tap("quitButton")) << log.Text();
  ASSERT_TRUE(SeesDialog("Defeat")) << log.Text();
}

TEST_F(CoopJourney, APlayerWhosePartnerLeavesIsToldAndCanJoinAnother) {
  const auto mates = realm.WithPlayers(
      [](realm::Players& players) { return std::pair(players.Inhabitants()[0]->id, players.Inhabitants()[1]->id); });
  CoopGame::JoinFromInvite(mates.first);
  ASSERT_TRUE(SeesScreen("MissionLaunchCoop2VBoss")) << log.Text();
  game->driver.RunFor(100);  // until the mate gives up waiting
  ASSERT_TRUE(game->SeesDialog()) << log.Text();
  EXPECT_EQ(game->Reads("DialogTitleText"), "Your partner has left");
  EXPECT_FALSE(ScreenDirector::Director().IsScreenActive("MissionLaunchCoop2VBoss"));
  ASSERT_TRUE(game->Tap("ConfirmButton")) << log.Text();
  game->driver.RunFor(1);
  CoopGame::JoinFromInvite(mates.second);
  ASSERT_TRUE(SeesScreen("MissionLaunchCoop2VBoss")) << log.Text();
  ChooseTeam();
  ASSERT_TRUE(game->Until([this] { return CanConfirm(); })) << log.Text();
  ASSERT_TRUE(game->Tap("confirmButton")) << log.Text();
  EXPECT_TRUE(SeesDialog("CoopSyncResultsDialog")) << log.Text();
}

TEST_F(CoopJourney, ARaidIsFoughtOnceEvenIfTheGameIsClosed) {
  realm.Disturb({.kind = realm::Fault::Kind::HangUp, .request = &QxCoop_PreComputeRaidCompleteRequest::Class});
  BeginRaid();
  game->driver.RunFor(1);
  Play();
  ASSERT_TRUE(region->coopTask()) << log.Text();
  ASSERT_TRUE(game->Until([this] { return region->coopTask()->GetCoopState() == QxCoop_CoopState::Raid; }))
      << log.Text();
  EXPECT_EQ(region->coopTask()->GetRaidSegments().size(), 2u);
  EXPECT_EQ(Balance("coop_dungeon_energy"), 0);
  game->driver.RunFor(1);
  PerformAction("worldmap|coop");
  EXPECT_TRUE(SeesDialog("CoopRaid")) << log.Text();
}

TEST_F(CoopJourney, ARaidCollectedOnAnotherDeviceClosesItsDialog) {
  BeginRaid();
  ASSERT_TRUE(SeesDialog("CoopRaid")) << log.Text();
  game->driver.RunFor(1);
  ASSERT_TRUE(game->Tap("speedUpButton")) << log.Text();
  realm.WithPlayers([](realm::Players& players) {
    auto& region = players.Find(LocalPlayer().KesplayerGukey())->map.coopRegions.at(0);
    region.coopTask = {};
    region.regionState = QxWorldMap_ServerRegionState::RiftRegionStateExploredRewardsClaimed;
  });
  game->driver.SetFocused(false);
  game->driver.SetFocused(true);  // loads the map again
  EXPECT_TRUE(game->Until([] { return !ScreenDirector::Director().IsDialogActive("CoopRaid"); })) << log.Text();
  game->driver.RunFor(1);
  ASSERT_TRUE(game->Tap("ConfirmButton")) << log.Text();
  game->driver.RunFor(1);
  EXPECT_EQ(game->Reads("DialogMessage"), "This raid is over.") << log.Text();
  ASSERT_TRUE(game->Tap("ConfirmButton")) << log.Text();
  game->driver.RunFor(1);
  EXPECT_TRUE(Session::Current().LoggedIn()) << log.Text();
  EXPECT_EQ(Balance("hard_currency"), 100);
}

TEST_F(CoopJourney, ARaidAsksBeforeItSellsRarePiecesUnlessAnotherDeviceCollectsThem) {
  BeginRaid();
  ASSERT_TRUE(SeesDialog("CoopRaid")) << log.Text();
  const auto change = [this](void (*change)(QxCoop_CoopTask & task)) {
    realm.WithPlayers([&](realm::Players& players) {
      change(players.Find(LocalPlayer().KesplayerGukey())->map.coopRegions.at(0).coopTask);
    });
  };
  change([](QxCoop_CoopTask& task) {
    task.raidSegments.at(0).rewards.equipmentRewards = {
        realm::NewEquipment(GameData::Current(), "power_helm", 1, 1, QxEquipment_Rarity::Legendary)};
  });
  for (const char* button : {"speedUpButton", "ConfirmButton", "sellAllBtn", "claimRewardsBtn"}) {
    ASSERT_TRUE(game->Tap(button)) << button << '\n' << log.Text();
    game->driver.RunFor(3);
  }
  ASSERT_TRUE(ScreenDirector::Director().IsDialogActive("BasicDialog")) << log.Text();
  EXPECT_NE(game->Reads("DialogMessage").find("legendary"), std::string::npos);

  change([](QxCoop_CoopTask& task) { task = {}; });
  game->driver.SetFocused(false);
  game->driver.SetFocused(true);  // loads the map again
  EXPECT_TRUE(game->Until([] { return !ScreenDirector::Director().CurrentDialog(); })) << log.Text();
}

TEST_F(CoopJourney, PlayersStayWhenABattleIsRefusedAndNobodyWaitsForThem) {
  CHOOSE_FLOOR(0);
  ASSERT_TRUE(game->Until([this] { return CanConfirm(); })) << log.Text();
  realm.Disturb({.request = &QxCoop_BeginCoopRequest::Class, .reason = "coop_dungeon_err_leader_has_left_desc"});
  ASSERT_TRUE(game->Tap("confirmButton")) << log.Text();
  ASSERT_TRUE(SeesDialog("BasicDialog")) << log.Text();
  EXPECT_EQ(game->Reads("DialogMessage"), "Nobody is waiting there any more. Look for another partner.");
  ASSERT_TRUE(game->Tap("ConfirmButton")) << log.Text();
  game->driver.RunFor(1);
  EXPECT_TRUE(Session::Current().LoggedIn()) << log.Text();
  realm::RawClient mate = realm::PlayerAt(realm, "mate");
  QxMultiplayer_JoinMultiplayerWithLeaderRequest join;
  join.leaderGukey = LocalPlayer().KesplayerGukey();
  EXPECT_FALSE(mate.Ask(join)->success) << "the player's room is closed";
}

TEST_F(CoopJourney, PlayersStayWhenTheListOfAlliesIsRefused) {
  PerformAction("worldmap|coop");
  ASSERT_TRUE(SeesScreen("TempleCoop2vBoss_new")) << log.Text();
  realm.Disturb({.request = &QxCoop_GetAsyncCoopAlliesRequest::Class});
  ASSERT_TRUE(game->Tap("launchAsyncButton")) << log.Text();
  ASSERT_TRUE(SeesDialog("BasicDialog")) << log.Text();
  ASSERT_TRUE(game->Tap("ConfirmButton")) << log.Text();
  game->driver.RunFor(1);
  EXPECT_TRUE(Session::Current().LoggedIn()) << log.Text();
  EXPECT_TRUE(ScreenDirector::Director().IsScreenActive("MissionLaunchCoopAsync"));
  ASSERT_TRUE(game->Tap("allyHeroes")) << log.Text();
  game->driver.RunFor(2);
  EXPECT_TRUE(game->Tap("playerNameTMP")) << "the list is loaded again when the player opens it\n" << log.Text();
}

TEST_F(CoopJourney, ABattleWhoseReplayIsLostIsRefunded) {
  realm.FailReplays(1);
  CHOOSE_FLOOR(0);
  ASSERT_TRUE(game->Until([this] { return CanConfirm(); })) << log.Text();
  ASSERT_TRUE(game->Tap("confirmButton")) << log.Text();
  ASSERT_TRUE(game->SeesDialog()) << log.Text();
  game->driver.RunFor(20);
  EXPECT_EQ(game->Reads("DialogTitleText"), "Too slow");
  ASSERT_TRUE(game->Tap("ConfirmButton")) << log.Text();
  game->driver.RunFor(60);
  EXPECT_FALSE(region->coopTask());
  EXPECT_EQ(Balance("coop_dungeon_energy"), 2);
}

TEST_F(CoopJourney, ANewBattleReplacesOneWithoutAResult) {
  realm.FailReplays(1);
  CHOOSE_FLOOR(0);
  ASSERT_TRUE(game->Until([this] { return CanConfirm(); })) << log.Text();
  ASSERT_TRUE(game->Tap("confirmButton")) << log.Text();
  ASSERT_TRUE(game->SeesDialog()) << log.Text();
  game->driver.RunFor(20);
  ASSERT_TRUE(game->Tap("ConfirmButton")) << log.Text();
  game->driver.RunFor(1);
  PerformAction("worldmap|coop");
  ASSERT_TRUE(SeesScreen("TempleCoop2vBoss_new")) << log.Text();
  ASSERT_TRUE(game->Tap("enterButton")) << log.Text();
  ASSERT_TRUE(SeesScreen("MissionLaunchCoop2VBoss")) << log.Text();
  ASSERT_TRUE(game->Until([this] { return CanConfirm(); })) << "with the same team" << log.Text();
  ASSERT_TRUE(game->Tap("confirmButton")) << log.Text();
  EXPECT_TRUE(SeesDialog("CoopSyncResultsDialog")) << log.Text();
  EXPECT_EQ(Balance("coop_dungeon_energy"), 1);
}

TEST_F(CoopJourney, RewardsAreCollectedOnceAfterALostConnection) {
  CHOOSE_FLOOR(0);
  ASSERT_TRUE(game->Until([this] { return CanConfirm(); })) << log.Text();
  realm.Disturb({.kind = realm::Fault::Kind::HangUp, .request = &QxCoop_EndCoopRequest::Class});
  ASSERT_TRUE(game->Tap("confirmButton")) << log.Text();
  ASSERT_TRUE(SeesDialog("CoopSyncResultsDialog")) << log.Text();
  const std::int64_t gold = Balance("soft_currency");
  ASSERT_TRUE(game->Tap("doneButton")) << log.Text();
  game->driver.RunFor(15);
  ASSERT_TRUE(region->coopTask()) << "not collected yet" << log.Text();
  ScreenDirector::Director().ReplaceRootScreenWithKey("WorldMap");
  game->driver.RunFor(2);
  PerformAction("worldmap|coop");
  ASSERT_TRUE(SeesDialog("CoopSyncResultsDialog")) << log.Text();
  ASSERT_TRUE(game->Tap("doneButton")) << log.Text();
  ASSERT_TRUE(game->Until([this] { return !region->coopTask(); })) << log.Text();
  EXPECT_GT(Balance("soft_currency"), gold);
}

TEST_F(CoopJourney, ARoomWaitsBrieflyForALostConnection) {
  realm.DelayWeb("/launch/", 10);  // each attempt to come back takes longer
  CHOOSE_FLOOR(0);
  ASSERT_TRUE(game->Until([this] { return CanConfirm(); })) << log.Text();
  realm.Disturb(realm::Fault::Parse("hangup:QxLogin_LoginPlayerRequest:3"));
  realm.HangUp();
  ASSERT_TRUE(game->SeesDialog()) << log.Text();
  game->driver.RunFor(1);
  EXPECT_EQ(game->Reads("DialogMessage"), "You have lost your place. Look for a partner again.");
  ASSERT_TRUE(game->Tap("ConfirmButton")) << log.Text();
  ASSERT_TRUE(SeesScreen("TempleCoop2vBoss_new")) << log.Text();

  ASSERT_TRUE(game->Tap("enterButton")) << log.Text();
  ASSERT_TRUE(SeesScreen("MissionLaunchCoop2VBoss")) << log.Text();
  ChooseTeam();
  ASSERT_TRUE(game->Until([this] { return CanConfirm(); })) << log.Text();
  realm.HangUp();
  EXPECT_TRUE(game->Until([this] {
    const ScreenDirector& director = ScreenDirector::Director();
    if (director.IsScreenActive("MissionLaunchCoop2VBoss") && CanConfirm()) game->Tap("confirmButton");
    return director.IsDialogActive("CoopSyncResultsDialog");
  })) << log.Text();
}

TEST_F(CoopJourney, FloorsCannotBeEnteredDuringMaintenance) {
  realm.EditLaunch([](JsonObject& reply) {
    reply.GetObject("clientvars").Put("asyncCoopEnabled", false);
    reply.GetObject("clientvars").Put("syncCoopMaintenance", true);
  });
  Play();
  PerformAction("worldmap|coop");
  ASSERT_TRUE(SeesScreen("TempleCoop2vBoss")) << log.Text();
  ASSERT_TRUE(engine::Touch::ClickOn(*game->Front().Find("floor1")->Find("button"))) << log.Text();
  EXPECT_TRUE(SeesDialog("BasicDialogClose")) << log.Text();
  EXPECT_FALSE(ScreenDirector::Director().IsScreenActive("MissionLaunchCoop2VBoss"));
}

TEST_F(CoopJourney, TestersCanFightAlone) {
  ScreenDirector::Director().PushScreenWithKey("Debug");
  ASSERT_TRUE(SeesScreen("Debug")) << log.Text();
  ASSERT_TRUE(game->Tap("other"));
  ChooseOption(*game, "Test Coop", "6");
  ASSERT_TRUE(game->SeesDialog());
  EXPECT_EQ(game->Reads("DialogMessage"), "Enter a floor level to test, between 1 and 5");
  ScreenDirector::Director().PopAllDialogs();
  game->driver.RunFor(1);
  ChooseOption(*game, "Test Coop", "1");
  EXPECT_TRUE(SeesDialog("CoopSyncResultsDialog")) << log.Text();

  ScreenDirector::Director().PopAllDialogs();
  game->driver.RunFor(1);
  ChooseOption(*game, "Clear Coop Regions");
  ASSERT_TRUE(game->Until([this] { return region->GetHighestPlayableNodeIndex() == 0; })) << log.Text();
  EXPECT_FALSE(region->coopTask());
}

TEST(CoopIsland, OpensWithTheStoryAndLeadsToAGuild) {
  const LogLines log;
  Random::Seed(1);
  realm::Realm realm{{.content = Game::Content(), .newPlayer = R"({"currencies": {"energy": 10},
    "storyRegions": [{"key": "story_2", "highestNode": 8, "completedDifficulties": ["story_diff01"]},
                     {"key": "story_3", "highestNode": 7}],
    "heroes": [
      {"key": "mossback_nature", "stars": 6, "level": 60}, {"key": "reedbow_nature", "stars": 6, "level": 60},
      {"key": "stoker_dark", "stars": 6, "level": 60}, {"key": "knight_fire", "stars": 5, "level": 50},
      {"key": "knight_light", "stars": 5, "level": 50}]})"}};
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  game.driver.RunFor(1);
  const bool vaultIsOpen = !LocalPlayer().Get<WorldMap>().GetHeroVaultRegions().empty();
  EXPECT_EQ(game.Front().Find("HeroVault")->ActiveInTree(), vaultIsOpen) << "its keys are shown only while it is open";
  const auto goTo = [&game](const char* place) {
    EventManager::Fire(CameraMoveToMessage(WorldPlane::PositionOf(*WorldMapBoard::Kept().Get()->Find(place)), 0.2f));
    game.driver.RunFor(1);
  };
  goTo("coopController");
  engine::SceneObject& island = *WorldMapBoard::Kept().Get()->Find("coopController");
  ASSERT_TRUE(engine::Touch::ClickOn(*island.Find("riftOff"))) << log.Text();
  ASSERT_TRUE(game.SeesDialog()) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("close")) << log.Text();
  game.driver.RunFor(1);

  goTo("story_3");
  const auto screen = std::make_shared<BriefScreen>();
  BattleHost::SetCurrent(screen);
  ASSERT_TRUE(game.TapOnMap("story_3")) << log.Text();
  game.driver.RunFor(1);
  engine::Button* last = nullptr;
  game.Front().ForEachInChildren<engine::Button>([&last](engine::Button& button) {
    if (button.Object().Name() == "battleButton" && button.Object().ActiveInTree()) last = &button;
  });
  ASSERT_TRUE(last && engine::Touch::ClickOn(last->Object())) << log.Text();
  ASSERT_TRUE(SendTeam(game)) << log.Text();
  ASSERT_TRUE(PlayToTheEnd(game, *screen)) << log.Text();
  BattleHost::SetCurrent(nullptr);
  const auto shows = [&game](const char* title) {
    engine::SceneObject* text = game.Front().Find("titleText");
    return text && text->Get<engine::Text>()->GetText() == title;
  };
  ASSERT_TRUE(game.Until([&] { return shows("Now open: Two-Man Tunnel!"); })) << log.Text();
  game.driver.RunFor(10);  // the story opens other places, too
  goTo("coopController");
  ASSERT_TRUE(game.TapOnMap("coopController")) << log.Text();
  ASSERT_TRUE(game.SeesDialog()) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
  EXPECT_TRUE(game.Until([] { return ScreenDirector::Director().IsDialogActive("GuildSearch"); })) << log.Text();
}

/// The player's five strongest heroes for this dungeon fight beside a mate's.
TEST(CoopBalance, FirstFloorsCanBeWonAndTheFifthIsTooHard) {
  const LogLines log;
  std::ifstream file("realm/players/experienced.json");
  const std::string player{std::istreambuf_iterator<char>(file), {}};
  realm::Realm realm{{.content = Game::Content(), .newPlayer = player}};
  Game game{realm.LaunchRoot()};
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  const auto mate = realm.WithPlayers([](realm::Players& players) {
    realm::Player& mate = *players.Inhabitants()[1];
    QxMultiplayer_Team team;
    team.ownerGukey = mate.id;
    for (const auto& hero : mate.heroes) team.heroes.push_back(mate.Shown(hero));
    return team;
  });
  const auto region = LocalPlayer().Get<WorldMap>().GetCoopRegions().at(0);
  std::vector<std::shared_ptr<Character>> heroes = LocalPlayer().getAllHeroes();
  CoopHeroFilter()->filter(heroes);
  std::erase_if(heroes, [](const auto& hero) { return !hero->IsUsableInCombat(); });
  std::ranges::sort(heroes, std::greater(), [](const auto& hero) { return hero->GetPowerScore(); });
  constexpr int battles = 20;
  std::vector<int> won;
  for (const auto& node : region->NodesData()) {
    won.push_back(0);
    for (int seed = 0; seed < battles; ++seed) {
      Random::Seed(static_cast<std::uint64_t>(seed));
      MissionParams params{.teams = {mate}, .regionID = region->regionID, .nodeKey = node->nodeKey};
      params.missionFilename = node->missionFileName;
      params.missionXMLString = std::string(Definitions::LoadString(node->missionFileName).Text());
      params.missionType = MissionType::Coop2VBoss;
      for (std::size_t i = 0; i < 5; ++i) params.characterIDs.push_back(heroes.at(i)->uniqueID);
      std::optional<QxMission_MissionResult> result;
      SimulationOptions options;
      options.resultCallback = [&](const QxMission_MissionResultInfo& info) { result = info.result; };
      Services::Get<MissionManager>().SimulateCombat(params, std::move(options));
      ASSERT_TRUE(game.Until([&] { return result.has_value(); }));
      won.back() += *result == QxMission_MissionResult::Victory;
    }
  }
  for (int floor : {0, 1, 2}) EXPECT_GT(won.at(static_cast<std::size_t>(floor)), battles / 2);
  EXPECT_LT(won.at(4), battles / 2);
}

}  // namespace
}  // namespace corvane
