#include <thread>

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/events.h"
#include "account/items/Building.h"
#include "account/items/Equipment.h"
#include "app/LoginConnection.h"
#include "app/LoginManager.h"
#include "app/events.h"
#include "assets/AssetBundleManager.h"
#include "battle/units/Character.h"
#include "engine/device/Device.h"
#include "engine/files/Preferences.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/ui/InputField.h"
#include "foundation/Clock.h"
#include "journeys/Game.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"
#include "protocol/building.h"
#include "protocol/hero.h"
#include "protocol/pushnotification.h"
#include "protocol/quest.h"
#include "protocol/systemmessage.h"
#include "realm/Realm.h"
#include "support/LogLines.h"
#include "support/ScreenFaults.h"

namespace corvane {
namespace {

using realm::Fault;
using realm::Realm;

class LoginJourney : public testing::Test {
 protected:
  LoginManager& Manager() { return Services::Get<LoginManager>(); }
  bool IsIn() { return Manager().LoggedIn(); }
  bool HasDialog() { return ScreenDirector::Director().CurrentDialog() != nullptr; }
  /// Changes the name on the profile page.
  static void TakeName(Game& game, const std::string& name) {
    for (const char* leadsOn : {"account", "nameEditButton", "ConfirmButton", "ConfirmButton", "close"}) {
      game.driver.RunFor(1);
      if (const auto* field = game.Front().Find("InputField"); field && field->ActiveInTree())
        field->Get<engine::InputField>()->SetText(name);
      EXPECT_TRUE(game.Tap(leadsOn)) << leadsOn;
    }
  }

