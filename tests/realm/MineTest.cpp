#include "protocol/mine.h"

#include "protocol/mission.h"
#include "protocol/worldmap.h"
#include "realm/RealmTest.h"
#include "realm/answers/Regions.h"
#include "realm/game/Vouchers.h"

namespace corvane::realm {
namespace {

class MineTest : public RealmTest {
 protected:
  template <class Action>
  auto WithPlayer(Action action) {
    return realm.WithPlayers([&](Players& players) { return action(players.OfDevice("device")); });
  }
  /// A player whose story has reached the mine.
  RawClient Miner() {
    WithPlayer([](realm::Player& player) {
      auto& region = player.map.storyRegions.emplace_back(player.map.storyRegions.front());
      region.regionKey = "story_2";
      region.completedDifficulties = {"story_diff01"};
    });
    RawClient client = Player();
    QxWorldMap_LoginDataRequest world;
    EXPECT_FALSE(client.Ask<QxWorldMap_LoginDataResponse>(world)->loginData.map.mineRegion.isNull);
    return client;
  }
  /// Returns the request that reports the victory.
  QxMission_MissionResultsRequest Attack(RawClient& client) {
    QxMission_BeginMineMissionRequest ask;
    ask.nodeID = Node();
    ask.characterIDs = Team();
    const auto begun = client.Ask<QxMission_BeginMineMissionResponse>(ask);
    EXPECT_TRUE(begun->success) << begun->failReasonStr;
    QxMission_MissionResultsRequest results;
    results.ticket = begun->missionInfo.ticket.ticket;
    results.result = QxMission_MissionResult::Victory;
    return results;
  }
  void Win(RawClient& client) {
    auto results = Attack(client);
    ASSERT_TRUE(client.Ask(results)->success);
  }
  std::unique_ptr<QxWorldMap_ClaimGemNodeRewardsResponse> Claim(RawClient& client) {
    QxWorldMap_ClaimGemNodeRewardsRequest ask;
    ask.nodeID = Node();
    return client.Ask<QxWorldMap_ClaimGemNodeRewardsResponse>(ask);
  }
  std::vector<QxGukey> Team() {
    return WithPlayer([](realm::Player& player) { return player.teams[0].heroes; });
  }
  QxGukey Node() {
    return WithPlayer([](realm::Player& player) { return player.Of<Mine>().node.nodeID; });
  }
  bool IsHeld() {
    return WithPlayer([](realm::Player& player) {
      return player.Of<Mine>().node.mineState == QxWorldMap_ServerMineNodeState::MineNodeStateOwnedByPlayer;
    });
  }
};

TEST_F(MineTest, YieldsGemsUntilARivalTakesIt) {
  RawClient client = Miner();
  EXPECT_FALSE(Claim(client)->success);
  Win(client);
  EXPECT_FALSE(Claim(client)->success) << "the mine has yielded nothing yet";
  Clock::Skip(TimeSpan::FromMinutes(95));
  EXPECT_EQ(Claim(client)->rewards.currencyAwarded.at(0).currencyAmount, 6);
  EXPECT_FALSE(Claim(client)->success);

  Clock::Skip(TimeSpan::FromMinutes(170));
  while (const auto message = client.Next())
    if (const auto* lost = dynamic_cast<const QxWorldMap_MineLostMessage*>(message.get())) {
      EXPECT_TRUE(lost->hasRewards);
      break;
    }
  EXPECT_FALSE(IsHeld());
  EXPECT_TRUE(Claim(client)->success) << "earlier yield can still be claimed";
}

TEST_F(MineTest, SendsWhatIsLeftWhenItCloses) {
  RawClient client = Miner();
  Win(client);
  Clock::Skip(TimeSpan::FromHours(21));
  ASSERT_TRUE(client.Await<QxWorldMap_RemoveRegionMessage>());
  WithPlayer([](realm::Player& player) {
    const Reward& rest = player.Of<Vouchers>().back().contents;
    EXPECT_EQ(rest.key, "hard_currency");
    EXPECT_EQ(rest.quantity, 16) << "for the four hours until rivals took it";
  });
}

TEST_F(MineTest, DefendersKeepItAndAreBusyThere) {
  RawClient client = Miner();
  QxWorldMap_UpdateMineDefendersRequest defend;
  defend.nodeID = Node();
  defend.defenders = Team();
  defend.airshipID = WithPlayer([](realm::Player& player) { return player.account.airships[0].uniqueID; });
  EXPECT_FALSE(client.Ask(defend)->success) << "the mine does not belong to the player";
  Win(client);
  Clock::Skip(TimeSpan::FromHours(3));
  const auto answer = client.Ask<QxWorldMap_UpdateMineDefendersResponse>(defend);
  ASSERT_TRUE(answer->success);
  EXPECT_EQ(answer->raidTask.participantIDs.size(), defend.defenders.size() + 1);
  EXPECT_TRUE(client.Ask(defend)->success) << "they may be chosen again";

  QxWorldMap_ExploreRegionRequest explore;
  explore.regionID = WithPlayer([](realm::Player& player) { return player.map.regions.at(0).regionID; });
  explore.heroParticipantIDs = defend.defenders;
  explore.airshipID = WithPlayer([](realm::Player& player) { return player.account.airships[1].uniqueID; });
  EXPECT_FALSE(client.Ask(explore)->success);
  Clock::Skip(TimeSpan::FromHours(6));
  QxWorldMap_LoginDataRequest world;
  client.Ask(world);
  EXPECT_TRUE(IsHeld()) << "strong defenders are safe even if they come late";

  defend.defenders.resize(1);
  ASSERT_TRUE(client.Ask(defend)->success);
  Clock::Skip(TimeSpan::FromHours(5));
  client.Ask(world);
  EXPECT_TRUE(IsHeld());
  Clock::Skip(TimeSpan::FromHours(5));
  client.Ask(world);
  EXPECT_FALSE(IsHeld()) << "a single weak defender only gains time";
}

TEST_F(MineTest, ChoosingTheSameDefendersAgainGainsNoTime) {
  RawClient client = Miner();
  Win(client);
  QxWorldMap_UpdateMineDefendersRequest defend;
  defend.nodeID = Node();
  defend.defenders = {Team().front()};
  defend.airshipID = WithPlayer([](realm::Player& player) { return player.account.airships[0].uniqueID; });
  for (int hours = 0; hours < 18 && client.Ask(defend)->success; hours += 3) Clock::Skip(TimeSpan::FromHours(3));
  EXPECT_FALSE(IsHeld());
}

TEST_F(MineTest, AVictoryCountsAfterTheMineWasReplaced) {
  RawClient client = Miner();
  auto results = Attack(client);
  Clock::Skip(TimeSpan::FromHours(21));
  ASSERT_TRUE(client.Await<QxWorldMap_AddMineRegionMessage>());
  const auto won = client.Ask<QxMission_MissionResultsResponse>(results);
  ASSERT_TRUE(won->success) << won->failReasonStr;
  EXPECT_FALSE(won->rewards.heroXpUpdatedHeroes.empty());
  EXPECT_FALSE(IsHeld()) << "the victory was at another mine";
}

}  // namespace
}  // namespace corvane::realm
