/*
 * Opens the loading screen with a known picture, with no name and with an unknown name, and checks
 * that a hero and a tip appear each time without an error in the log.
 */
#include "features/launch/TipsAndSplashLoadScreenController.h"

#include "gamedata/GameData.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

TEST(TipsAndSplash, LoadingABattleShowsAHeroAndATip) {
  const LogLines log;
  const realm::Realm realm({.content = Game::Content()});
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesHeroes());
  const std::string known = "loading_stoker_fire";
  for (const std::string& wanted : {known, std::string(), std::string("no such picture")}) {
    SCOPED_TRACE(wanted);
    int finished = 0;
    ScreenDirector::Director().PushScreenWithKey("LoadScreen", [&](TipsAndSplashLoadScreenController& screen) {
      screen.SetIsReadyToLoad(false);
      screen.InitWithAssetNamed(LoadingDestination::Mission, wanted, [&] { ++finished; });
      screen.SetLoadingTipText();
    });
    // The callback is counted, so a second call before this check would fail the test too.
    ASSERT_TRUE(game.Until([&] { return finished == 1; }));
    const std::string name = game.Reads("HeroName");
    EXPECT_FALSE(name.empty());
    // Only the known picture fixes the hero; for the other two names, whichever hero is shown just
    // needs a name.
    if (wanted == known) {
      EXPECT_EQ(name, "Brunna Coalsong");
    }
    EXPECT_FALSE(game.Reads("LoadingDescriptionText").empty());
    EXPECT_FALSE(game.Front().Find("emblem")->ActiveInTree());
    ScreenDirector::Director().PopScreen();
  }
  EXPECT_FALSE(log.Contain("Error ")) << log.Text();
}

}  // namespace
}  // namespace corvane
