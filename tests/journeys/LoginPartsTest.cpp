#include <thread>

#include "app/DeviceIdentity.h"
#include "app/LoginConnection.h"
#include "app/LoginSlideshow.h"
#include "app/events.h"
#include "engine/files/TemporaryFolder.h"
#include "foundation/QxGukey.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

using engine::Files;

TEST(DeviceIdentity, IsMadeOnceAndReplacedOnlyIfInvalid) {
  const engine::TemporaryFolder folder;
  Files::SetDataFolder(folder.Path());
  const auto file = folder / "resource0812.pi";
  const std::string made = GetOrCreateUniqueIdentity();
  EXPECT_TRUE(QxGukey::IsGukey(made));
  EXPECT_EQ(GetOrCreateUniqueIdentity(), made);
  EXPECT_EQ(Files::Read(file), made);

  const std::string foreign(32, 'A');
  Files::Write(file, foreign);
  EXPECT_EQ(GetOrCreateUniqueIdentity(), foreign);

  const LogLines log;
  const std::string damaged = made.substr(1);
  Files::Write(file, damaged);
  const std::string fresh = GetOrCreateUniqueIdentity();
  EXPECT_NE(fresh, made);
  EXPECT_EQ(Files::Read(file), fresh);
  EXPECT_EQ(Files::Read(folder / "resource0812.pi.rejected"), damaged);
  EXPECT_TRUE(log.Contain("invalid gukey"));
  for (const std::string& secret : {damaged, fresh}) EXPECT_FALSE(log.Contain(secret));

  std::filesystem::remove(file);
  std::filesystem::create_directory(file);  // exists, but cannot be read
  EXPECT_THROW(GetOrCreateUniqueIdentity(), Error);
  Files::SetDataFolder({});
}

TEST(DeviceIdentity, IsSharedByParallelStartsAndReadableOnlyByItsOwner) {
  for (int round = 0; round < 10; ++round) {
    const engine::TemporaryFolder folder;
    Files::SetDataFolder(folder.Path());
    std::array<std::string, 8> made;
    {
      std::vector<std::jthread> starts;
      for (std::string& identity : made) starts.emplace_back([&] { identity = GetOrCreateUniqueIdentity(); });
    }
    EXPECT_EQ(made, [&] {
      decltype(made) same;
      same.fill(*Files::Read(folder / "resource0812.pi"));
      return same;
    }());
    EXPECT_EQ(std::filesystem::status(folder / "resource0812.pi").permissions(), std::filesystem::perms(0600));
  }
  Files::SetDataFolder({});
}

TEST(LoginConnection, TellsTheTimeZone) {
  const std::pair<int, const char*> cases[] = {
      {120, "UTC+02:00"}, {330, "UTC+05:30"}, {345, "UTC+05:45"}, {-300, "UTC-05:00"}, {0, "UTC00:00:"}};
  for (const auto& [minutes, text] : cases) EXPECT_EQ(TimeZoneText(minutes), text);
}

TEST(LoginSlideshow, TurnsItsPagesDuringLargeDownloads) {
  const LogLines log;
  realm::Realm realm({.content = Game::Content()});
  realm.Disturb(realm::Fault::Parse("drop:QxLogin_LoginPlayerRequest"));  // keeps the login screen open
  Game game(realm.LaunchRoot());
  const auto middle = [&] {
    for (const auto* page : game.Front().Find("slideShow")->Children())
      if (page->GetPlace().position.x == 0) return page->Name();
    return std::string();
  };
  EventManager::Fire(RequestShowLoginLoadingScreens(9));
  EXPECT_EQ(middle(), "");
  EventManager::Fire(RequestShowLoginLoadingScreens(10));
  EXPECT_EQ(middle(), "LoginPageHeroes");
  game.driver.RunFor(11);
  EXPECT_EQ(middle(), "LoginPageIsles");
  EXPECT_TRUE(engine::Touch::ClickOn(*game.Front().Find("slideShow/LoginPageIsles/Previous")));
  game.driver.RunFor(3);
  EXPECT_EQ(middle(), "LoginPageHeroes");
}

}  // namespace
}  // namespace corvane
