#include "assets/AssetBundleManager.h"
#include "battle/units/CharacterXML.h"
#include "engine/files/TemporaryFolder.h"
#include "gamedata/Definitions.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "session/Dialogs.h"
#include "session/Session.h"
#include "support/LogLines.h"
#include "support/ScreenFaults.h"

namespace corvane {
namespace {

namespace fs = std::filesystem;
using realm::Fault;
using realm::Realm;

class StartJourney : public testing::Test {
 protected:
  const fs::path content = Game::Content();
  const engine::TemporaryFolder folder;
  LogLines log;
};

TEST_F(StartJourney, TheSecondStartDownloadsNothing) {
  {
    const Realm realm({.content = content});
    Game game(realm.LaunchRoot(), folder / "data");
    ASSERT_TRUE(game.SeesHeroes()) << log.Text();
    game.driver.RunFor(2);
    EXPECT_TRUE(game.Tap("CharacterChooserScrollViewContentCell-0"));
    game.driver.RunFor(1);
    EXPECT_NE(game.Reads("characterNameText"), "");
    EXPECT_EQ(ScreenFaults::Of(game.Front()), std::vector<std::string>());
    EXPECT_TRUE(game.Until([] { return !Services::Get<AssetBundleManager>().IsLoadingAssets(); }));
  }
  // This realm has only the list of its content.
  fs::create_directory(folder / "list");
  fs::copy(content / "AssetBundleManifest", folder / "list");
  const Realm realm({.content = folder / "list"});
  Game game(realm.LaunchRoot(), folder / "data");
  ASSERT_TRUE(game.SeesHeroes()) << log.Text();
  game.driver.RunFor(2);
  EXPECT_TRUE(game.Tap("CharacterChooserScrollViewContentCell-0"));
  game.driver.RunFor(1);
  EXPECT_FALSE(log.Contain("Error ")) << log.Text();
}

// The player is told about every failure and can try again.
TEST_F(StartJourney, AFailedStartCanBeRetried) {
  fs::copy(content, folder / "content", fs::copy_options::recursive);
  const fs::path bundle = folder / "content/gamedata";
  const std::string sound = *engine::Files::Read(bundle);
  Realm realm({.content = folder / "content"});
  std::string launchRoot;
  const struct {
    const char* name;
    std::function<void()> disturb;
    std::function<void()> mend = [] {};
  } cases[] = {
      {"no realm", [&] { launchRoot = "http://127.0.0.1:1/"; },
       [&] { BuildConfig::Set("PLATFORM_CANVAS_URL", realm.LaunchRoot()); }},
      {"refused launch", [&] { realm.EditLaunch([](JsonObject& reply) { reply.Put("success", false); }); },
       [&] { realm.EditLaunch(nullptr); }},
      {"strange launch", [&] { realm.EditLaunch([](JsonObject& reply) { reply.Remove("playerGukey"); }); },
       [&] { realm.EditLaunch(nullptr); }},
      {"damaged download", [&] { engine::Files::Write(bundle, std::string(sound.size(), 'x')); },
       [&] { engine::Files::Write(bundle, sound); }},
      {"refused login", [&] { realm.Disturb(Fault::Parse("refuse=error_authentication:QxLogin_LoginPlayerRequest")); }},
      {"no answer", [&] { realm.Disturb(Fault::Parse("drop:QxHero_HeroLoginDataRequest")); }},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    launchRoot = realm.LaunchRoot();
    c.disturb();
    Game game(launchRoot);
    ASSERT_TRUE(game.SeesDialog());
    game.driver.RunFor(1);
    EXPECT_EQ(game.Reads("DialogTitleText"), "You could not be logged in");
    EXPECT_EQ(game.Reads("DialogMessage").find('_'), std::string::npos)
        << "a text key: " << game.Reads("DialogMessage");
    EXPECT_EQ(ScreenFaults::Of(game.Front()), std::vector<std::string>());
    c.mend();
    EXPECT_TRUE(game.Tap("ConfirmButton"));
    EXPECT_TRUE(game.SeesHeroes());
  }
}

TEST_F(StartJourney, AConnectionErrorLeadsBackThroughTheLogin) {
  Realm realm({.content = content});
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesHeroes());
  EXPECT_TRUE(Session::Current().LoggedIn());
  Dialogs::Current().PresentBasicConnectionErrorDialog("error_cannotconnect");
  ASSERT_TRUE(game.SeesDialog());
  game.driver.RunFor(1);
  EXPECT_TRUE(game.Tap("ConfirmButton"));
  EXPECT_FALSE(Session::Current().LoggedIn());
  EXPECT_TRUE(game.SeesHeroes());
}

TEST_F(StartJourney, AnErrorReachesTheLogServiceOncePerLogin) {
  Realm realm({.content = content});
  Game game(realm.LaunchRoot());
  const auto recordsAfterTwoErrors = [&] {
    for (int i = 0; i < 2; ++i) Logger::Error("A sword is lost", Logger::LocalAndRemote);
    game.driver.RunFor(4);
    std::ptrdiff_t records = 0;
    for (const std::string& batch : realm.Posted("/bulk/"))
      for (std::size_t at = 0; (at = batch.find("A sword is lost", at)) != batch.npos; ++at) ++records;
    return records;
  };
  ASSERT_TRUE(game.SeesHeroes());
  EXPECT_EQ(recordsAfterTwoErrors(), 1);
  EXPECT_NE(realm.Posted("/bulk/").back().find(R"("networkProtocol":"ENet")"), std::string::npos);
  Session::Current().ForceLogout("test");
  EXPECT_EQ(recordsAfterTwoErrors(), 2);
}

TEST_F(StartJourney, DefinitionsAreForgottenWhenMemoryRunsLow) {
  const Realm realm({.content = content});
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesHeroes());
  const auto knight = Definitions::Load<CharacterXML>("knight_fire");
  EXPECT_EQ(Definitions::Load<CharacterXML>("knight_fire"), knight);
  game.driver.ReportLowMemory();
  EXPECT_NE(Definitions::Load<CharacterXML>("knight_fire"), knight);
}

}  // namespace
}  // namespace corvane
