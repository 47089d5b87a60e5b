#include <thread>

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "account/items/Building.h"
#include "account/items/Equipment.h"
#include "app/LoginManager.h"
#include "assets/AssetBundleManager.h"
#include "battle/units/Character.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Toggle.h"
#include "features/guildwar/WarManager.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "features/profile/ChooseEmblemDialogController.h"
#include "features/rewards/DailyLoginRewardsManager.h"
#include "features/vouchers/VoucherManager.h"
#include "journeys/Game.h"
#include "net/CommsManager.h"
#include "net/XmppClient.h"
#include "protocol/building.h"
#include "protocol/hero.h"
#include "realm/Realm.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

using realm::Fault;

/// The connection is lost while the player is in the game.
struct LostLineJourney : testing::Test {
  static LoginManager& Manager() { return Services::Get<LoginManager>(); }
  static bool IsIn() { return Manager().LoggedIn(); }
  /// Sends an order behind a shield, as most taps do.
  static void LockHero(bool locked) {
    QxHero_LockHeroRequest request;
    request.heroID = LocalPlayer().getAllHeroes().front()->uniqueID;
    request.isLocked = locked;
    CommsManager::Instance().Request(std::move(request), {}, [](ResponseResult, auto*) {});
  }
  bool IsLocked() {
    const auto isLocked = [hero = LocalPlayer().getAllHeroes().front()->uniqueID,
                           player = LocalPlayer().KesplayerGukey()](realm::Players& players) {
      return std::ranges::find(players.Find(player)->heroes, hero, &QxItem_HeroItem::uniqueID)->isLocked;
    };
    return realm.WithPlayers(isLocked);
  }

  const LogLines log;
  realm::Realm realm{{.content = Game::Content()}};
};

TEST_F(LostLineJourney, ReconnectingKeepsTheAccountAndTheScreen) {
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesHeroes());
  const ClientAccountData* account = &LocalPlayer();
  auto* heroes = game.Front().GetInChildren<CharacterChooserScrollViewController>();
  heroes->SelectCharacter(heroes->GetCharacterDisplayedAtIndex(2), true);
  const std::vector<QxGukey> chosen = heroes->SelectedCharacterIDs();
  const int attempts = Manager().LoginAttemptsSinceAppLaunch();
  for (const char* fault : {"refuse:QxLogin_LoginPlayerRequest", "hangup:QxQuest_QuestInstancesRequest",
                            "hangup:QxLogin_ClientReadyRequest", "refuse:QxQuest_QuestInstancesRequest"})
    realm.Disturb(Fault::Parse(fault));  // the first attempts fail
  realm.HangUp();
  ASSERT_TRUE(game.Until([] { return Manager().State() == LoginState::LoggingInReconnecting; }));
  ASSERT_TRUE(game.Until([&] { return Manager().LoginAttemptsSinceAppLaunch() == attempts + 4 && IsIn(); }));
  game.driver.RunFor(1);
  EXPECT_TRUE(IsIn());
  EXPECT_EQ(&LocalPlayer(), account);
  EXPECT_FALSE(ScreenDirector::Director().CurrentDialog());
  EXPECT_TRUE(ScreenDirector::Director().IsScreenActive("Barracks"));
  EXPECT_EQ(heroes->SelectedCharacterIDs(), chosen);
  EXPECT_TRUE(CommsManager::Instance().IsConnected());
  const GameLaunchData& launch = Manager().LaunchData();
  for (const std::string& secret : {Manager().NetworkID(), launch.PlayerAccessToken, launch.ChatPassword})
    EXPECT_FALSE(log.Contain(secret));
}

TEST_F(LostLineJourney, EachOutageHasAllItsAttempts) {
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesMap());
  for (int outage = 0; outage < 3; ++outage) {
    realm.Disturb(Fault::Parse("hangup:QxLogin_LoginPlayerRequest:4"));
    realm.HangUp();
    ASSERT_TRUE(game.Until([] { return !IsIn(); }));
    ASSERT_TRUE(game.Until([] { return IsIn(); })) << outage;
    game.driver.RunFor(1);
  }
  EXPECT_FALSE(ScreenDirector::Director().CurrentDialog());

  realm.DelayWeb("/launch/", 12);
  realm.HangUp();
  ASSERT_TRUE(game.Until([] { return !IsIn(); }));
  EXPECT_TRUE(game.Until([] { return IsIn(); })) << "the launch service is slow, but works" << log.Text();
}