  LogLines log;
  Realm realm{{.content = Game::Content()}};
};

TEST_F(LoginJourney, AConnectionLostAtAnyStepCanBeRetried) {
  const char* requests[] = {"QxLogin_ConnectMessage",
                            "QxLogin_LoginPlayerRequest",
                            "QxAccount_DateRequest",
                            "QxAccount_AccountLoginDataRequest",
                            "QxAccount_CurrencyLoginDataRequest",
                            "QxWorldMap_LoginDataRequest",
                            "QxBuilding_BuildingLoginDataRequest",
                            "QxHero_HeroLoginDataRequest",
                            "QxEquipment_EquipmentLoginDataRequest",
                            "QxEquipment_JewelLoginDataRequest",
                            "QxGuild_GetMyGuildInfoRequest",
                            "QxAccount_GetMyPerksRequest",
                            "QxQuest_LoginDataRequest",
                            "QxFriends_ListFriendsRequest",
                            "QxAccount_GetTestingGroupsRequest",
                            "QxCopyCSVRequest",
                            "QxAccount_SetFirstLoadCompleteDateMessage",
                            "QxLogin_ClientReadyRequest"};
  std::vector<std::string> cuts;
  for (const char* request : requests) cuts.push_back(std::string("hangup:") + request);
  for (const char* request : {"QxLogin_LoginPlayerRequest", "QxGuild_GetMyGuildInfoRequest"})
    cuts.push_back(std::string("hangup=answered:") + request);  // so that the next request has no connection
  std::optional<Game> game;
  for (const std::string& cut : cuts) {
    SCOPED_TRACE(cut);
    realm.Disturb(Fault::Parse(cut));
    if (game)
      EXPECT_TRUE(game->Tap("ConfirmButton"));
    else
      game.emplace(realm.LaunchRoot());
    ASSERT_TRUE(game->Until([this] { return !HasDialog(); }));
    ASSERT_TRUE(game->SeesDialog()) << log.Text();
    EXPECT_FALSE(IsIn());
    game->driver.RunFor(1);
    EXPECT_EQ(game->Reads("DialogTitleText"), "You could not be logged in");
  }
  EXPECT_TRUE(game->Tap("ConfirmButton"));
  EXPECT_TRUE(game->SeesHeroes());
  EXPECT_TRUE(IsIn());
}

TEST_F(LoginJourney, ALoginGoesOnAfterASleep) {
  Game game(realm.LaunchRoot());
  for (const char* step : {"finding_server", "loading_account_data", "logged_in"}) {
    SCOPED_TRACE(step);
    ASSERT_TRUE(game.Until([&] { return log.Contain(std::string("Login: ") + step); }));
    game.driver.Sleep(60);
  }
  const auto isOver = [this] { return HasDialog() || ScreenDirector::Director().IsScreenActive("WorldMap"); };
  EXPECT_TRUE(game.Until(isOver));
  EXPECT_FALSE(HasDialog()) << log.Text();
  EXPECT_GT(Manager().LoginAttemptsSinceAppLaunch(), 1) << "no sleep interrupted the login";
}

TEST_F(LoginJourney, BlockedUdpIsDetectedOnce) {
  Game game(realm.LaunchRoot());
  const auto goesOnWhile = [&](ProtocolType protocol) {
    while (LastProtocol() == protocol) {
      game.driver.Step();
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
  };
  goesOnWhile(ProtocolType::ENet);  // may be left from an earlier test
  goesOnWhile(ProtocolType::TCP);
  realm.Disturb(Fault::Parse("drop:QxLogin_ConnectMessage"));
  ASSERT_TRUE(game.SeesHeroes());
  EXPECT_TRUE(log.Contain("Cannot reach the server over ENet"));
  EXPECT_EQ(LastProtocol(), ProtocolType::TCP);
  realm.HangUp();
  ASSERT_TRUE(game.Until([this] { return !IsIn(); }));
  ASSERT_TRUE(game.Until([this] { return IsIn(); }));
  EXPECT_EQ(LastProtocol(), ProtocolType::TCP);
}

// Data of refused answers is ignored. Without the essential data the login fails.
TEST_F(LoginJourney, RefusedDataIsNotUsed) {
  constexpr std::pair<const char*, const char*> needed[] = {
      {"QxAccount_AccountLoginDataRequest", "Your logbook could not be read."},
      {"QxAccount_CurrencyLoginDataRequest", "Your purse could not be loaded."},
      {"QxWorldMap_LoginDataRequest", "The world map could not be loaded."},
      {"QxHero_HeroLoginDataRequest", "Your heroes could not be loaded."},
      {"QxQuest_LoginDataRequest", "Your quests could not be loaded."}};
  for (const auto& [request, words] : needed) realm.Disturb(Fault::Parse(std::string("refuse:") + request));
  realm.Disturb(Fault::Parse("refuse:QxGuild_GetMyGuildInfoRequest:-1"));
  Game game(realm.LaunchRoot());
  for (const auto& [request, words] : needed) {
    SCOPED_TRACE(request);
    ASSERT_TRUE(game.SeesDialog());
    game.driver.RunFor(1);
    EXPECT_EQ(game.Reads("DialogMessage"), words);
    EXPECT_TRUE(game.Tap("ConfirmButton"));
    ASSERT_TRUE(game.Until([this] { return !HasDialog(); }));
  }
  ASSERT_TRUE(game.SeesHeroes());
  EXPECT_FALSE(LocalPlayer().Get<AccountGuild>().HasGuild());
  EXPECT_FALSE(LocalPlayer().getAllHeroes().empty());
}

// The launch service can refuse everybody or only this player. Each reason has its own message and button.
TEST_F(LoginJourney, EachLaunchRefusalHasItsOwnMessage) {
  static std::string opened;
  engine::Device::Current().browser = [](const std::string& page) { opened = page; };
  const struct {
    const char* errorCode;
    const char* title;
    const char* opens;
  } cases[] = {{"maintenance", "Closed for repairs", ""},
               {"geoblocked", "Not available here", ""},
               {"banned", "Account suspended", "https://help.example/"},
               {"unsupportedClientVersion", "There is a new version", "https://store.example/"}};
  std::optional<Game> game;
  for (const auto& c : cases) {
    SCOPED_TRACE(c.errorCode);
    realm.EditLaunch([code = c.errorCode](JsonObject& reply) {
      reply = {{"success", false},
               {"errorCode", code},
               {"clientvars", JsonObject{{"supportUrl", "https://help.example/"},
                                         {"googlePlayAppStoreId", "https://store.example/"}}}};
    });
    if (game)
      Manager().ForceLogout("test");
    else
      game.emplace(realm.LaunchRoot());
    ASSERT_TRUE(game->SeesDialog());
    game->driver.RunFor(1);
    EXPECT_EQ(game->Reads("DialogTitleText"), c.title);
    realm.EditLaunch(nullptr);
    opened.clear();
    EXPECT_TRUE(game->Tap("ConfirmButton"));
    EXPECT_EQ(opened, c.opens);
    EXPECT_TRUE(game->SeesHeroes());
  }
}

TEST_F(LoginJourney, LosingTheConnectionBeforeTheGameIsEnteredIsAFailedLogin) {
  realm.EditLaunch([](JsonObject& reply) { reply.Put("country", "KR"); });
  Game game(realm.LaunchRoot());
  const auto second = Manager().Login(nullptr);  // must not disturb the first login
  ASSERT_TRUE(second.IsSet());
  EXPECT_EQ(second.Get()->status, QxLogin_LoginStatus::STATUS_LOGIN_UNABLE_TO_BEGIN);
  const auto losesTheLineAndTriesAgain = [&](const char* closesTheDialogBefore) {
    realm.HangUp();
    ASSERT_TRUE(game.Until([this] { return !IsIn(); }));
    EXPECT_TRUE(!closesTheDialogBefore || game.Tap(closesTheDialogBefore));
    game.driver.RunFor(1);
    ASSERT_TRUE(game.SeesDialog());
    game.driver.RunFor(1);
    EXPECT_EQ(game.Reads("DialogTitleText"), "You could not be logged in");
    EXPECT_TRUE(game.Tap("ConfirmButton"));
  };
  ASSERT_TRUE(game.Until([this] { return IsIn(); }));  // the progress bar is still filling
  losesTheLineAndTriesAgain(nullptr);
  ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsDialogActive("TermsOfService"); }));
  game.driver.RunFor(1);
  losesTheLineAndTriesAgain("accept");
  EXPECT_TRUE(game.SeesHeroes());
  EXPECT_TRUE(IsIn());
}

