/*
 * Runs the bundle manager against a local web server and a cache on disk, and checks downloads,
 * caching, faults and unloading. Put writes source files, Pack turns them into bundles, and the
 * server hands these out while noting each name in asked_. Start makes the manager read the list
 * of bundles and fetch what is needed; Load then gets single assets through Assets. Disturb
 * changes coming answers, and Restart replaces the manager but keeps the files, as a new run of
 * the program would.
 */
#include "assets/AssetBundleManager.h"

#include "assets/Assets.h"
#include "assets/SpriteLoaderManager.h"
#include "content/packer/Pack.h"
#include "engine/Driver.h"
#include "engine/drawing/Display.h"
#include "engine/files/Preferences.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/templates/Template.h"
#include "foundation/Clock.h"
#include "realm/web/HttpServer.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

using engine::Files;
using engine::Preferences;
using realm::HttpReply;
using realm::HttpRequest;
using realm::HttpServer;
using Status = AssetBundleManagerStatus;

/// A client with an empty cache, and a server that can be made to fail.
class AssetBundleManagerTest : public testing::Test {
 protected:
  AssetBundleManagerTest() {
    Put("gamedata/heroes.csv", "key\nknight\n");
    Put("arena/arena.json", std::string(3000, ' ') + "{}");
    Put("arena/dependencies.txt", "sky\n");
    // Random data stays near 200,000 bytes after packing, so the tests can cut the download at
    // 50,000 or 60,000.
    Put("sky/sky.txt", Noise(200'000));
    Put("speech.en_us/hello.txt", "Hello");
    Put("speech.de_de/hello.txt", "Hallo");
    server_.Handle("/", [this](const HttpRequest& request) {
      const std::string name = request.path.substr(1);
      asked_.push_back(name);
      // The client asks for the list of bundles under the name Android, but it is packed as
      // AssetBundleManifest.
      HttpReply reply = HttpServer::File(packed_.Path() / "bundles", name == "Android" ? "AssetBundleManifest" : name);
      // Counts down with each answer: a fault with times 2 spoils two answers, and the third is
      // whole.
      if (const auto fault = faults_.find(name); fault != faults_.end() && fault->second.times-- > 0)
        fault->second.what(reply);
      return reply;
    });
    Pack();
    Restart();
  }
  // Deletes the manager while the driver, the server and the lists that its callbacks fill still
  // exist.
  ~AssetBundleManagerTest() override { Services::Delete<AssetBundleManager>(); }

  /// Random bytes, which cannot be compressed.
  static std::string Noise(std::size_t size) {
    std::string noise(size, '\0');
    // The fixed start value gives the same bytes each time, so a test can call Noise again to
    // compare.
    std::uint32_t state = 1;
    for (char& c : noise) c = static_cast<char>((state = state * 1664525 + 1013904223) >> 24);
    return noise;
  }

  void Put(const std::string& path, std::string_view text) { Files::Write(source_.Path() / "bundles" / path, text); }
  void Pack() { content::Pack(source_.Path(), packed_.Path()); }
  void Restart() { manager_ = &Services::Set(std::make_shared<AssetBundleManager>()); }

  /// Changes the next answers to requests for that file.
  void Disturb(const std::string& name, std::function<void(HttpReply&)> what, int times = 1000) {
    faults_[name] = {std::move(what), times};
  }

  AssetBundleManager::StartUp Options() {
    AssetBundleManager::StartUp start;
    start.assetServerURL = server_.Root() + '/';
    start.buildVersion = "7";
    start.assetBundleVersion = 3;
    start.progressCallback = [this](float progress, const std::string&) { progress_.push_back(progress); };
    return start;
  }
  /// Returns "ready" or the number of the failure.
  std::string Start(std::vector<std::string> needed = {}) {
    auto options = Options();
    options.initialBundleDownloads = std::move(needed);
    return StartWith(std::move(options));
  }
  std::string StartWith(AssetBundleManager::StartUp options) {
    asked_.clear();
    const auto started = manager_->InitializeAssetBundleManager(std::move(options));
    // At most 600 turns of 0.1, or 60 in all, so that a lost answer gives "hangs" and not an
    // endless test.
    for (int i = 0; i < 600 && !started.IsSet(); ++i) driver_.RunFor(0.1);
    if (!started.IsSet()) return "hangs";
    // Null means success. In the tests below 0 comes from a full disk, 1 from the network, and 2
    // and 3 from open questions to the player.
    return started.Get() ? std::to_string(static_cast<int>(started.Get()->statusCode)) : "ready";
  }
  /// Returns the text, or the error in brackets.
  std::string Load(const std::string& bundle, const std::string& name) {
    const auto answer = Assets::Load(bundle, name);
    for (int i = 0; i < 600 && !answer.IsSet(); ++i) driver_.RunFor(0.1);
    if (!answer.IsSet()) return "hangs";
    return answer.Get() ? std::string(answer.Get().asset.Text()) : '[' + answer.Get().error + ']';
  }

  struct Fault {
    std::function<void(HttpReply&)> what;
    int times;
  };
  engine::TemporaryFolder source_, packed_;
  engine::Driver driver_{{.offScreen = true}};
  std::vector<std::string> asked_;
  std::map<std::string, Fault> faults_;
  HttpServer server_;
  AssetBundleManager* manager_ = nullptr;
  std::vector<float> progress_;
  std::unique_ptr<LogLines> log_ = std::getenv("SHOW") ? nullptr : std::make_unique<LogLines>();
};

TEST_F(AssetBundleManagerTest, DownloadsWhatTheStartNeedsAndTheRestOnDemand) {
  EXPECT_EQ(Start({"arena"}), "ready");
  EXPECT_EQ(Preferences::GetInt("AssetBundleVersion"), 3);
  // The list comes first, then arena, then the bundle that arena depends on.
  EXPECT_EQ(asked_, (std::vector<std::string>{"Android", "arena", "sky"}));
  EXPECT_TRUE(std::ranges::is_sorted(progress_));
  EXPECT_TRUE(Assets::Read("Arena", "ARENA"));
  EXPECT_FALSE(Assets::Read("gamedata", "heroes"));

  EXPECT_EQ(Load("gamedata", "heroes"), "key\nknight\n");
  EXPECT_TRUE(Assets::Read("gamedata", "heroes"));
  EXPECT_EQ(Load("gamedata", "none"), "[The bundle 'gamedata' has no asset 'none']");

  Restart();  // another run of the program
  EXPECT_EQ(Start({"arena"}), "ready");
  // The files survived, so only the list is fetched, which shows whether they are current.
  EXPECT_EQ(asked_, std::vector<std::string>{"Android"});
}

TEST_F(AssetBundleManagerTest, OnlyWhatChangedIsDownloadedAgain) {
  Start({"arena", "gamedata"});
  Put("gamedata/heroes.csv", "key\nqueen\n");
  Pack();
  EXPECT_EQ(Start({"arena", "gamedata"}), "ready");
  EXPECT_EQ(asked_, (std::vector<std::string>{"Android", "gamedata"}));
  EXPECT_EQ(Assets::Read("gamedata", "heroes").Text(), "key\nqueen\n");
  // The four are arena, its dependency sky, gamedata and the list. The old gamedata must be gone.
  const auto files = Files::List(Files::DataFolder() / "bundles");
  EXPECT_EQ(files.size(), 4u) << "one version of each bundle, and their list";
  EXPECT_EQ(files[0], BundleManifest::name) << "another program may be reading it";
}

TEST_F(AssetBundleManagerTest, ANewVersionReplacesTheTemplatesInUse) {
  using TemplatePtr = std::shared_ptr<const engine::Template>;
  for (const char* name : {"old", "new"}) {
    Put("scn_feast/feast.json", R"({"name": ")" + std::string(name) + R"("})");
    Pack();
    ASSERT_EQ(Start({"scn_feast"}), "ready");
    // In the second round this must not return the template loaded in the first.
    const auto feast = Assets::Load<TemplatePtr>("scn_feast", "feast");
    driver_.RunFor(0.1);
    EXPECT_EQ(feast.Get().asset->Root().name, name);
  }
}

TEST_F(AssetBundleManagerTest, SpritesAreLoadedAgainAfterAFailedDownload) {
  const auto png = engine::WritePng({1, 1, {255, 255, 255, 255}});
  const char* bundles[] = {"events", "atlas-items"};  // a single picture, and one in an atlas
  for (const char* bundle : bundles)
    Put(std::string(bundle) + "/feast.png", {reinterpret_cast<const char*>(png.data()), png.size()});
  Pack();
  Services::Set(std::make_shared<SpriteLoaderManager>());
  const auto find = [this](const std::string& bundle) {
    // The first Find only begins to load, and the second sees the result.
    engine::Sprites::Find(bundle, "feast");
    driver_.RunFor(1);
    return engine::Sprites::Find(bundle, "feast") != nullptr;
  };

  // The next login loads them.
  for (const char* bundle : bundles)
    Disturb(
        bundle, [](HttpReply& reply) { reply.delaySeconds = 1000; }, 1);
  // The first login meets the delayed answers and finds nothing. The delay was for one answer, so
  // the second login gets the pictures.
  for (const bool found : {false, true}) {
    ASSERT_EQ(Start(), "ready");
    for (const char* bundle : bundles) EXPECT_EQ(find(bundle), found) << bundle;
  }

  // So does a later attempt after a network error.
  manager_->ClearBundleCache();
  ASSERT_EQ(Start(), "ready");
  for (const char* bundle : bundles) {
    Disturb(
        bundle, [](HttpReply& reply) { reply = {404}; }, 1);
    // One 404 is enough to fail. It is used up then, so the attempt after the wait succeeds.
    EXPECT_FALSE(find(bundle)) << bundle;
    driver_.RunFor(10);
    EXPECT_TRUE(find(bundle)) << bundle;
  }
  Services::Delete<SpriteLoaderManager>();
}

TEST_F(AssetBundleManagerTest, NetworkFaultsAreRetriedOrReported) {
  const auto cut = [](HttpReply& reply) { reply.cutAfter = 50'000; };
  // Flips one bit and keeps the length, so the content itself must be checked.
  const auto corrupt = [](HttpReply& reply) { reply.body[reply.body.size() / 2] ^= 1; };
  const auto missing = [](HttpReply& reply) { reply = {404, "none"}; };
  const auto empty = [](HttpReply& reply) { reply = {200, ""}; };
  const auto other = [](HttpReply& reply) { reply.body = "<html>Please log in to this hotel's network</html>"; };
  const struct {
    const char* name;
    std::function<void(HttpReply&)> what;
    int times;
    const char* result;
  } cases[] = {
      {"sky", cut, 2, "ready"},      {"sky", corrupt, 1, "ready"},    {"sky", corrupt, 1000, "1"},
      {"sky", missing, 1000, "1"},   {"sky", empty, 1000, "1"},       {"sky", other, 1000, "1"},
      {"Android", cut, 0, "ready"},  {"Android", corrupt, 1000, "1"}, {"Android", missing, 1000, "1"},
      {"Android", empty, 1000, "1"}, {"Android", other, 1000, "1"},
  };
  for (const auto& fault : cases) {
    // Without this, sky would come from the cache and the fault would not be met.
    manager_->ClearBundleCache();
    Disturb(fault.name, fault.what, fault.times);
    EXPECT_EQ(Start({"arena"}), fault.result) << fault.name << ' ' << (&fault - cases);
    // Three attempts at most: with two cut answers the third still succeeds.
    EXPECT_LE(std::ranges::count(asked_, fault.name), 3);
    faults_.clear();
    EXPECT_EQ(Start({"arena"}), "ready") << "after " << fault.name << ' ' << (&fault - cases);
    EXPECT_EQ(Assets::Read("sky", "sky").Bytes().size(), 200'000u);
  }
  // No answer comes within the 60 that Start waits, so the manager must give up by itself to
  // return 1 and not "hangs".
  server_.Handle("/", [](const HttpRequest&) { return HttpReply{.delaySeconds = 1e6}; });
  EXPECT_EQ(Start({"arena"}), "1");
}

TEST_F(AssetBundleManagerTest, ASilentServerIsNotAwaitedForEachBundle) {
  Start();
  for (const char* bundle : {"gamedata", "arena", "sky"})
    Disturb(
        bundle, [](HttpReply& reply) { reply.delaySeconds = 1e6; }, 1000);
  const double begin = Clock::Seconds();
  for (const char* bundle : {"gamedata", "arena", "sky"}) EXPECT_TRUE(Load(bundle, "heroes").starts_with('['));
  EXPECT_LT(Clock::Seconds() - begin, 60);
  Clock::Skip(TimeSpan::FromSeconds(30));
  const double later = Clock::Seconds();
  EXPECT_TRUE(Load("arena", "heroes").starts_with('['));
  EXPECT_LT(Clock::Seconds() - later, 6) << "the next stage of a battle must not stay black for long";
  AssetBundleManager::ForgetSilence();
  // This request belongs to the outage: its last attempt is already waiting on a silent answer
  // when the server recovers, so it still fails. A request made afterwards succeeds.
  const auto duringOutage = Assets::Load("arena", "heroes");
  driver_.RunFor(40);  // the last attempt has begun
  faults_.clear();
  AssetBundleManager::ForgetSilence();
  driver_.RunFor(10);
  EXPECT_TRUE(duringOutage.IsSet() && !duringOutage.Get());
  EXPECT_EQ(Load("gamedata", "heroes"), "key\nknight\n") << "the player may try again at once";
}

TEST_F(AssetBundleManagerTest, AFullDiskIsNotReportedAsABadConnection) {
  const auto cache = Files::DataFolder() / "bundles";
  std::filesystem::create_directories(cache);
  // Each thread writes new files under such a name first.
  const auto unfinished = [&](int thread) { return cache / (".unfinished-" + std::to_string(thread)); };
  // Writing to /dev/full fails as on a full disk. The 200 links cover thread numbers 0 to 199, and
  // since create_symlink throws when a name is taken, makeRoom has to come before the next fill.
  const auto fill = [&] {
    for (int i = 0; i < 200; ++i) std::filesystem::create_symlink("/dev/full", unfinished(i));
  };
  const auto makeRoom = [&] {
    for (int i = 0; i < 200; ++i) std::filesystem::remove(unfinished(i));
  };
  fill();
  EXPECT_EQ(Start({"gamedata"}), "0");
  makeRoom();
  EXPECT_EQ(Start({"gamedata"}), "ready");
  fill();
  EXPECT_EQ(Start({"gamedata"}), "ready") << "nothing must be downloaded";
  EXPECT_EQ(Load("speech", "hello"), "Hallo") << "loading works even if the disk is full";
  // No file could be kept, so the text must be obtainable again after unused bundles have left the
  // memory.
  manager_->UnloadUnusedAssets();
  EXPECT_EQ(Load("speech", "hello"), "Hallo");
  makeRoom();
}

TEST_F(AssetBundleManagerTest, AnInterruptedDownloadContinuesInTheNextRun) {
  // Three answers of 60,000 bytes use up the attempts of this start and leave most of the bundle
  // on disk.
  Disturb(
      "sky", [](HttpReply& reply) { reply.cutAfter = 60'000; }, 3);
  EXPECT_EQ(Start({"sky"}), "1");
  std::uintmax_t had = 0;
  for (const auto& file : std::filesystem::directory_iterator(Files::DataFolder() / "bundles")) had += file.file_size();
  EXPECT_GT(had, 100'000u);
  // Each answer is still cut. From the beginning the bundle would need four answers, one more than
  // a start asks for, so success shows that the stored part was used.
  Disturb("sky", [](HttpReply& reply) { reply.cutAfter = 60'000; });  // enough for the rest
  Restart();
  EXPECT_EQ(Start({"sky"}), "ready");
  // Compared outside EXPECT_EQ, which would print both texts of 200,000 bytes on failure.
  EXPECT_TRUE(Assets::Read("sky", "sky").Text() == Noise(200'000));
}

TEST_F(AssetBundleManagerTest, ThePlayerDecidesOnTheFullDownload) {
  const std::string ready = "ready", needsPermission = "2", offersAll = "3";
  auto offer = Options();
  offer.shouldOfferToEnableFullDownloads = true;
  EXPECT_EQ(StartWith(offer), offersAll);
  // The question comes after the list and before any bundle.
  EXPECT_EQ(asked_.size(), 1u);

  AssetBundleManager::SetShouldRequestFullDownload(true);
  EXPECT_EQ(Start({"arena"}), needsPermission);  // the needed bundles were downloaded all the same
  EXPECT_EQ(asked_.size(), 3u);
  manager_->userDeniedFullDownload = true;
  EXPECT_EQ(Start({"arena"}), ready);
  EXPECT_FALSE(manager_->AllAssetBundlesCached());

  manager_->userDeniedFullDownload = false;
  EXPECT_EQ(Start({"arena"}), needsPermission);
  manager_->hasUserPermissionToDownload = true;
  EXPECT_EQ(Start({"arena"}), ready);
  EXPECT_TRUE(manager_->AllAssetBundlesCached());
  // The permission holds for one start and is spent by it.
  EXPECT_FALSE(manager_->hasUserPermissionToDownload);
  EXPECT_EQ(StartWith(offer), ready);
}

TEST_F(AssetBundleManagerTest, TheCacheIsClearedOncePerBuildAndVersion) {
  auto options = Options();
  options.initialBundleDownloads = {"sky"};
  // Returns how often sky was downloaded: 1 after the cache was cleared, 0 if the file was still
  // there.
  const auto asked = [&](const char* build, int version) {
    options.buildVersion = build;
    options.cacheResetVersion = version;
    EXPECT_EQ(StartWith(options), "ready");
    return std::ranges::count(asked_, "sky");
  };
  EXPECT_EQ(asked("7", 0), 1);
  EXPECT_EQ(asked("7", 1), 1);
  // Build and version are remembered together, so a change of either clears the cache.
  EXPECT_EQ(Preferences::GetString("LastCacheResetVersion"), "7:1");
  EXPECT_EQ(asked("7", 1), 0);
  EXPECT_EQ(asked("8", 1), 1);
  AssetBundleManager::userRequestedToClearCache = true;
  // The wish is spent by this start, so the next one keeps the cache.
  EXPECT_EQ(asked("8", 1), 1);
  EXPECT_EQ(asked("8", 1), 0);
}

TEST_F(AssetBundleManagerTest, TheVariantOfThePlayersLanguageIsUsed) {
  manager_->ActiveVariants = {"hd", "de_de"};
  Start();
  EXPECT_EQ(Load("speech", "hello"), "Hallo");
  manager_->ActiveVariants = {"fr_fr"};
  Start();
  EXPECT_EQ(Load("Speech", "hello"), "Hallo");  // the first variant
}

TEST_F(AssetBundleManagerTest, BundlesStayAsLongAsTheyAreUsed) {
  Start();
  int ready = 0;
  const auto load = [&] {
    manager_->LoadAssetBundle("arena", [&](const BundlePtr& bundle, auto&) { ready += !!bundle; });
  };
  load();
  load();  // joins the download, and both count as one use
  EXPECT_FALSE(manager_->GetLoadedAssetBundle("arena"));
  driver_.RunFor(1);
  EXPECT_EQ(ready, 2);
  load();
  EXPECT_EQ(ready, 3);  // loaded already
  const AssetData arena = manager_->GetLoadedAssetBundle("arena")->Read("arena");

  // The joined pair and the third load make two uses. One is left after this, so the bundle stays.
  manager_->UnloadAssetBundle("arena");
  manager_->UnloadUnusedAssets();
  EXPECT_TRUE(manager_->GetLoadedAssetBundle("arena"));
  manager_->UnloadAssetBundle("ARENA");
  // No use is left, but the bundle goes only when unused assets are unloaded.
  EXPECT_TRUE(manager_->GetLoadedAssetBundle("arena"));
  manager_->UnloadUnusedAssets();
  EXPECT_FALSE(manager_->GetLoadedAssetBundle("arena"));
  // The asset data keeps its bytes alive after its bundle is gone.
  EXPECT_TRUE(arena.Text().ends_with("{}"));
  EXPECT_TRUE(Assets::Read("arena", "arena"));  // still on the device
}

TEST_F(AssetBundleManagerTest, EveryRequestIsAnsweredOnce) {
  std::vector<std::string> errors;
  const auto load = [&](const char* name) {
    manager_->LoadAssetBundle(name, [&](const BundlePtr&, const std::string& error) { errors.push_back(error); });
  };
  load("sky");
  EXPECT_EQ(errors, std::vector<std::string>{"The content bundles are not ready yet"});
  Start();
  Disturb(
      "sky", [](HttpReply& reply) { reply = {404}; }, 1);
  load("sky");
  driver_.RunFor(1);
  EXPECT_NE(errors.back().find("response code 404"), std::string::npos) << errors.back();
  EXPECT_EQ(manager_->GetAssetBundleDownloadProgressForAssetBundleName("sky"), -1);
  load("sky");  // a new attempt forgets the old error
  driver_.RunFor(1);
  EXPECT_EQ(errors.back(), "");
  load("none");
  EXPECT_EQ(errors.back(), "There is no bundle 'none'");

  load("gamedata");
  const auto start = manager_->InitializeAssetBundleManager(Options());
  // A new start ends the waiting request for gamedata at once, as the fifth answer. Deleting the
  // manager must not answer it again.
  EXPECT_EQ(errors.size(), 5u);
  Services::Delete<AssetBundleManager>();
  EXPECT_TRUE(start.IsSet());
  driver_.RunFor(5);
  EXPECT_EQ(errors.size(), 5u);
}

TEST_F(AssetBundleManagerTest, ACallbackMayDeleteTheManager) {
  Start();
  int called = 0;
  // Deleting the manager inside the first callback must leave the code that called it able to
  // finish, and the request for gamedata still gets its answer.
  manager_->LoadAssetBundle("arena", [&](auto&, auto&) { Services::Delete<AssetBundleManager>(), ++called; });
  manager_->LoadAssetBundle("gamedata", [&](auto&, auto&) { ++called; });
  driver_.RunFor(5);
  EXPECT_EQ(called, 2);
}

TEST_F(AssetBundleManagerTest, ADamagedCacheFileIsDownloadedAgain) {
  const auto damage = [](std::size_t fromEnd) {
    // The last name is the gamedata bundle, since the list comes first.
    const std::string name = Files::List(Files::DataFolder() / "bundles").back();
    std::string data = *Files::Read(Files::DataFolder() / "bundles" / name);
    data[data.size() - fromEnd] ^= 1;
    Files::Write(Files::DataFolder() / "bundles" / name, data);
  };
  Start({"gamedata"});
  for (const std::size_t where : {2, 30}) {  // in the table, and in the index
    damage(where);
    EXPECT_EQ(Start({"gamedata"}), "ready");
    EXPECT_EQ(Assets::Read("gamedata", "heroes").Text(), "key\nknight\n") << "needed bundles are checked at the start";
    // The start above has fetched a whole file, so this damages it anew and does not flip the same
    // bit back.
    damage(where);
    Start();
    EXPECT_EQ(Load("gamedata", "heroes"), "key\nknight\n") << "other bundles are checked when used";
  }
}

}  // namespace
}  // namespace corvane