TEST_F(LostLineJourney, PlayersWhoWaitTooLongMayLeave) {
  Game game(realm.LaunchRoot());
  engine::SceneObject* notice = engine::Scene::Current().Find("NetworkNotice");
  engine::SceneObject& leave = *notice->Find("leaveButton");
  for (const bool leaves : {false, true}) {
    SCOPED_TRACE(leaves);
    ASSERT_TRUE(game.SeesHeroes());
    game.driver.RunFor(1);
    realm.DelayWeb("/launch/", 1e6);
    realm.HangUp();
    ASSERT_TRUE(game.Until([] { return !IsIn(); }));
    game.driver.RunFor(20);
    EXPECT_FALSE(leave.ActiveInTree()) << "nothing blocks the player";
    LockHero(!leaves);
    game.driver.RunFor(14);
    EXPECT_FALSE(leave.ActiveInTree());
    game.driver.RunFor(2);
    EXPECT_TRUE(leave.ActiveInTree());
    realm.DelayWeb("/launch/");
    EXPECT_TRUE(!leaves || engine::Touch::ClickOn(leave));
    ASSERT_TRUE(game.SeesHeroes());
    ASSERT_TRUE(game.Until([] { return IsIn(); }));
    game.driver.RunFor(1);
    EXPECT_FALSE(leave.ActiveInTree());
    EXPECT_TRUE(IsLocked()) << "the second order, to unlock it, must never happen";
  }
}

TEST_F(LostLineJourney, PlayersSeeWhetherALostOrderHasHappenedBeforeTheyCanRepeatIt) {
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesHeroes());
  game.driver.RunFor(1);
  realm.Disturb(Fault::Parse("hangup=done:QxHero_LockHeroRequest"));
  realm.Disturb(Fault::Parse("hangup:QxLogin_LoginPlayerRequest:2"));
  realm.Disturb(Fault::Parse("hangup:QxAccount_CurrencyLoginDataRequest"));  // the connection is soon lost again
  LockHero(true);
  ASSERT_TRUE(game.Until([] { return !IsIn(); }));
  ASSERT_TRUE(game.Until([] { return !ScreenDirector::Director().IsWaitingShieldActive(); }));
  EXPECT_TRUE(LocalPlayer().getAllHeroes().front()->IsLocked);
  ASSERT_TRUE(game.SeesDialog("BasicDialog"));
  EXPECT_NE(game.Reads("DialogMessage").find("Check whether it worked"), std::string::npos);
}

TEST_F(LostLineJourney, AScreenThatOpensIsLoadedAfterTheReconnect) {
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesMap());
  realm.Disturb(Fault::Parse("hangup:QxHero_GetHeroCollectionRequest"));
  ScreenDirector::Director().PushDialogWithKey("ChooseEmblemDialog", [](ChooseEmblemDialogController& dialog) {
    dialog.setFilter(ChooseEmblemDialogController::DisplayType::PlayerBaseAvatars);
  });
  ASSERT_TRUE(game.Until([] { return !IsIn(); }));
  EXPECT_TRUE(game.Until([] { return engine::Scene::Current().Find("ChooseEmblemContentCell-2") != nullptr; }));
  ASSERT_TRUE(game.Until([] { return !ScreenDirector::Director().IsWaitingShieldActive(); }));
  game.driver.RunFor(1);
  EXPECT_FALSE(ScreenDirector::Director().IsDialogActive("BasicDialog")) << "the player ordered nothing";
}

TEST_F(LostLineJourney, PlayersMayLeaveIfTheServerIsSilentAfterTheReconnect) {
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesHeroes());
  game.driver.RunFor(1);
  realm.Disturb(Fault::Parse("hangup:QxHero_LockHeroRequest"));
  realm.Disturb(Fault::Parse("drop:QxAccount_CurrencyLoginDataRequest"));
  LockHero(true);
  ASSERT_TRUE(game.Until([] { return !IsIn(); }));
  ASSERT_TRUE(game.Until([] { return IsIn(); }));
  game.driver.RunFor(16);
  EXPECT_TRUE(engine::Scene::Current().Find("NetworkNotice")->Find("leaveButton")->ActiveInTree());
}