TEST_F(LoginJourney, AConnectionLostRightAfterTheFirstPlayIsRestored) {
  Game game(realm.LaunchRoot(), {}, Lessons::On);
  ASSERT_TRUE(game.Until([&] { return game.Front().Find("PlayButton")->ActiveInTree(); }));
  game.driver.RunFor(1);
  EXPECT_TRUE(game.Tap("PlayButton"));
  // The first battle begins to load while the login screen is still open.
  for (int i = 0; i < 30 && !ScreenDirector::Director().IsWaitingShieldActive(); ++i) game.driver.Step();
  EXPECT_TRUE(ScreenDirector::Director().IsScreenActive("LoginScreen"));
  EXPECT_EQ(game.Reads("StatusText"), "Setting the course...");
  realm.HangUp();
  EXPECT_TRUE(game.Until([] { return ScreenDirector::Director().IsScreenActive("Combat"); })) << log.Text();
}

TEST_F(LoginJourney, ANewPlayerAcceptsTheTermsTakesANameAndIsKnownAfterwards) {
  realm.EditLaunch([](JsonObject& reply) { reply.Put("country", "KR"); });
  realm.On<QxQuest_LoginDataRequest>(
      [](const QxQuest_LoginDataRequest&, realm::Player&) { return QxQuest_LoginDataResponse(); });
  const engine::TemporaryFolder data;
  for (const bool first : {true, false}) {
    Game game(realm.LaunchRoot(), data.Path(), Lessons::On);
    if (first) {
      ASSERT_TRUE(game.SeesDialog()) << log.Text();
      game.driver.RunFor(1);
      EXPECT_EQ(ScreenFaults::Of(game.Front()), std::vector<std::string>());
      EXPECT_TRUE(game.Tap("accept"));
    }
    ASSERT_TRUE(game.Until([&] { return !HasDialog() && game.Front().Find("PlayButton")->ActiveInTree(); }));
    game.driver.RunFor(1);
    EXPECT_EQ(ScreenFaults::Of(game.Front()), std::vector<std::string>());
    EXPECT_TRUE(game.Tap("PlayButton"));
    ASSERT_TRUE(game.SeesMap());
    if (first) TakeName(game, "Cassa");
    EXPECT_EQ(LocalPlayer().AccountName(), "Cassa");
  }
}

