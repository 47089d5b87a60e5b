/*
 * Follows a timed reward from its countdown through a refused request to its collection. Whether
 * it is ready is read from the game's screen, while the energy is read from the realm, so a gain
 * shown only by the client would not pass.
 */
#include "account/ClientAccountData.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

TEST(TimedRewardJourney, ARewardCountsDownAndIsCollectedOnce) {
  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = R"({"heroes": [{"key": "knight_fire"}]})"}};
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  const auto energy = [&] {
    return realm.WithPlayers(
        [](realm::Players& players) { return players.Find(LocalPlayer().KesplayerGukey())->Balance("energy"); });
  };
  const auto isReady = [&] {
    // The object may be absent from the screen in front, which counts as not ready.
    const engine::SceneObject* shine = game.Front().Find("shine");
    return shine && shine->ActiveInTree();
  };
  game.driver.RunFor(5);
  EXPECT_FALSE(isReady());
  ASSERT_TRUE(game.Until(isReady)) << log.Text();
  // The fault meets the first request only: the reward must stay ready after the refusal, and the
  // second tap collects it.
  realm.Disturb(realm::Fault::Parse("refuse=timedrewards_sync_error:QxTimedRewards_CollectRewardRequest"));
  ASSERT_TRUE(game.Tap("collectButton"));
  ASSERT_TRUE(game.SeesDialog("BasicDialog")) << log.Text();
  EXPECT_EQ(game.Reads("DialogTitleText"), "That did not work");
  ASSERT_TRUE(game.Tap("ConfirmButton")) << "the player stays";
  game.driver.RunFor(1);
  ASSERT_TRUE(isReady()) << log.Text();
  const std::int64_t before = energy();
  ASSERT_TRUE(game.Tap("collectButton"));
  EXPECT_TRUE(game.Until([&] { return energy() >= before + 10; })) << log.Text();
  game.driver.RunFor(3);
  EXPECT_FALSE(isReady());
}

}  // namespace
}  // namespace corvane
