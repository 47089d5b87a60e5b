#include "account/ClientAccountData.h"
#include "engine/device/Device.h"
#include "engine/drawing/Display.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "features/festivals/EventActions.h"
#include "features/friends/Contacts.h"
#include "features/friends/FriendsManager.h"
#include "features/friends/ReferAFriendManager.h"
#include "features/vouchers/VoucherManager.h"
#include "foundation/Clock.h"
#include "foundation/LocalizationService.h"
#include "gamedata/events.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "session/Session.h"
#include "support/LogLines.h"
#include "support/ScreenFaults.h"
#include "ui/lists/ScrollViewContentController.h"

namespace corvane {
namespace {

struct FriendsJourney : testing::Test {
  static bool Sees(const char* screen) { return ScreenDirector::Director().IsScreenActive(screen); }
  static FriendsManager& Friends() { return LocalPlayer().Get<FriendsManager>(); }
  /// Taps until `done` returns true, since buttons appear some time after their screen.
  bool Does(const char* button, const std::function<bool()>& done) {
    return game.Until([&] {
      if (!done()) game.Tap(button);
      return done();
    });
  }
  /// Confirms the message in front and returns its title.
  std::string IsTold() {
    if (!game.Until([] { return ScreenDirector::Director().IsDialogActive("BasicDialog"); })) return "nothing";
    game.driver.RunFor(0.5);
    const std::string title = game.Reads("DialogTitleText");
    game.Tap("ConfirmButton");
    game.Until([] { return !ScreenDirector::Director().IsDialogActive("BasicDialog"); });
    game.driver.RunFor(0.5);
    return title;
  }

  explicit FriendsJourney(const std::string& accountXp = "20000")
      : realm({.content = Game::Content(),
               .newPlayer = R"({
    "heroes": [{"key": "knight_fire", "stars": 3, "level": 20}, {"key": "reedbow_nature"}], "accountXp": )" +
                            accountXp + R"(, "storyRegions": [{"key": "story_1", "highestNode": 8}]})"}) {}

  const LogLines log;
  realm::Realm realm;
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
  ASSERT_TRUE(game.Tap("searchInput"));
  engine::Touch::Type("hollis");
  realm.Disturb(realm::Fault::Parse("refuse=isFull:QxFriends_CreateInvitationRequest"));
  ASSERT_TRUE(game.Tap("inviteButton")) << "the player can still choose a suggested friend";
  EXPECT_EQ(IsTold(), "That did not work") << log.Text();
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

  const auto* giveAll = game.Front().Find("giftAllButton")->Get<engine::Button>();
  EXPECT_FALSE(giveAll->CanBeUsed());
  Clock::Skip(TimeSpan::FromDays(1));
  game.driver.RunFor(2);
  EXPECT_TRUE(giveAll->CanBeUsed()) << "friends can get new gifts every day";
}

TEST_F(FriendsJourney, ThePlayerChoosesAHeroToLend) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ASSERT_TRUE(Does("HudFriends", [] { return Sees("Friends"); })) << log.Text();
  game.driver.RunFor(1);
  const auto lent = [] { return Friends().GetLocalRepresentativeHeroGukey(); };
  const QxGukey before = lent();
  const auto choose = [&] {
    ASSERT_TRUE(game.Tap("setRepHeroButton"));
    game.driver.RunFor(1);
    ASSERT_TRUE(game.Tap("CharacterChooserScrollViewContentCell-1")) << log.Text();
    ASSERT_TRUE(game.Tap("confirmButton"));
  };
  realm.Disturb(realm::Fault::Parse("refuse:QxAccount_SetRepresentativeHeroRequest"));
  choose();
  EXPECT_EQ(IsTold(), "That did not work") << log.Text();
  EXPECT_EQ(lent(), before);
  realm.Disturb(realm::Fault::Parse("hangup=done:QxAccount_SetRepresentativeHeroRequest"));
  choose();
  EXPECT_TRUE(game.Until([&] { return lent() != before; })) << log.Text();
  EXPECT_TRUE(LocalPlayer().getHeroByID(lent()));
}

/// A contact with one mail address, in the form that phones use.
std::string ContactBytes(const std::string& name, const std::string& address) {
  std::string bytes;
  const auto add = [&](const std::string& text) {
    bytes += static_cast<char>(text.size());
    bytes += '\0';
    bytes += text;
  };
  const std::string none(2, '\0'), one("\1\0", 2);
  add("1");
  add(name);
  bytes += none + none + one;  // no picture, no phone number, one address
  add(address);
  add("home");
  return bytes + none;
}

