/*
 * Checks how the world map board hands out locations to rifts, follows the server's answers and
 * opens story islands. Each test logs in with prepared regions, builds the board from a template
 * and fires a refresh, upon which the board asks the server to place the rifts that have no
 * location. The test then plays the server, answering that request or pushing a message, and looks
 * at both the board's controllers and the WorldMap feature, which holds the location itself.
 */
#include "app/Features.h"
#include "features/worldmap/board/WorldMapBoard.h"

#include "account/ServerTest.h"
#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "engine/ui/Canvas.h"
#include "features/notifications/NotificationsManager.h"
#include "features/quests/QuestManager.h"
#include "features/worldmap/board/RiftRegionBillboard.h"
#include "features/worldmap/board/SpawnedRegion.h"
#include "features/worldmap/board/StoryRegionController.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/regions/events.h"
#include "net/CommsManager.h"
#include "protocol/region.h"
#include "ui/CameraService.h"
#include "ui/Widgets.h"

namespace corvane {
namespace {

// Does nothing when given a button or billboard, so a rift can be spawned without the real view.
struct PlainRift : SpawnedRegion {
  void SetRegionButtonObject(engine::SceneObject*) override {}
  void SetBillboard(RiftRegionBillboard&) override {}
  void onButtonClicked() override {}
};

/// Two zones. The first has two locations for rifts, the second opens at level 5.
class WorldMapBoardTest : public ServerTest {
 protected:
  // The account is created from the feature list, so the list has to be filled first.
  WorldMapBoardTest() {
    features = {FeatureManager::Make<ClientNotificationsManager>, FeatureManager::Make<QuestManager>,
                FeatureManager::Make<WorldMap>};
    session->account = std::make_unique<ClientAccountData>(Key(1), features);
    Services::Set(std::make_shared<CameraService>());
    RegisterWidgets();
    RegisterFeatures();
    // The board's templates name their components by string. Registering PlainRift under this name
    // puts it where the real controller would be, so this has to happen before the board is built.
    engine::Templates::Register<PlainRift>("ExploreRegionController");
    engine::Templates::Register<engine::Canvas>("RiftView");
  }

  // Rift i gets the key 20 + i and the location locations[i], where -1 means not placed yet. {1,
  // -1} thus gives rift 20 at location 1 and rift 21 waiting for a place.
  void LogInWithRifts(std::vector<std::int32_t> locations) {
    LoginAccountData login;
    for (std::size_t i = 0; i < locations.size(); ++i) {
      auto& rift = login.worldMap.map.regions.emplace_back();
      rift.isNull = false;
      rift.regionID = Key(20 + i);
      rift.regionKey = "region_rift_fire";
      rift.worldMapLocation = locations[i];
    }
    login.worldMap.map.storyRegions = {Story(10, "story_1")};
    LogIn(std::move(login));
    board = engine::Templates::Build(*engine::Template::Parse("Board", R"({
        "components": {"Canvas": {}, "WorldPlane": {}, "WorldMapBoard": {}},
        "children": [{"name": "content", "place": {"size": 0}, "children": [
          {"name": "zones", "children": [
            {"components": {"RiftZone": {"zoneID": 1}}, "children": [{"name": "locations", "children": [{"name": "a"}, {"name": "b"}]}]},
            {"components": {"RiftZone": {"zoneID": 2}}, "children": [{"name": "locations", "children": [{"name": "c"}]}]}]},
          {"name": "worldMapRiftViewContainer"},
          {"name": "storyRegionsParentContainer", "children": [
            {"name": "one", "use": "MapStory", "components": {"StoryRegionController": {"storyKey": "story_1"}}},
            {"name": "two", "use": "MapStory", "components": {"StoryRegionController": {"storyKey": "story_2"}}}]}]}]})"),
                                     nullptr)
                .Get<WorldMapBoard>();
    board->Object().SetActive(true);
    // The login has already happened by now, so the refresh makes the board take up the regions.
    // The two steps let it spawn controllers and send its placement request before a test looks.
    EventManager::Fire(RefreshBoardMessage());
    Steps(2);
  }
  static QxWorldMap_ServerStoryRegion Story(std::uint64_t id, std::string key) {
    QxWorldMap_ServerStoryRegion story;
    story.isNull = false;
    story.regionID = Key(id);
    story.regionKey = std::move(key);
    return story;
  }
  // Reads the location from the account and not from the board, so it also works after the board
  // has been destroyed.
  std::int32_t LocationOf(std::uint64_t id) {
    return account().Get<WorldMap>().GetActiveRegionForID<ExploreRegion>(Key(id))->WorldMapLocation();
  }

