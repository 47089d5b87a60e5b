#include "assets/AssetBundleManager.h"
#include "assets/BundleNames.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/Driver.h"
#include "engine/files/Files.h"
#include "foundation/LocalizationService.h"
#include "gamedata/GameData.h"
#include "gamedata/GameDataManager.h"
#include "net/QxPlatformRequest.h"
#include "realm/Realm.h"
#include "session/GameLaunchData.h"

namespace corvane {
namespace {

/// The first start of a client with the game's own content, from the launch to the first portrait.
class ContentJourney : public testing::Test {
 protected:
  ContentJourney() {
    Services::Set(std::make_shared<LocalizationService>());
    Services::Set(std::make_shared<AssetBundleManager>());
    Services::Set(std::make_shared<SpriteLoaderManager>());
  }
  ~ContentJourney() override {
    Services::DeleteAll();
    GameDataManager::DataReloadRequired();  // the service with their texts is gone
  }

  engine::Routine Start() {
    GameLaunch ask;
    ask.rootUrl = realm.LaunchRoot();
    ask.fileName = "start";
    ask.channel = "aos";
    ask.uniqueIdentity = "device";
    const auto reply = co_await QxPlatformRequest::GameLaunchRequest(ask);
    if (!reply) throw Error("No launch");
    const GameLaunchData launch(*reply);

    GameDataManager::DataReloadRequired();
    GameDataManager::LoadAllResourcesData();
    AssetBundleManager::StartUp start;
    start.assetServerURL = launch.CDNUrl + std::string(GetPlatformName()) + '/' + launch.ManifestVersionString + '/';
    start.initialBundleDownloads = GameDataManager::initialDownloadBundles();
    start.progressCallback = [this](float, const std::string& text) { said = text; };
    const auto started = Services::Get<AssetBundleManager>().InitializeAssetBundleManager(std::move(start));
    const auto failure = co_await started.Arrived();
    if (failure) throw Error(failure->failedReason);
    co_await GameDataManager::LoadAllGameData();
    ready = true;
  }

  engine::Driver driver{{.offScreen = true}};
  realm::Realm realm{{.content = engine::Files::BuiltInFolder().parent_path() / "bundles"}};
  std::string said;
  bool ready = false;
};

TEST_F(ContentJourney, AFreshClientGetsItsDataAndPictures) {
  engine::SpritePtr portrait;
  Services::Get<SpriteLoaderManager>().GetSprite("avatars", "knight_fire",
                                                 [&](const engine::SpritePtr& sprite) { portrait = sprite; });
  engine::Run(Start());
  for (int i = 0; i < 600 && !portrait; ++i) driver.RunFor(0.1);
  EXPECT_TRUE(ready);
  EXPECT_TRUE(portrait);
  EXPECT_TRUE(GameData::Current().heroData.Find("knight_fire"));
  const auto sheets = [] {
    const auto files = engine::Files::List(engine::Files::DataFolder() / "bundles");
    return std::ranges::count_if(files, [](const std::string& file) {
      return file.starts_with("atlas-avatars-") && !file.ends_with(BundleDownload::unfinished);
    });
  };
  EXPECT_EQ(sheets(), 1) << "the others can wait";
  Services::Get<SpriteLoaderManager>().FetchAtlas("atlas-avatars");
  for (int i = 0; i < 600 && sheets() < 3; ++i) driver.RunFor(0.1);
  EXPECT_GE(sheets(), 3);
  EXPECT_NE(said, "bundles_downloadingProgress");
  EXPECT_NE(said, "");
}

}  // namespace
}  // namespace corvane
