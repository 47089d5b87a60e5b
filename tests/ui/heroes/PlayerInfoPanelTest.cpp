/*
 * Checks that a panel asked for two players in a row ignores the late answer for the first, using
 * a test login and server responses supplied by hand.
 */
#include "ui/heroes/PlayerInfoPanel.h"

#include "account/GlobalDataCache.h"
#include "account/ServerTest.h"
#include "engine/Templates.h"

namespace corvane {
namespace {

using PlayerInfoPanelTest = ServerTest;

TEST_F(PlayerInfoPanelTest, ShowsOnlyTheLastRequestedPlayer) {
  LogIn({});
  GlobalDataCache::ClearCache();
  engine::Templates::Register<PlayerInfoPanel>("PlayerInfoPanel");
  engine::SceneObject& object = engine::Templates::Build("PlayerInfoPanel", nullptr);
  object.SetActive(true);
  auto& panel = *object.Get<PlayerInfoPanel>();
  const auto answer = [&](const std::string& id) {
    QxAccount_GetPlayerSummaryResponse response;
    response.summaries.emplace_back().playerID = id;
    EXPECT_EQ(Answer<QxAccount_GetPlayerSummaryRequest>(response).playerIDs, std::vector{id});
    StepUntil([&] { return GlobalDataCache::getPlayerData(id) != nullptr; });
  };
  panel.setPlayer(Key(7).ToString(), false, true);
  panel.setPlayer(Key(8).ToString(), false, true);
  answer(Key(7).ToString());
  // The first answer has reached the cache, since the lambda waits for that, yet the panel stays
  // empty because player 8 was requested after player 7.
  EXPECT_EQ(panel.GetAccountID(), "");
  answer(Key(8).ToString());
  EXPECT_EQ(panel.GetAccountID(), Key(8).ToString());
}

}  // namespace
}  // namespace corvane
