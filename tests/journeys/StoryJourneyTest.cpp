#include "account/ClientAccountData.h"
#include "battle/flow/BriefStage.h"
#include "battle/flow/MissionManager.h"
#include "battle/flow/events.h"
#include "battle/units/Character.h"
#include "battleview/stage/MissionLoadingScreen.h"
#include "engine/files/TemporaryFolder.h"
#include "features/worldmap/regions/StoryRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Random.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

/// Plays the battle that is shown until the server has answered its result.
std::optional<QxMission_MissionResultsResponse> PlayToTheEnd(Game& game, BriefScreen& screen) {
  std::optional<QxMission_MissionResultsResponse> results;
  const auto subscription =
      EventManager::Listen<MissionCompleteEvent>([&](const auto& event) { results = event.results; });
  auto& battles = Services::Get<MissionManager>();
  if (!game.Until([&] { return battles.currentVisibleInstance() != nullptr; })) return {};
  const auto battle = battles.currentVisibleInstance();
  battle->autoPlayState = AutoplayState::Active;
  for (int i = 0; i < 3000 && !results; ++i) {
    game.driver.RunFor(1 / 30.0);
    screen.stage->ShowAll(*battle);
  }
  EventManager::Fire(ShutdownMissionEvent(battle->missionInfo));
  MissionLoadingScreen::Cancel();
  return results;
}

TEST(StoryJourney, APlayerWinsTheFirstNodeAndFindsTheNextOneOpen) {
  const LogLines log;
  Random::Seed(1);
  realm::Realm realm{{.content = Game::Content()}};
  const engine::TemporaryFolder device;
  {
    Game game(realm.LaunchRoot(), device.Path());
    ASSERT_TRUE(game.SeesHeroes()) << log.Text();
    const auto screen = std::make_shared<BriefScreen>();
    BattleHost::SetCurrent(screen);
    game.driver.RunFor(3);  // the buttons at the edge come a moment later
    ASSERT_TRUE(game.Tap("HudStory")) << log.Text();
    game.driver.RunFor(1);
    EXPECT_EQ(game.Reads("title"), "Emberquay");
    ASSERT_TRUE(game.Tap("battleButton")) << log.Text();
    game.driver.RunFor(1);
    for (const char* hero : {"-0", "-1", "-2", "-3", "-4"})
      EXPECT_TRUE(game.Tap((std::string("CharacterChooserScrollViewContentCell") + hero).c_str())) << log.Text();
    game.driver.RunFor(0.5);
    ASSERT_TRUE(game.Tap("confirmButton")) << log.Text();
    const auto results = PlayToTheEnd(game, *screen);
    ASSERT_TRUE(results) << log.Text();
    EXPECT_TRUE(results->isFirstComplete);
    EXPECT_EQ(LocalPlayer().currency.getCurrency("energy"), 56);
    EXPECT_TRUE(ScreenDirector::Director().IsScreenActive("Story")) << "the launch screen has gone";
    BattleHost::SetCurrent(nullptr);
  }
  Game game(realm.LaunchRoot(), device.Path());
  ASSERT_TRUE(game.SeesHeroes()) << log.Text();
  const auto region = LocalPlayer().Get<WorldMap>().GetStoryRegionForKey("story_1");
  ASSERT_TRUE(region);
  EXPECT_TRUE(region->IsNodeUnlocked("story_diff01", 2));
  EXPECT_FALSE(region->IsNodeUnlocked("story_diff01", 3));
}

}  // namespace
}  // namespace corvane