TEST_F(LostLineJourney, ATunnelMayLastAMinuteAlthoughTheDeviceReportsNoNetwork) {
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesHeroes());
  BuildConfig::Set("PLATFORM_CANVAS_URL", "http://127.0.0.1:1/");
  realm.HangUp();
  game.driver.RunFor(60);
  EXPECT_FALSE(ScreenDirector::Director().CurrentDialog());
  BuildConfig::Set("PLATFORM_CANVAS_URL", realm.LaunchRoot());
  EXPECT_TRUE(game.Until([] { return IsIn(); }));
}

TEST_F(LostLineJourney, PlayersReturnFromOtherPrograms) {
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesHeroes());
  game.driver.RunFor(1);
  for (const int seconds : {6, 6, 6, 6, 6, 6, 12, 25, 300}) {
    SCOPED_TRACE(seconds);
    const int attempts = Manager().LoginAttemptsSinceAppLaunch();
    const bool locks = !IsLocked();
    auto early = ResponseResult::FAILURE;
    CommsManager::Instance().Request(QxPerformance_PingRequest(), {.shield = TapShieldType::None},
                                     [&](ResponseResult result, auto*) { early = result; });
    game.driver.Step();                                          // sends it
    std::this_thread::sleep_for(std::chrono::milliseconds(50));  // the answer arrives, but nobody takes it
    game.driver.Sleep(seconds);
    game.driver.Step();
    LockHero(locks);
    ASSERT_TRUE(game.Until([&] { return IsLocked() == locks; }));
    EXPECT_EQ(early, ResponseResult::SUCCESS);
    EXPECT_EQ(Manager().LoginAttemptsSinceAppLaunch(), attempts + 1) << "the server has given the old connection up";
    game.driver.RunFor(1);
  }

  // The network may need a while after a sleep, so attempts from before do not count.
  BuildConfig::Set("PLATFORM_CANVAS_URL", "http://127.0.0.1:1/");
  realm.HangUp();
  game.driver.RunFor(12);
  game.driver.Sleep(300);
  game.driver.RunFor(20);
  EXPECT_FALSE(ScreenDirector::Director().CurrentDialog());
  BuildConfig::Set("PLATFORM_CANVAS_URL", realm.LaunchRoot());
  EXPECT_TRUE(game.Until([] { return IsIn(); }));
}

TEST_F(LostLineJourney, ContentThatFailedDuringTheOutageLoadsAfterIt) {
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesMap());
  const auto loads = [&] {
    bool isThere = false;
    Services::Get<AssetBundleManager>().LoadAssetBundle(
        "ui_loadingscreens", [&](const BundlePtr& bundle, const auto&) { isThere = bundle != nullptr; });
    game.driver.RunFor(50);
    return isThere;
  };
  realm.DelayWeb("/ui_loadingscreens", 1e6);
  EXPECT_FALSE(loads());
  realm.DelayWeb("/ui_loadingscreens");
  realm.HangUp();
  ASSERT_TRUE(game.Until([] { return !IsIn(); }));
  ASSERT_TRUE(game.Until([] { return IsIn(); }));
  EXPECT_TRUE(loads()) << log.Text();
}

