#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "engine/device/Device.h"
#include "engine/device/PlayerServices.h"
#include "engine/files/TemporaryFolder.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "services/AlarmsStandIn.h"
#include "services/KestoGPGServices.h"
#include "services/LocalNotificationsManager.h"
#include "support/ScreenFaults.h"
#include "ui/screens/CorvaneScreenDirector.h"
#include "ui/screens/Examples.h"
#include "ui/screens/SystemDialogController.h"

namespace corvane {
namespace {

using realm::Realm;

/// One player with several phones, all signed in to the same player service.
class PlayerServicesJourney : public testing::Test {
 protected:
  PlayerServicesJourney() { BuildConfig::Set("PLAYER_SERVICES_FOLDER", (shared / "player").string()); }
  ~PlayerServicesJourney() override { BuildConfig::Set("PLAYER_SERVICES_FOLDER", nullptr); }

  static bool CanBegin(Game& game) {
    return game.Until([&] {
      engine::SceneObject* play = game.Front().Find("PlayButton");
      return play && play->ActiveInTree();
    });
  }

  const Realm realm{{.content = Game::Content()}};
  const engine::TemporaryFolder first, second, shared;
};

TEST_F(PlayerServicesJourney, AnAccountFollowsItsPlayerToANewPhone) {
  QxGukey account;
  {
    Game game(realm.LaunchRoot(), first.Path(), Lessons::On);
    ASSERT_TRUE(CanBegin(game));
    account = LocalPlayer().KesplayerGukey();
    EXPECT_EQ(ScreenFaults::Of(game.Front()), std::vector<std::string>());
    ASSERT_TRUE(game.Tap("signInButton"));
    const auto offer = [] { return CorvaneScreenDirector::Director().CurrentSystemDialog(); };
    ASSERT_TRUE(game.Until(offer)) << "nobody offers to link the account";
    offer()->DialogDidConfirm();
    game.driver.RunFor(1);
  }
  Game game(realm.LaunchRoot(), second.Path(), Lessons::On);
  ASSERT_TRUE(CanBegin(game));
  EXPECT_NE(LocalPlayer().KesplayerGukey(), account);
  ASSERT_TRUE(game.Tap("signInButton"));
  ASSERT_TRUE(game.Until([&] { return Session::Current().LoggedIn() && LocalPlayer().KesplayerGukey() == account; }));
  EXPECT_TRUE(KestoGPGServices::Instance().IsAuthenticated());
}

TEST_F(PlayerServicesJourney, AnInvalidSavedGameIsIgnored) {
  engine::Files::Write(shared / "player" / KestoGPGServices::SAVED_GAME_NAME, "../../somebody");
  Game game(realm.LaunchRoot(), first.Path(), Lessons::On);
  ASSERT_TRUE(CanBegin(game));
  const QxGukey account = LocalPlayer().KesplayerGukey();
  ASSERT_TRUE(game.Tap("signInButton"));
  game.driver.RunFor(2);
  EXPECT_TRUE(Session::Current().LoggedIn());
  Session::Current().ForceLogout("test");
  ASSERT_TRUE(CanBegin(game));
  EXPECT_EQ(LocalPlayer().KesplayerGukey(), account);
}

TEST_F(PlayerServicesJourney, PlayersCanLogInIfThePlayerServiceNeverAnswers) {
  struct Mute final : engine::PlayerServices {
    void SignIn(bool, std::function<void(bool)>) override {}
    void SignOut() override {}
    bool IsSignedIn() const override { return false; }
    void ReadSavedGame(const std::string&, std::function<void(const std::optional<std::string>&)>) override {}
    void WriteSavedGame(const std::string&, const std::string&, std::function<void(bool)>) override {}
    void DeleteSavedGame(const std::string&, std::function<void(bool)>) override {}
    void ReportProgress(const std::string&, float) override {}
  };
  Game game(realm.LaunchRoot(), first.Path());
  ASSERT_TRUE(game.SeesMap());
  engine::PlayerServices::SetCurrent(std::make_unique<Mute>());
  const auto earlier = KestoGPGServices::Instance().GPGSignInAndLoadNetworkID(true);
  Session::Current().ForceLogout("test");
  EXPECT_TRUE(game.SeesMap());
  EXPECT_TRUE(earlier.IsSet() && !earlier.Get()) << "the second sign-in replaces the first";
}

TEST(ReminderJourney, RemindersWaitWhileTheGameIsInTheBackground) {
  std::string player = *engine::Files::Read("realm/players/experienced.json");
  constexpr std::string_view muchEnergy = "\"energy\": 60";
  player.replace(player.find(muchEnergy), muchEnergy.size(), "\"energy\": 1");
  const Realm realm({.content = Game::Content(), .newPlayer = player});
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesMap());
  game.driver.RunFor(3);
  const auto waiting = [] { return static_cast<const AlarmsStandIn&>(*engine::Alarms::Current()).Waiting(); };
  const auto find = [&](std::string_view id) {
    std::vector<engine::Alarms::Alarm> found = waiting();
    std::erase_if(found, [&](const engine::Alarms::Alarm& alarm) { return alarm.id != id; });
    return found;
  };
  EXPECT_EQ(waiting().size(), 0u);
  const DateTime full = LocalPlayer().CurrencyFullDate("energy");
  game.driver.SetFocused(false);
  const auto energy = find("energyFull");
  ASSERT_EQ(energy.size(), 1u);
  EXPECT_LT(std::abs((energy[0].due - full).TotalSeconds()), 2);
  ASSERT_EQ(find("riftDump").size(), 1u);
  EXPECT_EQ(find("riftDump")[0].due.TimeOfDay().Hours(), 0);
  EXPECT_EQ(find("retention1").size(), 1u) << "players who stay away are reminded";
  for (const auto& alarm : waiting()) EXPECT_EQ(alarm.text.find("notif_"), std::string::npos) << alarm.text;
  game.driver.SetFocused(true);
  EXPECT_EQ(waiting().size(), 0u);
  LocalNotificationsManager::SetNotificationsEnabled(false);
  game.driver.SetFocused(false);
  EXPECT_EQ(waiting().size(), 0u);
}

TEST(ShareJourney, AFilmOfAHeroCanBeShared) {
  Realm realm({.content = Game::Content()});
  realm.EditLaunch([](JsonObject& reply) { reply.GetObject("clientvars").Put("GIFResolution", 120); });
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesMap());
  static std::string opened;
  engine::Device::Current().browser = [](const std::string& address) { opened = address; };
  Examples::Open("CharacterSummaryDialog");
  game.driver.RunFor(2);
  ASSERT_TRUE(game.Tap("shareButton"));
  ASSERT_TRUE(game.Until([] { return !opened.empty(); }));
  const std::string film = engine::Files::Read(opened.substr(std::string_view("file://").size())).value_or("");
  EXPECT_TRUE(film.starts_with(std::string("GIF89a\x78\0\x78\0", 10)));
  EXPECT_EQ(film.back(), ';') << "the film is incomplete";
  EXPECT_TRUE(game.Front().Find("shareButton")->ActiveSelf()) << "the film cannot be shared again";
}

}  // namespace
}  // namespace corvane
