#include "account/ServerTest.h"
#include "battle/flow/MissionManager.h"
#include "battle/units/Character.h"
#include "features/raids/QxTask.h"
#include "features/worldmap/regions/WorldMap.h"
#include "protocol/reward.h"

namespace corvane {
namespace {

class QxRaidTaskTest : public ServerTest {
 protected:
  QxRaidTaskTest() {
    features = {FeatureManager::Make<WorldMap>};
    session->account = std::make_unique<ClientAccountData>(Key(1), features);
    Services::Set(std::make_shared<MissionManager>());
  }

  /// The battles take ten minutes each, starting at noon.
  QxWorldMap_RaidTask Raid(int battles, QxWorldMap_RaidState state) const {
    QxWorldMap_RaidTask raid;
    raid.isNull = false;
    raid.raidState = state;
    raid.nodeKey = "story_1_1";
    raid.participantIDs = {Key(100), Key(999)};  // the second was sold in the meantime
    for (int i = 0; i < battles; ++i) {
      auto& segment = raid.segments.emplace_back();
      segment.beginDate = noon + TimeSpan::FromMinutes(10 * i);
      segment.endDate = segment.beginDate + TimeSpan::FromMinutes(10);
      segment.result = i == 1 ? QxMission_MissionResult::Defeat : QxMission_MissionResult::Victory;
      segment.rewards.heroXPReward = 50;
      segment.rewards.heroXpUpdatedHeroIDs = {Key(100)};
    }
    return raid;
  }
};

TEST_F(QxRaidTaskTest, BattlesAreDueByTimeUntilTheRaidIsStopped) {
  const auto raid = std::make_shared<QxRaidTask>(Raid(10, QxWorldMap_RaidState::Active));
  EXPECT_FALSE(raid->HasRewards());
  ClientTime::Set(noon + TimeSpan::FromMinutes(30));
  EXPECT_EQ(raid->GetCurrentSegment(), 3);
  EXPECT_EQ(raid->GetRaidSegmentStatus(raid->GetSegments()[2]), RaidSegmentStatus::RAIDED);
  EXPECT_EQ(raid->GetSpeedUpCost(), 35);
  EXPECT_EQ(raid->TotalHeroXpAquired(Key(100)), 100) << "a defeat gives no experience";
  EXPECT_FALSE(raid->IsComplete());

  auto later = Raid(10, QxWorldMap_RaidState::Active);  // planned again after the simulation
  for (auto& segment : later.segments) {
    segment.beginDate = segment.beginDate + TimeSpan::FromMinutes(30);
    segment.endDate = segment.endDate + TimeSpan::FromMinutes(30);
  }
  raid->UpdateTask(later);
  EXPECT_EQ(raid->GetSpeedUpCost(), 50);

  auto stopped = Raid(10, QxWorldMap_RaidState::Stopped);
  stopped.stoppedDate = noon + TimeSpan::FromMinutes(35);
  raid->UpdateTask(stopped);
  ClientTime::Set(noon + TimeSpan::FromHours(5));
  EXPECT_TRUE(raid->IsComplete());
  EXPECT_EQ(raid->GetCurrentSegment(), 3);
  EXPECT_EQ(raid->TotalHeroXpAquired(Key(100)), 100);
}

TEST_F(QxRaidTaskTest, FiveBattlesAreSimulatedAndDecideTheOthers) {
  LoginAccountData login;
  login.heroes = {Hero(100)};
  login.heroes[0].xp = 100000;
  LogIn(std::move(login));
  const auto raid = std::make_shared<QxRaidTask>(Raid(8, QxWorldMap_RaidState::PreComputing));
  EXPECT_FALSE(raid->HasRewards());
  raid->Start();
  raid->Start();  // does not start again
  StepUntil([&] { return raid->GetPrecomputeProgress() >= 1; });
  QxWorldMap_RaidCompletePrecomputeResponse answer;
  answer.raidTask = Raid(8, QxWorldMap_RaidState::Active);
  const auto sent = Answer<QxWorldMap_RaidCompletePrecomputeRequest>(answer);
  ASSERT_EQ(sent.results.size(), 8u);
  EXPECT_FALSE(sent.results[4].ticket.IsEmpty());
  EXPECT_TRUE(sent.results[5].ticket.IsEmpty());
  EXPECT_GT(sent.results[7].durationInSimulatedMilliSeconds, 0);
  StepUntil([&] { return raid->raidState() == QxWorldMap_RaidState::Active; });
}

}  // namespace
}  // namespace corvane