TEST_F(LostLineJourney, ReconnectingShowsWhatChangedMeanwhile) {
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesHeroes());
  ClientAccountData& account = LocalPlayer();
  const std::size_t heroes = account.getAllHeroes().size(), pieces = account.getAllEquipment().size();
  const std::int64_t gems = account.currency.getCurrency("hard_currency");
  const auto untouched = account.getAllHeroes()[1];
  auto* chooser = game.Front().GetInChildren<CharacterChooserScrollViewController>();
  chooser->SelectCharacter(account.getAllHeroes()[0], true);
  game.driver.RunFor(0.5);
  const std::string hero = game.Reads("characterNameText"), heroLevel = game.Reads("levelText");
  int changes = 0;
  const auto counting = EventManager::Listen<CharacterRosterChangeMessage>([&](const auto&) { ++changes; });
  bool hasAskedForFriends = false;
  const auto friends = EventManager::Listen<FriendsUpdated>([&](const auto&) { hasAskedForFriends = true; });
  const std::size_t airships = account.getAllAirships().size();
  const auto building = account.getAllBuildings()[0];
  const std::int32_t level = building->GetLevel();
  for (const char* request : {"QxAccount_CurrencyLoginDataRequest", "QxHero_HeroLoginDataRequest"})
    realm.Disturb(Fault::Parse(std::string("drop:") + request));  // it is sent again
  realm.HangUp();
  const auto [grown, gone, fresh] = realm.WithPlayers([&](realm::Players& players) {
    realm::Player& player = *players.Find(account.KesplayerGukey());
    player.Earn("hard_currency", 5);
    player.heroes[0].xp += 1000;
    player.heroes[0].isLocked = true;
    ++std::ranges::find(player.buildings, building->uniqueID, &QxItem_BuildingItem::uniqueID)->level;
    player.Add(QxItem_AirshipItem());
    player.perks.clear();
    const QxGukey gone = player.heroes.back().uniqueID;
    player.Remove({gone});
    return std::tuple(player.heroes[0], gone, player.Add(player.equipment.front()).uniqueID);
  });
  ASSERT_TRUE(game.Until([&] { return account.currency.getCurrency("hard_currency") == gems + 5; })) << log.Text();
  game.driver.RunFor(3);
  EXPECT_EQ(account.getHeroByID(grown.uniqueID)->XP, grown.xp);
  EXPECT_EQ(game.Reads("characterNameText"), hero);
  EXPECT_NE(game.Reads("levelText"), heroLevel);
  EXPECT_TRUE(game.Front().Find("lockedToggle")->Get<engine::Toggle>()->IsOn());
  EXPECT_FALSE(account.FindAnyHero(gone));
  EXPECT_TRUE(account.getEquipmentByID(fresh));
  EXPECT_EQ(account.getAllHeroes().size(), heroes - 1);
  EXPECT_EQ(account.getAllEquipment().size(), pieces + 1);
  EXPECT_EQ(account.getAllHeroes()[1], untouched);
  EXPECT_EQ(changes, 2) << "only changes are reported";
  EXPECT_EQ(building->GetLevel(), level + 1);
  EXPECT_EQ(account.getAllAirships().size(), airships + 1);
  EXPECT_EQ(account.GetMaxForCurrency("energy"), 0);
  EXPECT_TRUE(hasAskedForFriends);
}

TEST_F(LostLineJourney, ReconnectingStopsIfTheServerAlwaysHangsUp) {
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesHeroes());
  const int attempts = Manager().LoginAttemptsSinceAppLaunch();
  realm.Disturb(Fault::Parse("hangup:QxHero_LoadReserveBarracksRequest:-1"));  // breaks every new connection
  realm.HangUp();
  ASSERT_TRUE(game.SeesDialog());
  EXPECT_EQ(Manager().State(), LoginState::LoggedOut);
  EXPECT_EQ(Manager().LoginAttemptsSinceAppLaunch(), attempts + 5);
}

