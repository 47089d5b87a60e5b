#include "features/worldmap/board/RiftUnlockController.h"
#include "features/worldmap/board/WorldMapBoard.h"
#include "features/worldmap/regions/MineRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/story/events.h"
#include "foundation/Clock.h"
#include "foundation/Random.h"
#include "journeys/Battles.h"
#include "realm/Realm.h"
#include "realm/answers/Regions.h"
#include "support/LogLines.h"
#include "ui/screens/KeptBoard.h"

namespace corvane {
namespace {

using enum QxWorldMap_ServerMineNodeState;

/// A player whose story has reached the mine, and who takes it.
class MineJourney : public testing::Test {
 protected:
  void SetUp() override {
    Random::Seed(1);
    game.emplace(realm.LaunchRoot());
    ASSERT_TRUE(game->SeesMap()) << log.Text();
    BattleHost::SetCurrent(screen);
    game->driver.RunFor(2);
    TapOnMine();
    ASSERT_TRUE(SendTeam(*game)) << log.Text();
    ASSERT_TRUE(PlayToTheEnd(*game, *screen)) << log.Text();
    ASSERT_TRUE(game->Until([&] { return Node().mineState == MineNodeStateOwnedByPlayer; })) << log.Text();
  }
  void TearDown() override { BattleHost::SetCurrent(nullptr); }

  static MineNode& Node() { return *LocalPlayer().Get<WorldMap>().GetMineRegion()->mineNode(); }
  static std::int64_t Gems() { return LocalPlayer().currency.getCurrency("hard_currency"); }
  void TapOnMine() {
    const auto* board = WorldMapBoard::Kept().Get<WorldMapBoard>();
    ASSERT_TRUE(board && board->mineRegionController) << log.Text();
    board->mineRegionController->OnClick();
  }
  void Pass(double minutes) {
    Clock::Skip(TimeSpan::FromMinutes(minutes));
    game->driver.RunFor(2);
  }

  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = FarPlayer()}};
  std::optional<Game> game;
  const std::shared_ptr<BriefScreen> screen = std::make_shared<BriefScreen>();
};

TEST_F(MineJourney, ThePlayerKeepsTheYieldWhenARivalTakesTheMine) {
  TapOnMine();
  ASSERT_TRUE(game->SeesScreen("MissionLaunch")) << log.Text();
  Pass(250);
  ASSERT_TRUE(game->Until([&] { return Node().mineState == MineNodeStateOwnedByEnemy; })) << log.Text();
  ASSERT_TRUE(SendTeam(*game) && game->SeesDialog()) << log.Text();
  EXPECT_EQ(game->Reads("DialogMessage"), "Another captain has taken your mine.");
  game->driver.RunFor(1);
  ASSERT_TRUE(game->Tap("ConfirmButton")) << log.Text();
  game->driver.RunFor(1);
  ASSERT_TRUE(game->Tap("backButton") && game->SeesMap()) << log.Text();
  game->driver.RunFor(1);
  const auto before = Gems();
  TapOnMine();
  ASSERT_TRUE(game->Until([&] { return Gems() > before; })) << log.Text();

  Node().missionFileName = "mission_story_1_1";  // the server can name another mission than the table of node types
  ScreenDirector::Director().PopAllDialogs();
  game->driver.RunFor(1);
  TapOnMine();
  ASSERT_TRUE(game->SeesScreen("MissionLaunch")) << log.Text();
  game->driver.RunFor(1);
  EXPECT_TRUE(game->Front().Find("enemy2")->ActiveInTree());
  EXPECT_FALSE(game->Front().Find("enemy3")->ActiveInTree()) << "the table's mission has four enemies";
}

TEST_F(MineJourney, DefendersKeepTheMine) {
  TapOnMine();
  realm.Disturb(realm::Fault::Parse("hangup=done:QxWorldMap_UpdateMineDefendersRequest"));
  ASSERT_TRUE(SendTeam(*game)) << log.Text();
  ASSERT_TRUE(game->Until([&] { return Node().HasOccupiedItems(); })) << log.Text();
  EXPECT_EQ(Node().defenderIDs.size(), 6u) << "five heroes and their airship";
  EXPECT_TRUE(game->SeesMap()) << "the defenders were chosen, although the answer was lost";
  Pass(250);
  EXPECT_EQ(Node().mineState, MineNodeStateOwnedByPlayer);
}

TEST_F(MineJourney, DefendersWhoComeTooLateAreFree) {
  TapOnMine();
  realm.WithPlayers([](realm::Players& players) {
    auto& mine = players.Find(LocalPlayer().KesplayerGukey())->Of<realm::Mine>();
    mine.attack = realm::Now();
    mine.node.nodeLevel = 60;  // too strong for the defenders
  });
  realm.Disturb(realm::Fault::Parse("delay=2:QxWorldMap_UpdateMineDefendersRequest"));
  ASSERT_TRUE(SendTeam(*game)) << log.Text();
  ASSERT_TRUE(game->Until([&] { return Node().mineState == MineNodeStateOwnedByEnemy; })) << log.Text();
  const auto isAnswered = [] { return ScreenDirector::Director().CurrentScreen()->ScreenKey() == "WorldMap"; };
  ASSERT_FALSE(isAnswered());
  ASSERT_TRUE(game->Until(isAnswered)) << log.Text();
  EXPECT_FALSE(Node().HasOccupiedItems());
}

TEST_F(MineJourney, TheAirshipLeadsToTheYieldOfAClosedMine) {
  TapOnMine();
  ASSERT_TRUE(SendTeam(*game)) << log.Text();
  ASSERT_TRUE(game->Until([&] { return Node().HasOccupiedItems(); })) << log.Text();
  game->driver.RunFor(2);
  EventManager::Fire(ShowStoryRegionViewMessage("story_1"));
  ScreenDirector::Director().PushDialogWithKey("OutOfAirships");
  ASSERT_TRUE(game->SeesDialog("OutOfAirships")) << log.Text();
  ASSERT_TRUE(game->Tap("viewBut")) << log.Text();
  EXPECT_TRUE(game->SeesDialog("MapUnlockDialog")) << log.Text();
  engine::SceneObject& map = ScreenDirector::Director().CurrentScreen()->Object();
  EXPECT_FALSE(map.Find("storyRegionView")->ActiveInTree()) << "it would hide the mine";
  Pass(20 * 60);
  ScreenDirector::Director().PopAllDialogs();
  game->driver.RunFor(2);
  const auto before = Gems();
  ScreenDirector::Director().PushDialogWithKey("OutOfAirships");
  game->driver.RunFor(2);
  ASSERT_TRUE(game->Tap("completeBut")) << log.Text();
  EXPECT_TRUE(game->Until([&] { return Gems() > before; })) << log.Text();
  game->driver.RunFor(1);
  ScreenDirector::Director().PopAllDialogs();
  TapOnMine();
  EXPECT_TRUE(game->SeesDialog()) << "nothing is left to do until the next mine opens";
}

}  // namespace
}  // namespace corvane
