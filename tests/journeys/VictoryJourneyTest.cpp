#include "account/ClientAccountData.h"
#include "battle/flow/MissionManager.h"
#include "battle/flow/events.h"
#include "foundation/Random.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

// The whole way on the screen: a node, its battle, and what it brought.
TEST(VictoryJourney, ABattleEndsWithItsRewards) {
  const LogLines log;
  Random::Seed(1);
  realm::Realm realm{{.content = Game::Content()}};
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesHeroes()) << log.Text();
  game.driver.RunFor(3);
  ASSERT_TRUE(game.Tap("HudStory")) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("battleButton")) << log.Text();
  game.driver.RunFor(1);
  for (const char* hero : {"-0", "-1", "-2", "-3", "-4"})
    EXPECT_TRUE(game.Tap((std::string("CharacterChooserScrollViewContentCell") + hero).c_str())) << log.Text();
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("confirmButton")) << log.Text();

  ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsScreenActive("Combat"); })) << log.Text();
  ASSERT_TRUE(game.Tap("autoplayButton")) << log.Text();
  EXPECT_EQ(Services::Get<MissionManager>().currentVisibleInstance()->autoPlayState, AutoplayState::Active);
  const auto dialogShows = [](const char* key) {
    return [key] { return ScreenDirector::Director().IsDialogActive(key); };
  };
  ASSERT_TRUE(game.Until(dialogShows("RewardDialog"))) << log.Text();
  game.driver.RunFor(1);
  EXPECT_EQ(game.Reads("missionResultText"), "Victory");
  ASSERT_TRUE(game.Tap("continuePromptText")) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("confirm")) << log.Text();
  ASSERT_TRUE(game.Until([] { return !ScreenDirector::Director().IsScreenActive("Combat"); })) << log.Text();
  game.driver.RunFor(3);
  EXPECT_FALSE(Services::Get<MissionManager>().currentVisibleInstance());
}

}  // namespace
}  // namespace corvane
