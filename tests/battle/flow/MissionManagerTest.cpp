/*
 * Drives the manager of running battles with a logged-in test player, once in the background and
 * once on a pretended screen. Battles advance only while the test driver runs, and their results
 * come back through callbacks. For a shown battle the test also has to call ShowAll after each
 * frame, as the battle waits for its steps to be shown. Login, logout and settings reach the
 * manager as events or direct calls.
 */
#include "battle/flow/MissionManager.h"

#include "account/Player.h"
#include "account/Team.h"
#include "account/events.h"
#include "battle/flow/BriefStage.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/events.h"
#include "battle/units/BattleEntity.h"
#include "foundation/Random.h"

namespace corvane {
namespace {

class MissionManagerTest : public PlayerTest {
 protected:
  MissionManagerTest() {
    Random::Seed(3);
    // The host is global, so the destructor takes it away again before the next test.
    BattleHost::SetCurrent(screen);
    LoginAccountData login;
    login.heroes = {Hero(11), Hero(12, ElementType::Water)};
    LogIn(std::move(login));
  }
  ~MissionManagerTest() override { BattleHost::SetCurrent(nullptr); }

  static MissionParams Story(std::vector<QxGukey> heroes) {
    return {.characterIDs = std::move(heroes), .missionFilename = "mission_story_1_1", .nodeLevel = 0};
  }

  const std::shared_ptr<BriefScreen> screen = std::make_shared<BriefScreen>();
  MissionManager& battles = Services::Set(std::make_shared<MissionManager>());
};

TEST_F(MissionManagerTest, FightsInTheBackgroundAndHandsOverTheResults) {
  std::vector<QxMission_MissionResultInfo> results;
  const auto keep = [&](const QxMission_MissionResultInfo& result) { results.push_back(result); };
  const auto first = battles.SimulateCombat(Story({Key(11), Key(12)}), {.resultCallback = keep});
  // Hero 99 is not in the account. The battle still starts, with the one hero who is.
  battles.SimulateCombat(Story({Key(12), Key(99)}), {.resultCallback = keep});
  EXPECT_EQ(battles.instances().size(), 2u);
  EXPECT_EQ(battles.instances()[1]->playerTeam->getAllEntities().size(), 1u) << "nobody has the hero 99";
  EXPECT_TRUE(first->playerTeam->getAllEntities()[0]->IsLeader);
  driver.RunFor(2);
  ASSERT_EQ(results.size(), 2u);
  EXPECT_TRUE(battles.instances().empty());
  // On a busy machine the second battle may end first.
  const auto its = std::ranges::find(results, first->missionInfo->ticketID(), &QxMission_MissionResultInfo::ticket);
  ASSERT_NE(its, results.end());
  EXPECT_EQ(its->result, QxMission_MissionResult::Victory);
  ASSERT_EQ(its->damageSummaries.size(), 1u);
  EXPECT_EQ(its->damageSummaries[0].heroDamages[0].heroID, Key(11));
  EXPECT_GT(its->durationInSimulatedMilliSeconds, 0);
}

TEST_F(MissionManagerTest, ALogoutEndsAllBattlesWithoutAResult) {
  bool hasResult = false;
  battles.SimulateCombat(Story({Key(11)}), {.resultCallback = [&](const auto&) { hasResult = true; }});
  // Called directly and before any frame has run, so the battle is dropped while its callback is
  // still waiting.
  battles.OnLogout();
  driver.RunFor(1);
  EXPECT_TRUE(battles.instances().empty());
  EXPECT_FALSE(hasResult);
}

TEST_F(MissionManagerTest, TheNextLoginRestoresTheChosenAutoplay) {
  const auto battle = battles.BeginVisualizedCombat(MissionManager::CreateMissionInfo(Story({Key(11)})), {});
  // The toggle turns the player's choice from Off to Active. The battle is then set to Off by
  // other means, and the message about it must not overwrite that choice. Logging out puts the
  // default back to Off, and the next login brings back Active and the faster speed.
  EventManager::Fire(RequestAutoplayToggleMessage());
  battle->autoPlayState = AutoplayState::Off;  // as in duels
  EventManager::Fire(AutoplaySettingChangedMessage());
  EventManager::Fire(RequestAutoplaySpeedShiftMessage());
  battles.OnLogout();
  EXPECT_EQ(battles.DefaultAutoplayState, AutoplayState::Off);
  EventManager::Fire(PlayerDidLoginMessage());
  EXPECT_EQ(battles.DefaultAutoplayState, AutoplayState::Active);
  EXPECT_EQ(MissionManager::defaultAutoplaySpeed, AutoplaySpeedSettings::Fast);
}

TEST_F(MissionManagerTest, OneBattleIsShownAndItsResultWaitsForTheConnection) {
  const auto info = MissionManager::CreateMissionInfo(Story({Key(11), Key(12)}));
  const auto battle = battles.BeginVisualizedCombat(info, {});
  ASSERT_TRUE(battle);
  EXPECT_EQ(battles.BeginVisualizedCombat(info, {}), nullptr) << "one at a time";
  EXPECT_EQ(battle->autoPlayState, AutoplayState::Off);
  // Without autoplay the battle would wait for clicks that never come.
  battle->autoPlayState = AutoplayState::Active;
  // At most 3000 frames of 1/30 second, so 100 seconds. The loop ends early once the manager asks
  // whether to send the result again, which comes after the end of the battle.
  for (int i = 0; i < 3000 && screen->asked.empty(); ++i) {
    driver.RunFor(1 / 30.0);
    screen->stage->ShowAll(*battle);
  }
  EXPECT_EQ(battle->missionResult, QxMission_MissionResult::Victory);
  ASSERT_EQ(screen->asked.size(), 1u) << "there is no server";
  // A failed try must lead to a new question, so the list grows from one to two.
  screen->asked[0](false);
  EXPECT_EQ(screen->asked.size(), 2u) << "the player can try as often as it takes";
  // The player leaves while the second question is still open. Answering it afterwards must not
  // bring up a third one.
  EventManager::Fire(ShutdownMissionEvent(info));
  screen->asked[1](true);
  EXPECT_EQ(screen->asked.size(), 2u) << "players who left the battle are not asked";
  EXPECT_EQ(battles.currentVisibleInstance(), nullptr);
}

}  // namespace
}  // namespace corvane