TEST_F(LoginJourney, ThePlayerDecidesWhetherEverythingIsDownloaded) {
  realm.EditLaunch([](JsonObject& reply) {
    JsonObject variables = reply.GetObject("clientvars");
    variables.Put("MinimumFullDownloadingRequestLevel", 0);
    reply.Put("clientvars", variables);
  });
  const auto answers = [&](Game& game, const char* title, const char* button) {
    ASSERT_TRUE(game.SeesDialog());
    game.driver.RunFor(1);
    EXPECT_EQ(game.Reads("DialogTitleText"), title);
    EXPECT_TRUE(game.Tap(button));
  };
  const auto hasAll = [] { return Services::Get<AssetBundleManager>().AllAssetBundlesCached(); };
  {
    Game game(realm.LaunchRoot());
    answers(game, "Download everything?", "ConfirmButton");
    answers(game, "More to download", "ConfirmButton");
    ASSERT_TRUE(game.SeesHeroes());
    EXPECT_TRUE(hasAll());
  }
  const engine::TemporaryFolder data;
  {
    Game game(realm.LaunchRoot(), data.Path());
    answers(game, "Download everything?", "CancelButton");
    ASSERT_TRUE(game.SeesHeroes());
    EXPECT_FALSE(hasAll());
  }
  Game game(realm.LaunchRoot(), data.Path());
  ASSERT_TRUE(game.SeesHeroes());  // without being asked again
}

TEST_F(LoginJourney, ServerMessagesBeforeTheAccountIsReadyAreNotLost) {
  const auto gems = [] { return LocalPlayer().currency.getCurrency("hard_currency"); };
  const engine::TemporaryFolder data;
  realm.Disturb(Fault::Parse("push=QxSystemMessage_UpdateMessage:QxLogin_LoginPlayerRequest"));
  std::int64_t before = 0;
  for (const bool earns : {false, true}) {
    if (earns)
      realm.On<QxAccount_GetTestingGroupsRequest>([](const QxAccount_GetTestingGroupsRequest&, realm::Player& player) {
        player.Earn("hard_currency", 7);  // the client has already received the balances
        return QxAccount_GetTestingGroupsResponse();
      });
    Game game(realm.LaunchRoot(), data.Path());
    ASSERT_TRUE(game.SeesMap());
    EXPECT_TRUE(!earns || gems() == before + 7);
    before = gems();
  }
  EXPECT_FALSE(log.Contain("Unhandled message")) << log.Text();
}

TEST_F(LoginJourney, NewPlayersReadAnImportantSystemMessageBeforeTheyPlay) {
  Game game(realm.LaunchRoot());
  BuildConfig::Set("SYSTEM_MESSAGE_DIALOG", true);
  ASSERT_TRUE(game.SeesDialog("BasicDialog"));
  EXPECT_TRUE(ScreenDirector::Director().IsScreenActive("LoginScreen"));
  EXPECT_EQ(game.Reads("DialogMessage"), realm::Announcement().english);
}

TEST_F(LoginJourney, EnergyGrowsWhileTheProgramIsClosed) {
  const engine::TemporaryFolder data;
  const auto energy = [] { return LocalPlayer().currency.getCurrency("energy"); };
  std::int64_t left = 0;
  {
    Game game(realm.LaunchRoot(), data.Path());
    ASSERT_TRUE(game.SeesHeroes());
    realm.WithPlayers([id = LocalPlayer().KesplayerGukey()](realm::Players& players) {
      players.Find(id)->Pay("energy", 50);
      return 0;
    });
    game.driver.RunFor(1);
    left = energy();
  }
  Clock::Skip(TimeSpan::FromHours(1));
  Game game(realm.LaunchRoot(), data.Path());
  ASSERT_TRUE(game.SeesHeroes());
  EXPECT_GT(energy(), left);
  EXPECT_LT(LocalPlayer().GetLastCurrencyTick("energy"), LocalPlayer().CurrencyFullDate("energy"));
}

TEST_F(LoginJourney, TheClockRunsOnAfterTheGameWasInTheBackground) {
  Game game(realm.LaunchRoot());
  const auto looksAway = [&] {
    game.driver.SetFocused(false);
    game.driver.SetFocused(true);
  };
  const auto goesOn = [&] {
    const DateTime before = ClientTime::CurrentTime();
    game.driver.RunFor(1);
    return ClientTime::CurrentTime() > before;
  };
  ASSERT_TRUE(game.Until([] { return !CommsManager::Instance().CanConnect(); }));
  EXPECT_FALSE(IsIn());
  looksAway();
  ASSERT_TRUE(game.SeesMap());
  EXPECT_TRUE(goesOn());
  realm.Disturb(Fault::Parse("drop:QxAccount_DateRequest"));
  looksAway();
  game.driver.RunFor(12);
  EXPECT_TRUE(goesOn());
}

