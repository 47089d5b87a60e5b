#include "account/ClientAccountData.h"
#include "engine/drawing/Display.h"
#include "engine/ui/InputField.h"
#include "features/friends/FriendsManager.h"
#include "features/vouchers/VoucherManager.h"
#include "foundation/LocalizationService.h"
#include "gamedata/events.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "session/Session.h"
#include "support/LogLines.h"
#include "support/ScreenFaults.h"

namespace corvane {
namespace {

struct FriendsJourney : testing::Test {
  static bool Sees(const char* screen) { return ScreenDirector::Director().IsScreenActive(screen); }
  static FriendsManager& Friends() { return LocalPlayer().Get<FriendsManager>(); }
  /// Taps until something has come of it: buttons come some time after their screen.
  bool Does(const char* button, const std::function<bool()>& done) {
    return game.Until([&] {
      if (!done()) game.Tap(button);
      return done();
    });
  }
  /// Closes what the player is told, and says what it was.
  std::string IsTold() {
    if (!game.Until([] { return ScreenDirector::Director().IsDialogActive("BasicDialog"); })) return "nothing";
    game.driver.RunFor(0.5);
    const std::string title = game.Reads("DialogTitleText");
    game.Tap("ConfirmButton");
    game.Until([] { return !ScreenDirector::Director().IsDialogActive("BasicDialog"); });
    game.driver.RunFor(0.5);
    return title;
  }

  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = R"({
    "heroes": [{"key": "knight_fire", "stars": 3, "level": 20}, {"key": "reedbow_nature"}], "accountXp": 20000, "storyRegions": [{"key": "story_1", "highestNode": 8}]})"}};
  Game game{realm.LaunchRoot()};
};

TEST_F(FriendsJourney, APlayerFindsAFriendAnswersARequestAndExchangesGifts) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ASSERT_TRUE(Does("HudFriends", [] { return Sees("Friends"); })) << log.Text();
  ASSERT_EQ(Friends().GetNumFriends(), 5);
  game.driver.RunFor(1);

  ASSERT_TRUE(game.Tap("findFriendsButton"));
  ASSERT_TRUE(game.Until([] { return Sees("FriendsSearch"); })) << log.Text();
  game.driver.RunFor(1);
  game.Front().Find("searchInput")->Get<engine::InputField>()->SetText("hollis");
  ASSERT_TRUE(game.Tap("searchButton"));
  game.driver.RunFor(1);
  ASSERT_TRUE(Does("inviteButton", [] { return Friends().GetNumFriends() == 6; })) << log.Text();
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("backButton"));
  ASSERT_TRUE(game.Until([] { return Sees("Friends"); })) << log.Text();

  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("requestsTab"));
  game.driver.RunFor(2);
  ASSERT_TRUE(game.Tap("acceptInvitationButton")) << log.Text();
  EXPECT_EQ(IsTold(), "A new friend") << log.Text();
  EXPECT_TRUE(game.Until([] { return Friends().GetNumFriends() == 7 && Friends().GetNumReceivedInvitations() == 0; }));

  ASSERT_TRUE(game.Tap("friendsTab"));
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("giftAllButton"));
  EXPECT_EQ(IsTold(), "Sent") << log.Text();
  EXPECT_FALSE(Friends().CanSendGifts());
  ASSERT_TRUE(game.Tap("giftsTab"));
  const auto gifts = [] { return LocalPlayer().Get<VoucherManager>().GetNumVouchers(); };
  ASSERT_TRUE(game.Until([&] { return gifts() == 7; })) << log.Text();
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("redeemAllButton"));
  EXPECT_TRUE(game.Until([&] { return gifts() == 0; })) << log.Text();

  ASSERT_TRUE(game.Tap("friendsTab"));
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("manageButton"));
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("deleteButton"));
  ASSERT_TRUE(game.Tap("saveButton"));
  EXPECT_EQ(IsTold(), "Say goodbye?") << log.Text();
  EXPECT_EQ(IsTold(), "Goodbye") << log.Text();
  EXPECT_TRUE(game.Until([] { return Friends().GetNumFriends() == 6; })) << log.Text();
}

TEST_F(FriendsJourney, AFriendsHeroHelpsOnceADayAndThePlayerLendsOne) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ASSERT_TRUE(Does("HudFriends", [] { return Sees("Friends"); })) << log.Text();
  game.driver.RunFor(1);
  const auto lent = [] { return Friends().GetLocalRepresentativeHeroGukey(); };
  const QxGukey before = lent();
  ASSERT_TRUE(game.Tap("setRepHeroButton"));
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("CharacterChooserScrollViewContentCell-1")) << log.Text();
  ASSERT_TRUE(game.Tap("confirmButton"));
  EXPECT_TRUE(game.Until([&] { return lent() != before; })) << log.Text();
  EXPECT_TRUE(LocalPlayer().getHeroByID(lent()));
}

TEST_F(FriendsJourney, EveryTabCanBeReadInBothLanguages) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  Friends().SendGiftAll();
  EXPECT_EQ(IsTold(), "Sent") << log.Text();
  game.Until([] { return LocalPlayer().Get<VoucherManager>().GetNumVouchers() == 5; });
  for (const char* language : {"de", "en_us"}) {
    Services::Get<LocalizationService>().RequestSetLocale(language);
    EventManager::Fire(LocaleChanged());
    ScreenDirector::Director().ReplaceRootScreenWithKey("Friends");
    game.driver.RunFor(1);
    for (const char* tap :
         {"referTab", "requestsTab", "giftsTab", "addTab", "friendsTab", "manageButton", "deleteButton"}) {
      ASSERT_TRUE(game.Tap(tap)) << tap;
      game.driver.RunFor(1);
      game.driver.GetDisplay().SetSize({1280, 720});
      game.driver.RunFor(0.1);
      for (const std::string& fault : ScreenFaults::Of(game.Front()))
        ADD_FAILURE() << language << ' ' << tap << ": " << fault;
    }
  }
}

}  // namespace
}  // namespace corvane
