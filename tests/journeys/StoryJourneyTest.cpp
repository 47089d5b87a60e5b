#include "account/ClientAccountData.h"
#include "engine/files/TemporaryFolder.h"
#include "features/worldmap/regions/StoryRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Random.h"
#include "journeys/Battles.h"
#include "realm/Realm.h"
#include "support/LogLines.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenDialogController.h"

namespace corvane {
namespace {

TEST(StoryJourney, WinningTheFirstNodeOpensTheNext) {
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

TEST(StoryJourney, WinningAnIslandShowsWhatItOpensAndTheNextQuest) {
  const LogLines log;
  Random::Seed(1);
  realm::Realm realm{{.content = Game::Content(), .newPlayer = R"({
      "heroes": [{"key": "knight_fire", "stars": 6, "level": 60}, {"key": "reedbow_nature", "stars": 6, "level": 60},
                 {"key": "stoker_dark", "stars": 6, "level": 60}, {"key": "knight_light", "stars": 6, "level": 60},
                 {"key": "pistoleer_fire", "stars": 6, "level": 60}],
      "storyRegions": [{"key": "story_1", "highestNode": 8, "completedDifficulties": ["story_diff01"]},
                       {"key": "story_2", "highestNode": 7}],
      "currencies": {"energy": 60},
      "quests": {"rewarded": ["intro_battle_1", "intro_battle_2", "first_steps", "harbour_master"]}})"}};
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.TapOnMap("story_2")) << log.Text();
  game.driver.RunFor(1);
  auto& battles = *game.Front().Find("storyRegionView")->Find("scrollView")->Get<ScrollViewContentController>();
  EXPECT_GT(battles.FirstShownIndex(), 0) << "the next battle is shown at once";
  battles.ScrollToIndex(0);
  game.driver.SetFocused(false);
  game.driver.SetFocused(true);
  game.driver.RunFor(1);
  EXPECT_EQ(battles.FirstShownIndex(), 0) << "an update of the map must not move the list";
  battles.ScrollToIndex(7);
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("StoryNodeCell-7/battleButton")) << log.Text();
  ASSERT_TRUE(SendTeam(game)) << log.Text();
  ASSERT_TRUE(game.Until([&] { return game.Front().Find("autoplayButton"); })) << log.Text();
  game.driver.RunFor(8);  // until the figures have run in
  ASSERT_TRUE(game.Tap("autoplayButton")) << log.Text();
  ASSERT_TRUE(game.SeesDialog("RewardDialog")) << log.Text();

  std::vector<std::string> told;
  const auto next = [&] { return !told.empty() && told.back() == "Ring the Bell"; };
  for (int i = 0; i < 100 && !next(); ++i) {
    game.driver.RunFor(0.5);
    ScreenDialogController* dialog = ScreenDirector::Director().CurrentDialog();
    if (!dialog || game.Tap("continuePromptText") || game.Tap("confirm")) continue;
    const engine::SceneObject* title = game.Front().Find("titleText");
    const std::string text = title ? title->Get<engine::Text>()->GetText() : "";
    if (!text.empty() && (told.empty() || told.back() != text)) told.push_back(text);
    if (dialog->ScreenKey() == "MapUnlockDialog") continue;
    const engine::SceneObject* reward = game.Front().Find("claimRewardsButton");
    if (!reward || !reward->ActiveInTree())
      dialog->DialogDidCancel();
    else
      game.Tap("claimRewardsButton");  // does nothing until the dialog has opened completely
  }
  // Between the quests, the mine and the hero rift open.
  ASSERT_EQ(told.size(), 4u) << log.Text();
  EXPECT_EQ(told[0], "Green Thumbs");
  for (const std::size_t place : {1u, 2u}) EXPECT_TRUE(told[place].starts_with("Now open: ")) << told[place];
  EXPECT_EQ(told[3], "Ring the Bell");
}

TEST(StoryJourney, DevelopersSkipAnIsland) {
  const LogLines log;
  realm::Realm realm{
      {.content = Game::Content(), .newPlayer = R"({"developer": true, "heroes": [{"key": "knight_fire"}],
      "quests": {"rewarded": ["intro_battle_1", "intro_battle_2", "first_steps"]}})"}};
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.TapOnMap("story_1")) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("skip")) << log.Text();
  const auto& map = LocalPlayer().Get<WorldMap>();
  ASSERT_TRUE(game.Until([&] { return map.GetStoryRegionForKey("story_2") != nullptr; })) << log.Text();
  EXPECT_TRUE(map.GetStoryRegionForKey("story_1")->HasCompleted("story_diff03"));
}

}  // namespace
}  // namespace corvane
