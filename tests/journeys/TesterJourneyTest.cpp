#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "engine/ui/InputField.h"
#include "features/pathoftheancients/PathOfTheAncientsData.h"
#include "features/worldmap/regions/StoryRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "gamedata/GameData.h"
#include "journeys/Game.h"
#include "net/ClientTime.h"
#include "realm/Realm.h"
#include "support/LogLines.h"
#include "ui/lists/ScrollViewContentController.h"

namespace corvane {
namespace {

struct TesterJourney : testing::Test {
  void SetUp() override {
    ASSERT_TRUE(game.SeesMap()) << log.Text();
    ScreenDirector::Director().PushDialogWithKey("Profile");
    ASSERT_TRUE(game.SeesDialog());
    game.driver.RunFor(0.5);
    ASSERT_TRUE(game.Tap("accountTab"));
    game.driver.RunFor(0.5);
    ASSERT_TRUE(game.Tap("debugButton"));
    ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsScreenActive("Debug"); })) << log.Text();
    game.driver.RunFor(0.5);
  }

  /// Taps on the option with that title.
  void Choose(std::string_view title, const std::string& typed = {}) {
    ScreenDirector::Director().PopAllDialogs();
    game.driver.RunFor(0.5);
    engine::SceneObject& screen = game.Front();
    screen.Find("InputField")->Get<engine::InputField>()->SetText(typed);
    for (ScrollViewContentCell* cell : screen.Find("scrollView")->Get<ScrollViewContentController>()->GetCells())
      if (cell->Object().Find("DebugOptionText")->Get<engine::Text>()->GetText() == title)
        return cell->OnContentCellSelected();
    ADD_FAILURE() << "There is no option " << title;
  }
  /// The same, and what the game says to it.
  std::string Do(std::string_view title, const std::string& typed = {}) {
    Choose(title, typed);
    return game.SeesDialog() ? game.Reads("DialogMessage") : "nothing";
  }

  const LogLines log;
  realm::Realm realm{{.content = Game::Content()}};
  Game game{realm.LaunchRoot()};
};

TEST_F(TesterJourney, GivesAHeroAndOpensAllStories) {
  EXPECT_EQ(Do("Unlock All Stories"), "All Story Regions Unlocked");
  const WorldMap& map = LocalPlayer().Get<WorldMap>();
  for (const Row row : GameData::Current().storyRegionData)
    EXPECT_TRUE(map.HasStoryNodeUnlocked(row.Key(), 0)) << row.Key();
  EXPECT_EQ(Do("Unlock All Stories", "lock"), "All Story Regions Locked");
  EXPECT_EQ(map.ActiveStoryRegions().size(), 1u);

  ScreenDirector::Director().PopAllDialogs();
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("items"));
  game.driver.RunFor(0.5);
  const std::size_t before = LocalPlayer().getAllHeroes().size();
  EXPECT_EQ(Do("Award a Hero", "knight_fire_a 6 60 r2"),
            "Awarded knight_fire_a: 6* lvl60 rank2 max:True artifact:False x1");
  const auto heroes = LocalPlayer().getAllHeroes();
  ASSERT_EQ(heroes.size(), before + 1);
  const auto strongest = std::ranges::max(heroes, {}, [](const auto& hero) { return hero->Stars; });
  EXPECT_EQ(strongest->Stars, 6);
  EXPECT_EQ(strongest->Level(), 60);

  const struct {
    const char *option, *typed, *says;
  } cases[] = {
      {"Award a Hero", "knight_fire 3 40", "Don't think you want to make a 3* lvl40 character.."},
      {"Award a Hero", "knight_fire 6 60 x3",
       "If it worked, you should have been\nAwarded knight_fire: 6* lvl60 rank1 max:False artifact:False x3"},
      {"Add Currency", "7 pvpblades", "You were awarded 7 currency."},
      {"Add Currency", "7 nonsense", "There is no currency \"nonsense\"."},
      {"Grant Jewel", "powerFlat", "You got some test jewels to play with."},
      {"Grant Equipment Item", "power_helm 9", "You got some test equipment to play with."},
      {"award items", "inkwitch_artifact", "You were awarded items inkwitch_artifact"},
      {"award items", "nonsense", "You were not awarded items nonsense"},
  };
  for (const auto& [option, typed, says] : cases) EXPECT_EQ(Do(option, typed), says) << option << ' ' << typed;
  EXPECT_EQ(LocalPlayer().currency.getCurrency("pvpblades"), 7);
}

TEST_F(TesterJourney, GoesFarOnThePathOfTheAncients) {
  EXPECT_EQ(Do("reset pota"), "open pota screen first to load data");
  EXPECT_EQ(Do("Set POTA progress", "pota_lantern phase9 survival"), "Something went wrong");
  EXPECT_EQ(Do("Set POTA progress", "pota_lantern phase6 survival"), "That should have worked");
  const auto& path = LocalPlayer().Get<PathOfTheAncientsData>();
  EXPECT_EQ(path.GetCurrentPhaseID(), "phase6");
  Choose("reset pota");
  ASSERT_TRUE(game.SeesDialog());
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("ConfirmButton"));
  EXPECT_TRUE(game.Until([&] { return path.GetCurrentPhaseID() == "phase1"; })) << log.Text();
}

TEST_F(TesterJourney, MovesTheTimeByADay) {
  ASSERT_TRUE(game.Tap("items"));
  EXPECT_EQ(Do("Add Energy", "-30"), "You were awarded -30 energy.");
  EXPECT_EQ(LocalPlayer().currency.getCurrency("energy"), 30);
  ScreenDirector::Director().PopAllDialogs();
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("other"));
  EXPECT_EQ(Do("Set time offset", "1:60"), "A number of days, or [-][days.]hours:minutes[:seconds]");
  const DateTime before = ClientTime::CurrentTime();
  EXPECT_EQ(Do("Set time offset", "1"), "Set time offset success");
  EXPECT_TRUE(game.Until([&] { return (ClientTime::CurrentTime() - before).TotalHours() > 23.9; }));
  EXPECT_EQ(ClientTime::DEBUG_GetOffsetSeconds(), 86400);
  EXPECT_TRUE(game.Until([] { return LocalPlayer().currency.getCurrency("energy") == 60; }));
}

TEST_F(TesterJourney, WhoStartsAnewHasWhatEverybodyBeginsWith) {
  Choose("Level Up Account", "3");
  EXPECT_TRUE(game.Until([] { return LocalPlayer().AccountLevel() == 4; }));
  EXPECT_EQ(Do("Reset Account"), "Are you sure you want to clear all progress and reset your account?") << log.Text();
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("ConfirmButton"));
  ASSERT_TRUE(game.Until([] { return !ScreenDirector::Director().IsScreenActive("Debug"); })) << log.Text();
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  EXPECT_EQ(LocalPlayer().AccountLevel(), 1);
}

}  // namespace
}  // namespace corvane
