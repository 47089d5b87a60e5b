/*
 * Checks what single regions and mine nodes work out from a server record together with the game
 * tables: which nodes are open, what they cost and what a mine has yielded. No server takes part;
 * the records are filled in by hand and turned into objects with Make, and some are changed later
 * through UpdateRegion. Results that depend on time are measured against the client's clock.
 */
#include "account/Player.h"
#include "features/raids/QxTask.h"
#include "features/worldmap/regions/CoopRegion.h"
#include "features/worldmap/regions/MineRegion.h"
#include "features/worldmap/regions/StoryRegion.h"
#include "features/worldmap/regions/WorldMap.h"

namespace corvane {
namespace {

class RegionsTest : public PlayerTest {
 protected:
  RegionsTest() {
    features = {FeatureManager::Make<WorldMap>};
    session->account = std::make_unique<ClientAccountData>(Key(1), features);
  }
};

// Node numbers run on through the difficulties. With 24 nodes and eight in each, story_1_9 is the
// first node of story_diff02.
TEST_F(RegionsTest, StoryNodesOpenInOrderThroughTheDifficulties) {
  QxWorldMap_ServerStoryRegion record;
  record.regionKey = "story_1";
  record.highestNode = 8;
  record.completedDifficulties = {"story_diff01"};
  const auto region = BaseRiftRegion::Make<StoryRegion>(record);
  EXPECT_EQ(region->currentDifficulty, "story_diff01") << "the first one if the server sends none";
  EXPECT_EQ(region->GetNodeCount(), 24);
  EXPECT_EQ(region->NodesForDifficulty("story_diff02").size(), 8u);
  // With eight nodes won the ninth is open, which is node 1 of the second difficulty. Node 2 is
  // still closed, and node 9 does not exist in a difficulty of eight.
  EXPECT_TRUE(region->IsNodeUnlocked("story_diff02", 1));
  EXPECT_FALSE(region->IsNodeUnlocked("story_diff02", 2));
  EXPECT_FALSE(region->IsNodeUnlocked("story_diff02", 9));
  EXPECT_EQ(region->NodeLevelForNodeKey("story_1_2"), 1);
  EXPECT_EQ(region->NodeLevelForNodeKey("story_1_9"), 15);
  EXPECT_EQ(region->NextNode("story_1_7")->nodeKey, "story_1_8");
  EXPECT_FALSE(region->NextNode("story_1_8")) << "it is the last node of its difficulty";
  // A node can be raided once it has been won: node 8 is within highestNode, node 9 further down
  // is not.
  EXPECT_TRUE(region->IsNodeRaidable("story_1_8"));

  record.currentDifficulty = "story_diff02";
  region->UpdateRegion(record);
  EXPECT_EQ(region->CurrencyCostForNodeKey("story_1_9"), 6);
  EXPECT_FALSE(region->IsNodeRaidable("story_1_9")) << "not won yet";
  // An empty difficulty in an update means no change. This differs from Make, where it selects the
  // first difficulty.
  record.currentDifficulty.clear();
  region->UpdateRegion(record);
  EXPECT_EQ(region->currentDifficulty, "story_diff02") << "an update may leave it out";
  const auto difficulties = region->GetDifficulties();
  ASSERT_EQ(difficulties.size(), 3u);
  // The record lists the first difficulty as completed, so the second is open and the third is
  // not.
  EXPECT_TRUE(difficulties[1].unlocked);
  EXPECT_FALSE(difficulties[2].unlocked);
}

TEST_F(RegionsTest, CoopDungeonsReadTheirNodesFromTheTables) {
  QxWorldMap_CoopRegion record;
  record.regionKey = "coop_dungeon_1";
  record.floorsDefeated = 3;
  const auto region = BaseRiftRegion::Make<CoopRegion>(record);
  EXPECT_EQ(region->GetNodeCount(), 5);
  // Three floors are defeated, so the fourth can be played and the fifth has to wait.
  EXPECT_TRUE(region->IsNodePlayable("coop_dungeon_1_4"));
  EXPECT_FALSE(region->IsNodePlayable("coop_dungeon_1_5"));
  // After the last floor there is an empty key, and an unfamiliar key has the index -1, so callers
  // have to check both.
  EXPECT_EQ(region->NextNode("coop_dungeon_1_5"), "");
  EXPECT_EQ(region->GetIndexForKey("elsewhere"), -1);
  EXPECT_EQ(region->GetCurrencyOverride(), "coop_dungeon_energy");

  record.regionKey = "unknown";
  EXPECT_EQ(BaseRiftRegion::Make<CoopRegion>(record)->GetNodeCount(), 0) << "the tables may be older than the server";
}

/// A yield takes half an hour. The mine is open from 12:00 to 18:00, and the player has held it since noon.
TEST_F(RegionsTest, TheMineYieldsWhileThePlayerHoldsIt) {
  using enum QxWorldMap_ServerMineNodeState;
  // Turns a time of day into an offset from noon; 13:35 becomes 95 minutes.
  const auto at = [&](int hour, int minute) { return noon + TimeSpan::FromMinutes((hour - 12) * 60 + minute); };
  struct Case {
    DateTime now, lastCollection;
    QxWorldMap_ServerMineNodeState state;
    DateTime captured;
    std::int64_t yields;
  };
  // Only full half hours count. 95 minutes give 3 yields; at 20:00 the count stops at 18:00, so
  // 360 minutes give 12; the mine lost at 13:05 keeps the 2 from its first 65 minutes.
  const Case cases[] = {
      {at(13, 35), at(12, 0), MineNodeStateOwnedByPlayer, {}, 3},
      {at(20, 0), at(12, 0), MineNodeStateOwnedByPlayer, {}, 12},       // only until it closes
      {at(15, 0), at(12, 0), MineNodeStateOwnedByEnemy, at(13, 5), 2},  // earned before it was lost
      {at(13, 35), at(11, 0), MineNodeStateOwnedByPlayer, {}, 0},       // collected before it opened
      {at(13, 35), at(12, 0), MineNodeStateInProgressSubstate, {}, 0},
  };
  for (const Case& its : cases) {
    ClientTime::Set(its.now);
    QxWorldMap_ServerMineNode record;
    record.nodeKey = "region_mine_1";
    record.mineState = its.state;
    record.lastCollectionTime = its.lastCollection;
    record.captureTime = its.captured;
    const auto node = RiftNode::Make<MineNode>(record);
    // Without an active time there is nothing to count within, so the result is 0 whatever the
    // state. The same node is then given its opening hours and asked again.
    EXPECT_EQ(node->NumberOfYields(), 0) << "it is not open yet";
    QxWorldMap_TimedTask open;
    open.startTime = noon;
    open.endTime = at(18, 0);
    node->activeTime = std::make_shared<QxTimedTask>(open);
    EXPECT_EQ(node->NumberOfYields(), its.yields) << its.now.Hour() << ':' << its.now.Minute();
  }
}

TEST_F(RegionsTest, SpeedingUpCostsLessNearTheEnd) {
  QxWorldMap_ServerExploreRegion record;
  record.regionKey = "region_rift_fire";
  // -1 stands for a region without a location, which is why the first location set below is
  // accepted and the second ignored.
  record.worldMapLocation = -1;
  const auto region = BaseRiftRegion::Make<ExploreRegion>(record);
  EXPECT_EQ(region->ExplorationSpeedUpHardCurrencyCost(), 0);
  region->SetWorldMapLocation(3);
  region->SetWorldMapLocation(4);
  EXPECT_EQ(region->WorldMapLocation(), 3) << "a region stays where it was placed";

  struct Case {
    float limit, factor;
    int seconds, price;
  };
  // The price falls with the time left, from 33 at 50 minutes to 2 at five minutes under a lower
  // limit. With limit and factor both 0 the price is 0.
  for (const Case& its : {Case{100, 1, 3000, 33}, {5, 1, 300, 2}, {0, 0, 300, 0}}) {
    // Both factors are the same, so the price does not depend on whether a sale is on.
    GameData::SetCurrent(SmallGameData({{"game_defs", JsonObject{{"exploration_speed_up_limit", its.limit},
                                                                 {"exploration_speed_up_factor", its.factor},
                                                                 {"exploration_speed_up_factor_on_sale", its.factor},
                                                                 {"speed_up_sale_timespans", ""}}
                                                          .ToJson()}}));
    record.explorationTask.isNull = false;
    // The extra half second keeps the time left from dropping below the whole number of seconds
    // while the test runs.
    record.explorationTask.endTime = ClientTime::CurrentTime() + TimeSpan::FromMilliseconds(its.seconds * 1000 + 500);
    region->UpdateRegion(record);
    EXPECT_EQ(region->ExplorationSpeedUpHardCurrencyCost(), its.price) << its.seconds;
  }
}

}  // namespace
}  // namespace corvane