  engine::Ref<WorldMapBoard> board;
};

TEST_F(WorldMapBoardTest, EveryRiftGetsALocationThatTheServerMayChange) {
  LogInWithRifts({1, -1});
  EXPECT_TRUE(board->ExploreControllerForID(Key(20)));
  EXPECT_FALSE(board->ExploreControllerForID(Key(21)));

  // An empty response is a refusal and frees the location.
  auto asked = Answer<QxWorldMap_PlaceRegionsRequest>(QxWorldMap_PlaceRegionsResponse());
  // Rift 20 holds location 1, so the board proposes 0 for rift 21 and does not mention rift 20 at
  // all.
  EXPECT_EQ(asked.regionIDs, std::vector{Key(21)});
  EXPECT_EQ(asked.locations, std::vector{0});
  StepUntil([] { return CommsManager::Instance().TotalInProgressRequests() == 0; });
  EXPECT_EQ(LocationOf(21), -1);

  // After the refusal rift 21 is back at -1, so another refresh asks for it again. That the same
  // location can be granted now shows it was released.
  EventManager::Fire(RefreshBoardMessage());
  Steps(2);
  QxWorldMap_PlaceRegionsResponse answer;
  // The lists run parallel to the regions asked for: the first entry of each belongs to rift 21,
  // accepted at location 0.
  answer.placed = {1};
  answer.locations = {0};
  Answer<QxWorldMap_PlaceRegionsRequest>(answer);
  StepUntil([&] { return LocationOf(21) == 0; });
  EXPECT_TRUE(board->ExploreControllerForID(Key(21)));

  EventManager::Fire(RemoveRegionMessage(Key(20), 1));
  EXPECT_FALSE(board->ExploreControllerForID(Key(20)));
  // Only rift 21 is left under the partial key "rift", as the controller of rift 20 went with the
  // message.
  EXPECT_EQ(board->ControllersForRegionKey("rift", true).size(), 1u);
}

TEST_F(WorldMapBoardTest, ARiftIsPlacedEvenIfTheBoardIsGone) {
  LogInWithRifts({-1});
  // The request is already under way when the board goes, so the answer has to reach the region
  // without it. Location 1 comes from the answer.
  board->Object().Destroy();
  QxWorldMap_PlaceRegionsResponse answer;
  answer.placed = {1};
  answer.locations = {1};
  Answer<QxWorldMap_PlaceRegionsRequest>(answer);
  StepUntil([&] { return LocationOf(20) == 1; });
}

TEST_F(WorldMapBoardTest, AnIslandOpensWithItsRegion) {
  LogInWithRifts({});
  const auto shroud = [&](const char* island) { return board->Object().Find(island)->Find("shroud")->ActiveSelf(); };
  // The shroud covers an island that is not open. Story 1 came with the login, while story 2 has
  // no region yet.
  EXPECT_FALSE(shroud("one"));
  EXPECT_TRUE(shroud("two"));
  EXPECT_TRUE(board->GetStoryRegionController("story_1")->IsUnlocked());

  QxWorldMap_UpdateStoryProgressMessage next;
  next.storyKey = "story_2";
  next.storyRegion = Story(11, "story_2");
  Push(next);
  EXPECT_TRUE(board->GetStoryRegionController("story_2")->IsUnlocked());
  // Unlocking and lifting the shroud are separate: the controller reports the region as open at
  // once, while the shroud stays for now.
  EXPECT_TRUE(shroud("two")) << "until the player has seen it open";
}

}  // namespace
}  // namespace corvane
