#include "protocol/dailydungeon.h"
#include "protocol/mission.h"
#include "protocol/raid.h"
#include "protocol/worldmap.h"
#include "realm/RealmTest.h"
#include "support/Weekday.h"

namespace corvane::realm {
namespace {

class TemplesTest : public RealmTest {
 protected:
  QxWorldMap_WorldMap Map(RawClient& client) {
    QxWorldMap_LoginDataRequest ask;
    return client.Ask<QxWorldMap_LoginDataResponse>(ask)->loginData.map;
  }
  std::vector<QxGukey> Team() {
    return realm.WithPlayers([](Players& players) { return players.OfDevice("device").teams[0].heroes; });
  }
  std::int64_t Keys() {
    return realm.WithPlayers([](Players& players) { return players.OfDevice("device").Balance("temple_key"); });
  }
};

TEST_F(TemplesTest, AFloorCostsAKeyAndOpensTheNext) {
  RawClient client = Player();
  const auto map = Map(client);
  const auto region =
      std::ranges::find(map.dailyRegions, "region_temple_light", &QxWorldMap_ServerDailyRegion::regionKey);
  ASSERT_NE(region, map.dailyRegions.end());
  QxMission_BeginTempleMissionRequest first;
  first.regionID = region->regionID;
  first.nodeKey = "region_temple_light_1";
  first.characterIDs = Team();
  auto second = first;
  second.nodeKey = "region_temple_light_2";
  EXPECT_FALSE(client.Ask(second)->success);

  QxWorldMap_SpendTempleKeyRequest spend;
  for (int i = 0; i < 2; ++i) {  // begins again as if the answer to the payment was lost: a battle is paid for once
    const auto begun = client.Ask<QxMission_BeginTempleMissionResponse>(first);
    ASSERT_TRUE(begun->success);
    spend.ticket = begun->missionInfo.ticket.ticket;
    EXPECT_TRUE(client.Ask(spend)->success);
    EXPECT_TRUE(client.Ask(spend)->success);
  }
  EXPECT_EQ(Keys(), 4);
  QxMission_MissionResultsRequest results;
  results.ticket = spend.ticket;
  results.result = QxMission_MissionResult::Victory;
  EXPECT_TRUE(client.Ask<QxMission_MissionResultsResponse>(results)->isFirstComplete);
  EXPECT_EQ(Map(client).templeProgress.at(0).currentNodeIndex, 1);

  const auto unpaid = client.Ask<QxMission_BeginTempleMissionResponse>(second);
  ASSERT_TRUE(unpaid->success);
  results.ticket = unpaid->missionInfo.ticket.ticket;
  EXPECT_FALSE(client.Ask(results)->success);
  EXPECT_EQ(Map(client).templeProgress.at(0).currentNodeIndex, 1);
}

TEST_F(TemplesTest, AVictoryCountsEvenIfTheHeroEventHasEndedMeanwhile) {
  SkipTo(DayOfWeek::Friday);
  RawClient client = Player();
  QxMission_BeginHeroEventNodeMissionRequest begin;
  begin.regionID = Map(client).heroEventRegions.at(0).regionID;
  begin.nodeKey = "hero_event_1_1";
  begin.characterIDs = Team();
  const auto begun = client.Ask<QxMission_BeginHeroEventNodeMissionResponse>(begin);
  ASSERT_TRUE(begun->success) << begun->failReasonStr;
  SkipTo(DayOfWeek::Sunday);
  ASSERT_TRUE(Map(client).heroEventRegions.empty());
  QxMission_MissionResultsRequest results;
  results.ticket = begun->missionInfo.ticket.ticket;
  results.result = QxMission_MissionResult::Victory;
  EXPECT_TRUE(client.Ask<QxMission_MissionResultsResponse>(results)->isFirstComplete);
  SkipTo(DayOfWeek::Monday);
  EXPECT_EQ(Map(client).heroEventRegions.at(0).highestNode, 1);
}

TEST_F(TemplesTest, StayOpenUntilTheRewardsOfARaidAreCollected) {
  SkipTo(DayOfWeek::Monday);
  for (const std::string key : {"region_temple_fire", "region_dungeon_forge"}) {
    RawClient client = Player(key);
    const auto find = [&]() -> std::optional<QxWorldMap_ServerDailyRegion> {
      const auto map = Map(client);
      for (const auto* regions : {&map.dailyRegions, &map.guildTempleRegions})
        for (const auto& region : *regions)
          if (region.regionKey == key) return region;
      return std::nullopt;
    };
    QxWorldMap_RaidRegionRequest raid;
    raid.regionID = find().value().regionID;
    raid.nodeKey = key + "_1";
    raid.raidAmount = 1;
    realm.WithPlayers([&](Players& players) {
      realm::Player& player = players.OfDevice(key);
      QxWorldMap_TempleProgress& progress = player.map.templeProgress.emplace_back();
      progress.templeRegionKey = key;
      progress.currentNodeIndex = 1;
      raid.heroParticipantIDs = player.teams[0].heroes;
      raid.airshipID = player.account.airships[0].uniqueID;
    });
    const auto begun = client.Ask(raid);
    ASSERT_TRUE(begun->success) << key << ": " << begun->failReasonStr;
    QxWorldMap_RaidCompletePrecomputeRequest fought;
    fought.regionID = raid.regionID;
    fought.results.emplace_back().result = QxMission_MissionResult::Victory;
    ASSERT_TRUE(client.Ask(fought)->success);

    Clock::Skip(TimeSpan::FromDays(1));
    ASSERT_TRUE(find()) << key;
    QxWorldMap_RaidRegionEndConfirmedRequest collect;
    collect.regionID = raid.regionID;
    EXPECT_TRUE(client.Ask(collect)->success);
    EXPECT_EQ(find().has_value(), key == "region_dungeon_forge") << "the temple of fire is only open on Mondays";
    EXPECT_EQ(client.Ask(raid)->failReasonStr, find() ? "" : "event_dialog_expired_msg");
  }
}

}  // namespace
}  // namespace corvane::realm
