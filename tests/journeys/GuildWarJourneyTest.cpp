#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "features/guildwar/WarManager.h"
#include "journeys/Game.h"
#include "net/CommsManager.h"
#include "realm/Realm.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

/// An officer whose guild is at war from the first minute on.
struct GuildWarJourney : testing::Test {
  static GuildWarManager& Manager() { return LocalPlayer().Get<GuildWarManager>(); }
  static const GuildWarData& War() { return *Manager().guildWar(); }
  static std::size_t Busy() { return LocalPlayer().getOccupiedItemIDsByContext(BusyContext::GuildWar).size(); }

  bool SeesWar() {
    return game.SeesMap() && game.Until([] { return Manager().HasGuildWarData(); });
  }

  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = *engine::Files::Read("realm/players/experienced.json")}};
  Game game{realm.LaunchRoot()};
};

TEST_F(GuildWarJourney, WhoDefendsIsBusyAlsoAfterAReconnectUntilTheWarIsOver) {
  ASSERT_TRUE(SeesWar()) << log.Text();
  const auto isFree = [](const QxGuildWar_Node& node) { return node.controllingTeamIDs.empty(); };
  const auto& home = War().territories().front().nodes;
  const auto node = std::ranges::find_if(home, isFree);
  ASSERT_NE(node, home.end());
  QxGuildWar_SetDefenseRequest request;
  request.nodeID = node->nodeID;
  request.nodeVersionNumber = node->versionNumber;
  request.airshipID = LocalPlayer().firstAvailableAirshipID(BusyContext::GuildWar);
  for (const auto& hero : LocalPlayer().getAllHeroes())
    if (request.characterIDs.size() < 3) request.characterIDs.push_back(hero->uniqueID);
  bool isSet = false;
  CommsManager::Instance().Request(request, {},
                                   [&](ResponseResult, auto* answer) { isSet = answer && answer->success; });
  ASSERT_TRUE(game.Until([&] { return isSet; })) << log.Text();
  EXPECT_EQ(Busy(), 4u);

  realm.HangUp();
  game.driver.RunFor(20);
  ASSERT_TRUE(game.Until([] { return CommsManager::Instance().IsConnected(); })) << log.Text();
  Manager().LoadGuildWar(nullptr, TapShieldType::None);
  game.driver.RunFor(1);
  EXPECT_EQ(Busy(), 4u);
  game.driver.RunFor(122 * 60);
  EXPECT_TRUE(War().times.inPostPhase());
  EXPECT_EQ(Busy(), 0u);
}

}  // namespace
}  // namespace corvane
