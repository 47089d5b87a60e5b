#include "account/ClientAccountData.h"
#include "features/notifications/NotificationsManager.h"
#include "features/worldmap/regions/StoryRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/regions/events.h"
#include "journeys/Game.h"
#include "protocol/account.h"
#include "protocol/guild.h"
#include "protocol/systemmessage.h"
#include "realm/Realm.h"
#include "realm/answers/Regions.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

class NewsJourney : public testing::Test {
 protected:
  void SetUp() override {
    ASSERT_TRUE(game.SeesMap()) << log.Text();
    game.driver.RunFor(2);
  }
  bool Sees(std::string_view dialog) {
    return game.Until([&] { return ScreenDirector::Director().IsDialogActive(dialog); });
  }

  const LogLines log;
  realm::Realm realm{{.content = Game::Content()}};
  Game game{realm.LaunchRoot()};
};

TEST_F(NewsJourney, NewLevelsAreShownOneAfterTheOther) {
  QxAccount_AccountVIPLevelUpMessage patron;
  patron.newVIPLevel = 3;
  patron.rewards.currencyAwarded.emplace_back().currencyKey = "hard_currency";
  patron.rewards.currencyAwarded.back().currencyAmount = 20;
  realm.Push(patron);
  realm.Push(QxGuild_LevelUpMessage());
  ASSERT_TRUE(Sees("VIPLevelUP")) << log.Text();
  game.driver.RunFor(1);
  EXPECT_EQ(game.Reads("NewLevelText"), "Patron level 3");
  EXPECT_FALSE(ScreenDirector::Director().IsDialogActive("GuildLevelUp"));
  ASSERT_TRUE(game.Tap("done"));
  EXPECT_TRUE(Sees("GuildLevelUp")) << log.Text();
}

TEST_F(NewsJourney, NewsWaitWhileThePlayerPreparesABattle) {
  ScreenDirector::Director().PopAllDialogs();
  LocalPlayer().Get<ServerNotificationsManager>().AddNotif(std::make_shared<QxGuild_LevelUpMessage>());
  LocalPlayer().Get<ClientNotificationsManager>().AddNotifWithPriority(
      std::make_shared<PlayMissionEvent>(LocalPlayer().Get<WorldMap>().GetStoryRegionForKey("story_1")->regionID,
                                         "story_1_1"),
      NotificationsPriority::High);
  ASSERT_TRUE(game.SeesScreen("MissionLaunch")) << log.Text();
  game.driver.RunFor(3);
  EXPECT_FALSE(ScreenDirector::Director().CurrentDialog());
  ASSERT_TRUE(game.Tap("backButton"));
  EXPECT_TRUE(Sees("GuildLevelUp")) << log.Text();
}

TEST_F(NewsJourney, ABoostIsShownBesideTheCurrenciesWhileAllOfThemFit) {
  const auto shows = [this](const char* banner) {
    return ScreenDirector::Director().CurrentScreen()->Object().Find(banner)->ActiveInTree();
  };
  ScreenDirector::Director().PushDialogWithKey("Inbox");
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("redeemAllButton")) << log.Text();  // a letter for new players has a boost
  EXPECT_TRUE(game.Until([&] { return shows("headerBanner"); })) << log.Text();
  EXPECT_FALSE(shows("eventBanner"));
  realm.WithPlayers([](realm::Players& players) {
    realm::Player& player = *players.Find(LocalPlayer().KesplayerGukey());
    player.map.storyRegions.front().highestNode = 8;  // unlocks more currencies
    for (const char* island : {"story_3", "story_5"}) OpenStoryRegion(player, island).highestNode = 1;
    SendMap(player);
  });
  EXPECT_TRUE(game.Until([&] { return shows("eventBanner"); })) << log.Text();
  EXPECT_FALSE(shows("headerBanner"));
}

TEST_F(NewsJourney, NewerContentNeedsANewLogin) {
  QxSystem_AssetBundleVersionChanged newer;
  newer.assetBundleVersion = 1'000'000;
  realm.Push(newer);
  ASSERT_TRUE(game.SeesDialog()) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("ConfirmButton"));
  EXPECT_TRUE(game.Until([] { return ScreenDirector::Director().IsScreenActive("LoginScreen"); })) << log.Text();
}

TEST_F(NewsJourney, PlayersReadAnAnnouncementThatChangesDuringTheGame) {
  QxSystemMessage_UpdateMessage news;
  news.localizedSystemMessages.emplace_back().key = "en_us";
  news.localizedSystemMessages[0].value = "The disk is full.";
  realm.Push(news);
  ASSERT_TRUE(Sees("BasicDialog")) << log.Text();
  EXPECT_EQ(game.Reads("DialogMessage"), "The disk is full.");
}

}  // namespace
}  // namespace corvane