// The server announces new content to players on the map. After a lost connection, the next launch reports it.
TEST_F(LoginJourney, NewContentRequiresAFullLogin) {
  Game game(realm.LaunchRoot());
  for (const int version : {2, 3}) {
    SCOPED_TRACE(version);
    ASSERT_TRUE(game.SeesMap());
    game.driver.RunFor(3);
    EXPECT_FALSE(HasDialog());
    realm.EditLaunch([version](JsonObject& reply) {
      JsonObject variables = reply.GetObject("clientvars");
      variables.Put(engine::Device::Current().buildNumber + ":assetBundleVersion", version);
      reply.Put("clientvars", variables);
    });
    QxSystem_AssetBundleVersionChanged news;
    news.assetBundleVersion = version;
    // While a ranking loads, a shield blocks all taps. It stays if the connection is lost. The player must still be
    // able to confirm the dialog.
    const ShieldHold loading = ScreenDirector::Director().RequestWaitingShield();
    version == 2 ? realm.Push(news) : realm.HangUp();
    ASSERT_TRUE(game.SeesDialog());
    ScreenDirector::Director().PushScreenWithKey("Barracks");  // closes all dialogs
    game.driver.RunFor(2);
    EXPECT_EQ(HasDialog(), version == 3);
    EXPECT_FALSE(game.Tap("CharacterChooserScrollViewContentCell-0")) << "the shield blocks taps again";
    if (version == 2) ScreenDirector::Director().PopScreen();
    ASSERT_TRUE(game.SeesDialog());
    game.driver.RunFor(1);
    EXPECT_EQ(game.Reads("DialogMessage"), "There is new content. The game starts anew.");
    EXPECT_TRUE(game.Tap("ConfirmButton"));
  }
  ASSERT_TRUE(game.SeesMap());
  EXPECT_EQ(engine::Preferences::GetInt("AssetBundleVersion"), 3);
}

TEST_F(LoginJourney, TheServerLearnsWhereToSendNotifications) {
  std::vector<std::string> tokens;  // written by the realm's thread
  realm.On<QxPushNotification_UpdateDeviceTokenRequest>(
      [&](const QxPushNotification_UpdateDeviceTokenRequest& ask, realm::Player&) {
        tokens.push_back(ask.platform + ' ' + ask.deviceToken);
      });
  Game game(realm.LaunchRoot());
  EventManager::Fire(DeviceTokenReceived("early"));
  ASSERT_TRUE(game.SeesHeroes());
  EventManager::Fire(DeviceTokenReceived("late"));
  const auto received = [&] { return realm.WithPlayers([&](realm::Players&) { return tokens; }); };
  game.Until([&] { return received().size() > 1; });  // these requests have no answer that `RunFor` could wait for
  EXPECT_EQ(received(), (std::vector<std::string>{"aos early", "aos late"}));
}

TEST_F(LoginJourney, PlayersCanTryAgainIfTheMapCannotBeLoaded) {
  namespace fs = std::filesystem;
  const engine::TemporaryFolder content;
  const auto publish = [&](const fs::path& file) { fs::create_symlink(file, content.Path() / file.filename()); };
  const fs::path map = Game::Content() / "worldmapbase";
  for (const auto& file : fs::directory_iterator(Game::Content()))
    if (file.path() != map) publish(file.path());
  const Realm server({.content = content.Path()});
  Game game(server.LaunchRoot());
  ASSERT_TRUE(game.SeesMap());
  for (const bool isThere : {false, true}) {
    ASSERT_TRUE(game.SeesDialog());
    game.driver.RunFor(1);
    EXPECT_EQ(game.Reads("DialogMessage"),
              "The content of the game cannot be reached. Check your connection and try again.");
    if (isThere) publish(map);
    EXPECT_TRUE(game.Tap("ConfirmButton"));
  }
  EXPECT_TRUE(game.Until([&] { return game.TapOnMap("story_1"); }));
}

}  // namespace
}  // namespace corvane