TEST_F(LostLineJourney, AnUnreachableServerLeadsBackToTheLogin) {
  Game game(realm.LaunchRoot());
  for (const bool canBeReached : {false, true}) {
    SCOPED_TRACE(canBeReached);
    ASSERT_TRUE(game.SeesHeroes());
    const int attempts = Manager().LoginAttemptsSinceAppLaunch();
    if (canBeReached)
      realm.Disturb(Fault::Parse("hangup:QxLogin_LoginPlayerRequest:5"));
    else
      BuildConfig::Set("PLATFORM_CANVAS_URL", "http://127.0.0.1:1/");
    realm.HangUp();
    ASSERT_TRUE(game.SeesDialog());
    ScreenDirector::Director().PopAllDialogs();  // as every new screen does
    ASSERT_TRUE(game.SeesDialog()) << "only the dialog leads back to the login";
    EXPECT_EQ(Manager().LoginAttemptsSinceAppLaunch(), attempts + 5);
    EXPECT_EQ(Manager().State(), LoginState::LoggedOut);
    bool hasEnded = false;
    CommsManager::Instance().Request(QxAccount_DateRequest(), {}, [&](ResponseResult, auto*) { hasEnded = true; });
    game.driver.RunFor(1);
    EXPECT_TRUE(hasEnded) << "requests must not wait for a connection that will not come";
    BuildConfig::Set("PLATFORM_CANVAS_URL", realm.LaunchRoot());
    EXPECT_TRUE(game.Tap("ConfirmButton"));
  }
  ASSERT_TRUE(game.SeesHeroes());
  game.driver.RunFor(1);
  {
    const ShieldHold waiting = ScreenDirector::Director().RequestWaitingShield();
    EXPECT_FALSE(game.Tap("CharacterChooserScrollViewContentCell-0")) << "the shield blocks taps again";
  }
  EXPECT_TRUE(game.Tap("CharacterChooserScrollViewContentCell-0"));
}

TEST_F(LostLineJourney, PlayingOnAnotherDeviceLogsThisOneOut) {
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesHeroes());
  CommsManager otherDevice;
  bool connected = false;
  ProtocolOptions server;
  server.Host = realm.Address();
  server.Port = Manager().LaunchData().GameServerPort;
  otherDevice.Connect(server, [&](bool success, auto...) { connected = success; });
  ASSERT_TRUE(game.Until([&] { return connected; }));
  QxLogin_LoginPlayerRequest login;
  login.userName = Manager().LaunchData().KesplayerGukey;
  login.accessToken = Manager().LaunchData().PlayerAccessToken;
  otherDevice.Request(login, {.belongsToLogin = true}, [](ResponseResult, auto*) {});

  ASSERT_TRUE(game.SeesDialog());
  const GameLaunchData& launch = Manager().LaunchData();
  XmppClient otherChat(
      {.host = launch.ChatServerAddress, .user = launch.ChatLogin, .password = launch.ChatPassword, .resource = "2"});
  const auto isTalking = [&] {
    otherChat.Poll([](const XmppStanza&) {});
    return otherChat.GetState() == XmppClient::State::Active;
  };
  ASSERT_TRUE(game.Until(isTalking));
  game.driver.RunFor(60);  // this device must not reconnect by itself
  EXPECT_FALSE(IsIn());
  EXPECT_TRUE(isTalking()) << "the chat accepts only one device";
  EXPECT_NE(game.Reads("DialogMessage").find("another device"), std::string::npos) << game.Reads("DialogMessage");
  EXPECT_TRUE(game.Tap("ConfirmButton"));
  EXPECT_TRUE(game.SeesHeroes());
}

TEST_F(LostLineJourney, WhatTheLoginCouldNotLoadArrivesLater) {
  realm::Realm full({.content = Game::Content(), .newPlayer = *engine::Files::Read("realm/players/experienced.json")});
  for (const char* request : {"QxDailyLoginRewards_RewardsDataRequest", "QxEvents_EventsDataRequest",
                              "QxVoucher_VoucherDataRequest", "QxGuildWar_GetStateRequest"})
    full.Disturb(Fault::Parse(std::string("drop:") + request));
  Game game(full.LaunchRoot());
  bool hasEvents = false;
  const auto events = EventManager::Listen<EventsUpdatedEvent>([&](const auto&) { hasEvents = true; });
  ASSERT_TRUE(game.SeesMap());
  EXPECT_TRUE(game.Until([] { return LocalPlayer().Get<DailyLoginRewardsManager>().HasDailyLoginCalendar(); }));
  EXPECT_TRUE(game.Until([&] { return hasEvents; }));
  EXPECT_TRUE(game.Until([] { return LocalPlayer().Get<VoucherManager>().IsComplete(); }));
  EXPECT_TRUE(game.Until([] { return LocalPlayer().Get<GuildWarManager>().IsWarActive(); }));
  EXPECT_EQ(full.Calm(), 0u) << "a request was not sent";
}

}  // namespace
}  // namespace corvane