struct ReferralJourney : FriendsJourney {
  ReferralJourney() : FriendsJourney("0") {}
  /// Opens the invitations as a new player.
  void Begin() {
    ASSERT_TRUE(game.SeesMap()) << log.Text();
    PerformAction("friends|refer");
    ASSERT_TRUE(game.Until([] { return Sees("Friends"); })) << log.Text();
    game.driver.RunFor(1);
  }
  static ReferAFriendManager& Referrals() { return LocalPlayer().Get<ReferAFriendManager>(); }
};

TEST_F(ReferralJourney, APlayerNamesTheReferrerAndIsRewardedOnceForInvitations) {
  const QxGukey friendID = realm.WithPlayers([](realm::Players& players) { return players.OfDevice("other").id; });
  Begin();
  auto* code = game.Front().Find("pasteReferrerField")->Get<engine::InputField>();
  code->SetText("nobody has this");
  ASSERT_TRUE(game.Tap("submitReferrerButton"));
  EXPECT_TRUE(game.Until([&] { return game.Reads("friendErrorLabel") == "Nobody has this code."; })) << log.Text();
  code->SetText(friendID.ToString());
  ASSERT_TRUE(game.Tap("submitReferrerButton"));
  ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsDialogActive("PlayerFound"); })) << log.Text();
  game.driver.RunFor(0.5);
  realm.Disturb(realm::Fault::Parse("garble:QxFriendsReferral_SetReferredByRequest"));
  ASSERT_TRUE(game.Tap("confirmButton"));
  EXPECT_EQ(IsTold(), "That did not work") << log.Text();
  ASSERT_TRUE(game.Until([&] { return Referrals().GetReferrer() == friendID.ToString(); })) << log.Text();
  game.driver.RunFor(0.5);
  EXPECT_FALSE(game.Tap("submitReferrerButton")) << "the referrer cannot be changed";

  // Two players have accepted this player's invitation.
  const auto gems = [] { return LocalPlayer().currency.getCurrency("hard_currency"); };
  const auto before = gems();
  realm.Disturb(realm::Fault::Parse("hangup=done:QxFriendsReferral_ClaimRewardsRequest"));
  ASSERT_TRUE(game.Tap("claimButton")) << log.Text();
  ASSERT_TRUE(game.Until([&] { return gems() == before + 200; })) << log.Text();
  game.Until([] { return Session::Current().LoggedIn(); });
  game.driver.RunFor(1);
  ScreenDirector::Director().PopAllDialogs();
  game.driver.RunFor(1);
  EXPECT_FALSE(game.Tap("claimButton"));
  Referrals().RequestClaimRewards("refer_first");
  game.driver.RunFor(1);
  EXPECT_EQ(gems(), before + 200);
}

TEST_F(ReferralJourney, FriendsAreInvitedFromTheAddressBookOrByTyping) {
  Begin();
  ASSERT_TRUE(game.Tap("sendEmailsButton"));
  ASSERT_TRUE(game.SeesDialog());
  game.driver.RunFor(0.5);
  game.Front().Find("InputField")->Get<engine::InputField>()->SetText("ida@example.org,bad");
  ASSERT_TRUE(game.Tap("ConfirmButton"));
  EXPECT_EQ(IsTold(), "That did not work");

  auto& book = engine::Device::Current().contacts.emplace();
  for (int i = 0; i < 40; ++i) book.push_back(ContactBytes("Ida", "ida" + std::to_string(i) + "@example.org"));
  book.push_back(book.front().substr(0, 9));  // damaged
  ASSERT_TRUE(game.Tap("sendEmailsButton"));
  ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsDialogActive("FriendsContacts"); })) << log.Text();
  EXPECT_EQ(Contacts::EmailContactsList.size(), 40u);
  game.driver.RunFor(0.5);
  std::string emails;
  realm.On<QxFriendsReferral_SendEmailsRequest>([&](const QxFriendsReferral_SendEmailsRequest& ask, realm::Player&) {
    emails = ask.emails;
    return QxFriendsReferral_SendEmailsResponse();
  });
  EXPECT_FALSE(game.Front().Find("sendButton")->Get<engine::Button>()->Interactable());
  auto* list = game.Front().Find("contactsScrollView")->Get<ScrollViewContentController>();
  for (int i = 0; i < 12; ++i) list->SelectCell(3 * i);  // ten may be invited at once
  list->SelectCell(0);                                   // deselects the first one again
  game.driver.RunFor(0.5);
  EXPECT_EQ(game.Reads("currentSelectedCount"), "9/10");
  ASSERT_TRUE(game.Tap("sendButton"));
  EXPECT_EQ(IsTold(), "On its way") << log.Text();
  EXPECT_TRUE(emails.starts_with("ida12@example.org,ida15@example.org,")) << emails;
  engine::Device::Current().contacts.reset();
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
