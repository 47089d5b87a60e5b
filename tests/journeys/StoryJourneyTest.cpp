#include "account/ClientAccountData.h"
#include "engine/files/TemporaryFolder.h"
#include "features/worldmap/regions/StoryRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Random.h"
#include "journeys/Battles.h"
#include "realm/Realm.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

TEST(StoryJourney, APlayerWinsTheFirstNodeAndFindsTheNextOneOpen) {
  const LogLines log;
  Random::Seed(1);
  realm::Realm realm{{.content = Game::Content()}};
  const engine::TemporaryFolder device;
  {
    Game game(realm.LaunchRoot(), device.Path());
    ASSERT_TRUE(game.SeesMap()) << log.Text();
    const auto screen = std::make_shared<BriefScreen>();
    BattleHost::SetCurrent(screen);
    game.driver.RunFor(1);
    ASSERT_TRUE(game.TapOnMap("story_1")) << log.Text();
    game.driver.RunFor(1);
    EXPECT_EQ(game.Front().Find("storyRegionView")->Find("title")->Get<engine::Text>()->GetText(), "Emberquay");
    ASSERT_TRUE(game.Tap("battleButton")) << log.Text();
    ASSERT_TRUE(SendTeam(game)) << log.Text();
    const auto results = PlayToTheEnd(game, *screen);
    ASSERT_TRUE(results) << log.Text();
    EXPECT_TRUE(results->isFirstComplete);
    EXPECT_EQ(LocalPlayer().currency.getCurrency("energy"), 56);
    EXPECT_EQ(ScreenDirector::Director().CurrentScreen()->ScreenKey(), "WorldMap") << "the launch screen has gone";
    BattleHost::SetCurrent(nullptr);
  }
  Game game(realm.LaunchRoot(), device.Path());
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  const auto region = LocalPlayer().Get<WorldMap>().GetStoryRegionForKey("story_1");
  ASSERT_TRUE(region);
  EXPECT_TRUE(region->IsNodeUnlocked("story_diff01", 2));
  EXPECT_FALSE(region->IsNodeUnlocked("story_diff01", 3));
}

}  // namespace
}  // namespace corvane
