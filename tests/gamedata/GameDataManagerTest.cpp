/*
 * Checks when GameDataManager reads the game data anew, what stays in use if that fails, and when
 * its copy of the database is replaced. The tests call Load, which runs the loading routine under
 * the driver and returns the outcome as text. They then compare the pointers from
 * GameData::CurrentShare, where an equal pointer means that nothing was loaded again.
 */
#include "gamedata/GameDataManager.h"

#include <gtest/gtest.h>

#include "assets/AssetBundleManager.h"
#include "assets/Assets.h"
#include "assets/events.h"
#include "engine/Driver.h"
#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "foundation/LocalizationService.h"
#include "gamedata/GameData.h"
#include "realm/web/HttpServer.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

using engine::Files;

class GameDataManagerTest : public testing::Test {
 protected:
  GameDataManagerTest() {
    Services::Set(std::make_shared<LocalizationService>());
    // The current data belongs to no single test, so it is dropped and a reload demanded before
    // each one. Otherwise the first Load could find the data of the test before.
    GameData::SetCurrent(nullptr);
    GameDataManager::DataReloadRequired();
    GameDataManager::LoadAllResourcesData();
  }
  ~GameDataManagerTest() override {
    Services::DeleteAll();
    Assets::SetCatalogue(BundleCatalogue::OfFolder(Packed()));
  }

  /// Returns "loaded" or the error.
  std::string Load() {
    // Stays as it is if the routine has not ended when RunFor returns.
    std::string outcome = "hangs";
    engine::Run(LoadAndTell(outcome));
    driver.RunFor(1);
    return outcome;
  }
  // The routine reports through a reference because its result comes only while the driver runs,
  // after the call that started it.
  static engine::Routine LoadAndTell(std::string& outcome) {
    try {
      co_await GameDataManager::LoadAllGameData();
      outcome = "loaded";
    } catch (const Error& error) {
      outcome = error.what();
    }
  }

  /// The folder of the built bundles.
  static std::filesystem::path Packed() { return Files::BuiltInFolder().parent_path() / "bundles"; }

  const LogLines log;
  engine::Driver driver{{.offScreen = true}};
};

TEST_F(GameDataManagerTest, LoadsOnceUnlessAReloadIsRequired) {
  EXPECT_GE(GameDataManager::initialDownloadBundles().size(), 4u);
  EXPECT_EQ(Load(), "loaded");
  const GameData::Share first = GameData::CurrentShare();
  EXPECT_GT(first->heroData.Size(), 0u);
  EXPECT_EQ(first->badWordFilter.Replace("darn", "*"), "*");
  EXPECT_EQ(Load(), "loaded");
  // Holding first keeps its object alive, so new data could not appear under the same address.
  EXPECT_EQ(GameData::CurrentShare(), first);

  GameDataManager::DataReloadRequired();
  EXPECT_EQ(Load(), "loaded");
  const GameData::Share second = GameData::CurrentShare();
  EXPECT_NE(second, first);

  // Without an AssetBundleManager, the event alone leads to new data. In
  // TheDatabaseIsCopiedAgainOnlyIfDamaged, where one is running and the content is unchanged, the
  // same event does not.
  EventManager::Fire(AssetBundlesReset());
  EXPECT_EQ(Load(), "loaded");
  EXPECT_NE(GameData::CurrentShare(), second);
}

TEST_F(GameDataManagerTest, ADamagedBundleKeepsTheEarlierDataInUse) {
  ASSERT_EQ(Load(), "loaded");
  const GameData::Share first = GameData::CurrentShare();
  const engine::TemporaryFolder folder;
  std::filesystem::copy(Packed(), folder.Path());
  std::string bundle = *Files::Read(folder / "gamedata");
  // Flips a single bit in the middle, so the damaged bundle keeps its size. This is done in a copy
  // of the folder, as other tests need the built bundles.
  bundle[bundle.size() / 2] ^= 1;
  Files::Write(folder / "gamedata", bundle);
  Assets::SetCatalogue(BundleCatalogue::OfFolder(folder.Path()));
  GameDataManager::DataReloadRequired();
  EXPECT_NE(Load().find("The game data has no file"), std::string::npos);
  // The failed load counts as not loaded, yet the earlier data remains current for those who use
  // it.
  EXPECT_FALSE(GameDataManager::IsDataLoaded());
  EXPECT_EQ(GameData::CurrentShare(), first);
}

TEST_F(GameDataManagerTest, TheDatabaseIsCopiedAgainOnlyIfDamaged) {
  realm::HttpServer server;
  server.Handle("/", [](const realm::HttpRequest& request) {
    // The manifest is requested under the name of the platform but has another file name. Other
    // paths only lose their slash: "/gamedata" becomes "gamedata".
    return realm::HttpServer::File(Packed(),
                                   request.path == "/Android" ? "AssetBundleManifest" : request.path.substr(1));
  });
  auto& bundles = Services::Set(std::make_shared<AssetBundleManager>());
  AssetBundleManager::StartUp start;
  start.assetServerURL = server.Root() + '/';
  start.initialBundleDownloads = GameDataManager::initialDownloadBundles();
  const auto started = bundles.InitializeAssetBundleManager(start);
  driver.RunFor(5);
  ASSERT_TRUE(started.IsSet() && !started.Get());

  const auto copy = Files::DataFolder() / "game.db";
  const auto reload = [&] {
    GameDataManager::DataReloadRequired();
    return Load();
  };
  EXPECT_EQ(reload(), "loaded");
  // The next login finds the same content.
  const GameData::Share data = GameData::CurrentShare();
  EventManager::Fire(AssetBundlesReset());
  EXPECT_EQ(Load(), "loaded");
  EXPECT_EQ(GameData::CurrentShare(), data);

  const auto written = std::filesystem::last_write_time(copy);
  EXPECT_EQ(reload(), "loaded");
  // An unchanged time shows that the intact copy was left alone, not overwritten with the same
  // bytes.
  EXPECT_EQ(std::filesystem::last_write_time(copy), written);
  const std::string whole = *Files::Read(copy);
  // The first round leaves an empty file. The second keeps the first half and fills the rest with
  // zero bytes up to the old size, so comparing sizes would not be enough to notice the damage.
  for (const std::size_t left : {std::size_t{0}, whole.size() / 2}) {
    std::string damaged = whole.substr(0, left);
    if (left > 0) damaged.resize(whole.size());
    Files::Write(copy, damaged);
    EXPECT_EQ(reload(), "loaded");
    // EXPECT_EQ would print both databases on a failure.
    EXPECT_TRUE(Files::Read(copy) == whole);
  }
}

}  // namespace
}  // namespace corvane
