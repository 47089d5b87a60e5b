#include "account/ClientAccountData.h"
#include "battle/flow/BriefStage.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionManager.h"
#include "battle/flow/events.h"
#include "battle/units/Character.h"
#include "foundation/Random.h"
#include "journeys/Game.h"
#include "net/CommsManager.h"
#include "realm/Realm.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

TEST(BattleJourney, TheServerReceivesTheResultOfTheFirstBattle) {
  const LogLines log;
  Random::Seed(1);
  realm::Realm realm{{.content = Game::Content()}};
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesHeroes()) << log.Text();
  const auto screen = std::make_shared<BriefScreen>();
  BattleHost::SetCurrent(screen);

  QxMission_BeginStoryMissionRequest ask;
  ask.regionKey = "story_1";
  ask.nodeKey = "story_1_1";
  for (const auto& hero : LocalPlayer().getAllHeroes())
    if (hero->IsUsableInCombat() && ask.characterIDs.size() < 5) ask.characterIDs.push_back(hero->uniqueID);
  std::optional<QxMission_MissionInfo> permission;
  CommsManager::Instance().Request(ask, {}, [&](ResponseResult, QxMission_BeginStoryMissionResponse* answer) {
    if (answer && answer->success) permission = answer->missionInfo;
  });
  ASSERT_TRUE(game.Until([&] { return permission.has_value(); })) << log.Text();

  // The server is not ready for the result at first.
  realm.Disturb({.request = &QxMission_MissionResultsRequest::Class, .times = 2, .reason = "TicketProcessing"});
  std::optional<QxMission_MissionResultsResponse> results;
  const auto subscription =
      EventManager::Listen<MissionCompleteEvent>([&](const auto& event) { results = event.results; });
  const auto battle =
      Services::Get<MissionManager>().BeginVisualizedCombat(std::make_shared<MissionInfo>(*permission, 0), {});
  ASSERT_TRUE(battle);
  battle->autoPlayState = AutoplayState::Active;
  for (int i = 0; i < 3000 && !results; ++i) {
    game.driver.RunFor(1 / 30.0);
    screen->stage->ShowAll(*battle);
  }
  ASSERT_TRUE(results) << log.Text();
  EXPECT_TRUE(results->success);
  EXPECT_TRUE(results->isFirstComplete);
  EXPECT_EQ(results->result, QxMission_MissionResult::Victory);
  EXPECT_TRUE(screen->asked.empty());
  BattleHost::SetCurrent(nullptr);
}

}  // namespace
}  // namespace corvane
