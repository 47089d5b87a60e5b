/*
 * Checks how the WorldMap feature keeps its regions in step with the server and what it tells the
 * rest of the game. A test logs in with a prepared map, then pushes messages or answers a refresh,
 * and looks at the regions, at the events fired and at the account's answers about busy heroes.
 * The same record is often altered and sent again, so later checks in a test build on what the
 * earlier messages left behind.
 */
#include "features/worldmap/regions/WorldMap.h"

#include "account/ConditionsChecker.h"
#include "account/ServerTest.h"
#include "features/notifications/NotificationsManager.h"
#include "features/worldmap/regions/MineRegion.h"
#include "features/worldmap/regions/StoryRegion.h"
#include "features/worldmap/regions/events.h"

namespace corvane {
namespace {

class WorldMapTest : public ServerTest {
 protected:
  WorldMapTest() {
    features = {FeatureManager::Make<ClientNotificationsManager>, FeatureManager::Make<WorldMap>};
    session->account = std::make_unique<ClientAccountData>(Key(1), features);
  }

  WorldMap& map() { return account().Get<WorldMap>(); }
  void LogInWith(QxWorldMap_WorldMap record) {
    LoginAccountData login;
    login.worldMap.map = std::move(record);
    LogIn(std::move(login));
  }
  // Fills in what the kinds of region have in common. A record counts as present only with isNull
  // cleared, so a region made here is not taken for an empty one.
  template <class Record>
  static Record Region(std::uint64_t id, std::string key) {
    Record record;
    record.isNull = false;
    record.regionID = Key(id);
    record.regionKey = std::move(key);
    return record;
  }
  static QxWorldMap_ServerStoryRegion Story(std::uint64_t id, std::string key, std::int32_t highestNode = 0) {
    auto record = Region<QxWorldMap_ServerStoryRegion>(id, std::move(key));
    record.highestNode = highestNode;
    return record;
  }
};

TEST_F(WorldMapTest, RegionsRemainTheSameObjectsAcrossUpdates) {
  QxWorldMap_WorldMap record;
  record.storyRegions = {Story(10, "story_1")};
  record.regions = {Region<QxWorldMap_ServerExploreRegion>(20, "region_rift_fire"),
                    Region<QxWorldMap_ServerExploreRegion>(21, "region_rift_water")};
  LogInWith(record);
  // The objects are held on to so that they can be compared after the update. Other code may keep
  // such pointers, so an update has to change the objects and not replace them.
  const auto story = map().GetStoryRegionForKey("story_1");
  const auto rift = map().GetActiveRegionForID(Key(21));
  ASSERT_TRUE(story && rift);

  // Both listeners write to one string, which records the order of the events as well as their
  // content.
  std::string told;
  const auto progress = EventManager::Listen<UpdateStoryProgressMessage>(
      [&](const auto& message) { told += message.storyRegion->regionKey + (message.isNew ? " new, " : ", "); });
  const auto updated = EventManager::Listen<WorldMapUpdatedMessage>([&](const auto&) { told += "all"; });
  // Rift 20 is dropped from the record, so index 0 is now rift 21. A region missing from an update
  // is removed from the map.
  record.regions.erase(record.regions.begin());
  record.regions[0].regionLevel = 7;
  record.storyRegions[0] = Story(11, "story_1", 3);  // story regions are identified by their keys
  QxWorldMap_UpdateWorldMessage push;
  push.map = record;
  Push(push);
  // Progress is told before the general update, and without "new", since the key was known
  // although the ID changed from 10 to 11.
  EXPECT_EQ(told, "story_1, all");
  EXPECT_EQ(map().GetStoryRegionForKey("story_1"), story);
  EXPECT_EQ(story->highestNodeIndex, 3);
  EXPECT_EQ(map().GetActiveRegionForID(Key(21)), rift);
  EXPECT_EQ(rift->regionLevel, 7);
  EXPECT_FALSE(map().GetActiveRegionForID(Key(20)));

  told.clear();
  QxWorldMap_UpdateStoryProgressMessage next;
  next.storyKey = "story_2";
  next.storyRegion = Story(12, "story_2");
  Push(next);
  EXPECT_EQ(told, "story_2 new, ");
  EXPECT_TRUE(account().Get<ClientNotificationsManager>().NextNotif()) << "the board shows it later";
  // A story that has just opened stands at node 0, so 0 counts as reached and 1 does not.
  EXPECT_TRUE(StoryProgress::Reached("story_2", 0));
  EXPECT_FALSE(StoryProgress::Reached("story_2", 1));
}

TEST_F(WorldMapTest, RiftsAreCountedByState) {
  using enum QxWorldMap_ServerRegionState;
  QxWorldMap_WorldMap record;
  // The ID comes from the size before the region is added, giving 20, 21 and so on. The returned
  // reference points into the vector and may dangle after the next add, so each task is filled in
  // before another region follows.
  const auto add = [&](QxWorldMap_ServerRegionState state) -> auto& {
    auto region = Region<QxWorldMap_ServerExploreRegion>(20 + record.regions.size(), "region_rift_fire");
    region.regionState = state;
    return record.regions.emplace_back(std::move(region)).explorationTask;
  };
  add(RiftRegionStateUnexplored);
  // One exploration ends five minutes after noon and one ended five minutes before it. Both have
  // the state Unexplored, so the task's end time has to tell them apart.
  for (const int minutes : {5, -5}) {
    QxWorldMap_TimedTask& task = add(RiftRegionStateUnexplored);
    task.isNull = false;
    task.endTime = noon + TimeSpan::FromMinutes(minutes);
  }
  add(RiftRegionStateExplored);
  add(RiftRegionStateExploredRewardsClaimed);
  add(RiftRegionRaiding);
  // A story region is there as well and must not appear in the rift counts.
  record.storyRegions = {Story(10, "story_1")};
  LogInWith(record);
  const WorldMap::RiftCounts counts = map().CountRifts();
  EXPECT_EQ(counts.unexplored, 1);
  EXPECT_EQ(counts.exploring, 1) << "the other one has finished";
  EXPECT_EQ(counts.ready, 1);
  EXPECT_EQ(counts.active, 2);
}

TEST_F(WorldMapTest, ARefusedRefreshKeepsTheRegions) {
  QxWorldMap_WorldMap record;
  record.storyRegions = {Story(10, "story_1")};
  LogInWith(record);
  // Requests left over from the login may still be open, so the test waits for a return to this
  // number and not to zero.
  const std::size_t others = CommsManager::Instance().TotalInProgressRequests();
  map().RefreshWorldmapSilently();
  map().RefreshWorldmapSilently();  // a request is already in progress
  // The refused answer carries an empty map. Were it applied, story_1 would be gone.
  Answer<QxWorldMap_LoginDataRequest>(QxWorldMap_LoginDataResponse(), false);
  StepUntil([&] { return CommsManager::Instance().TotalInProgressRequests() == others; });
  EXPECT_TRUE(map().GetStoryRegionForKey("story_1"));

  // A refusal must also clear the mark of a request in progress, or this call would send nothing
  // and the answer below would find no request.
  map().RefreshWorldmapSilently();
  record.storyRegions.push_back(Story(11, "story_2"));
  QxWorldMap_LoginDataResponse answer;
  answer.loginData.map = record;
  Answer<QxWorldMap_LoginDataRequest>(answer);
  StepUntil([&] { return map().GetStoryRegionForKey("story_2") != nullptr; });
}

TEST_F(WorldMapTest, AnInvalidMineDoesNotAffectOtherRegions) {
  QxWorldMap_WorldMap record;
  record.storyRegions = {Story(10, "story_1")};
  record.mineRegion = Region<QxWorldMap_ServerMineRegion>(30, "region_mine");
  // This node has a key but no state, capture time or task. The mine is left out as a whole, while
  // the story region from the same login remains.
  record.mineRegion.nodesJsonData = R"({"nodes": [{"nodeKey": "mine"}]})";
  LogInWith(record);
  EXPECT_FALSE(map().GetMineRegion());
  EXPECT_EQ(map().ActiveRegions().size(), 1u);

  QxWorldMap_AddMineRegionMessage push;
  push.mineRegion = record.mineRegion;
  // The same mine with those fields present is accepted, even though the node names no key.
  push.mineRegion.nodesJsonData = R"({"nodes": [{"mineState": "MineNodeStateOwnedByEnemy", "captureTime": 0,
                                                 "nodeTask": null}]})";
  Push(push);
  ASSERT_TRUE(map().GetMineRegion());
  EXPECT_EQ(map().GetMineRegion()->GetNodeCount(), 1);

  // The board must be told at once when another mine replaces it.
  std::vector<QxGukey> removed;
  const auto heard =
      EventManager::Listen<RemoveRegionMessage>([&](const auto& message) { removed.push_back(message.regionID); });
  // There is one mine at a time, so a mine with another ID takes the place of the first. The event
  // names the old ID, 30, which lets listeners drop what they hold for it.
  push.mineRegion.regionID = Key(31);
  Push(push);
  EXPECT_EQ(removed, std::vector{Key(30)});
  EXPECT_EQ(map().GetMineRegion()->regionID, Key(31));

  // The story region is the one that is still counted.
  push.mineRegion.regionState = QxWorldMap_ServerRegionState::RiftRegionStateInactive;
  Push(push);
  EXPECT_EQ(map().ActiveRegions().size(), 1u) << "a closed mine does not count";
}

