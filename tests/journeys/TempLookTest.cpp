#include "account/ClientAccountData.h"
#include "app/Tour.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "support/LogLines.h"
#include "ui/CameraService.h"
#include "features/worldmap/board/WorldMapBoard.h"
#include "features/worldmap/board/SpawnedRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/regions/ExploreRegion.h"
#include "ui/KeptBoard.h"

namespace corvane {
TEST(TempLook, Map) {
  LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = R"({
  "accountXp": 42000, "currencies": {"hard_currency": 500},
  "storyRegions": [{"key": "story_1", "highestNode": 8, "completedDifficulties": ["story_diff01"]},{"key": "story_2", "highestNode": 8, "completedDifficulties": ["story_diff01"]}],
  "heroes": [{"key": "knight_fire"}, {"key": "pistoleer_water"}, {"key": "reedbow_nature"}]
})"}};
  Game game{realm.LaunchRoot()};
  ASSERT_TRUE(game.SeesMap());
  game.driver.RunFor(12);
  for (int i = 0; i < 5; ++i) if (auto* d = ScreenDirector::Director().CurrentDialog()) { d->DialogDidCancel(); game.driver.RunFor(1); }
  EventManager::Fire(CameraMoveToMessage({750, -350}, 0.2f, 400));
  game.driver.RunFor(3);
  SavePictures("look-rifts");
  EventManager::Fire(CameraMoveToMessage({-520, -160}, 0.2f, 300));
  game.driver.RunFor(3);
  SavePictures("look-mine");
}
}  // namespace corvane