TEST_F(WorldMapTest, AFloorWonAsLeaderIsAnnounced) {
  QxWorldMap_WorldMap record;
  record.coopRegions = {Region<QxWorldMap_CoopRegion>(20, "coop_dungeon_1")};
  LogInWith(record);
  std::vector<QxGukey> partners;
  const auto heard =
      EventManager::Listen<CoopFloorWonMessage>([&](const auto& message) { partners.push_back(message.partner); });
  QxWorldMap_UpdateCoopDungeonRegionProgressMessage progress;
  progress.coopRegionKey = "coop_dungeon_1";
  progress.floorsDefeated = 1;
  progress.leader = account().KesplayerGukey();
  progress.participants = {progress.leader, Key(50)};
  // The player leads and the floor is new, so the event names the other participant, Key(50). The
  // second push brings no new floor, and in the third someone else leads; neither adds a partner.
  Push(progress);
  Push(progress);  // the same floor again
  progress.floorsDefeated = 2;
  progress.leader = Key(50);
  Push(progress);
  EXPECT_EQ(partners, std::vector{Key(50)});
}

TEST_F(WorldMapTest, HeroesInARegionAreBusy) {
  QxWorldMap_WorldMap record;
  record.regions = {Region<QxWorldMap_ServerExploreRegion>(20, "region_rift_fire")};
  record.regions[0].explorationTask.isNull = false;
  // Hero 100 is exploring and hero 101 is in an active arena raid, while hero 102 is in no task
  // and serves as the counterexample.
  record.regions[0].explorationTask.participantIDs = {Key(100)};
  record.arenaRegion = Region<QxWorldMap_BaseServerRegion>(21, "region_arena");
  record.arenaRegion.raidTask.isNull = false;
  record.arenaRegion.raidTask.participantIDs = {Key(101)};
  record.arenaRegion.raidTask.raidState = QxWorldMap_RaidState::Active;
  LogInWith(record);
  EXPECT_TRUE(account().IsItemWithIDBusyInContext(Key(100), BusyContext::RiftExploreMission));
  EXPECT_TRUE(account().IsItemWithIDBusyInContext(Key(101), BusyContext::Any));
  EXPECT_FALSE(account().IsItemWithIDBusyInContext(Key(102), BusyContext::Any));
  // Being busy and being occupied are different questions: hero 101 is busy but is not in this
  // list.
  EXPECT_EQ(account().getOccupiedItemIDs(), std::vector{Key(100)}) << "heroes in the arena are left out";
}

TEST_F(WorldMapTest, ConditionsCanCheckTheStory) {
  // The checker knows node_unlocked and node_locked only through these conditions, so they are
  // added before any text is checked.
  ConditionsChecker::Add(WorldMap::Conditions());
  QxWorldMap_WorldMap record;
  record.storyRegions = {Story(10, "story_1", 8)};
  LogInWith(record);
  // The number counts within the difficulty. Eight nodes won open node 1 of the second difficulty
  // but not node 2. A story that has not begun has even its first node locked, and an unknown
  // story or a number that cannot be read makes the condition false instead of failing.
  const std::pair<const char*, bool> cases[] = {
      {"node_unlocked story_1 story_diff01 8", true},  {"node_unlocked story_1 story_diff02 1", true},
      {"node_unlocked story_1 story_diff02 2", false}, {"node_locked story_1 story_diff02 2", true},
      {"node_unlocked story_2 story_diff01 1", false}, {"node_locked story_2 story_diff01 1", true},
      {"node_unlocked nowhere story_diff01 1", false}, {"node_unlocked story_1 story_diff01 many", false}};
  for (const auto& [condition, holds] : cases)
    EXPECT_EQ(ConditionsChecker::HasMetAllConditions(condition), holds) << condition;
  // An empty key asks for nothing, so the check passes.
  EXPECT_TRUE(map().CheckUnlockForUnlockKeyDiff("", "", 0));
  EXPECT_FALSE(map().CheckUnlockForUnlockKeyDiff("story_1", "story_diff01", 0)) << "its last node is not won";
}

}  // namespace
}  // namespace corvane
