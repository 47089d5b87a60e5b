/*
 * Runs a FriendsManager inside a logged-in account, with the test acting as the server. The
 * scenarios, apart from the one about the reset time, log in with a list made by Friends(), let
 * the client send a request, answer it or push a message, and step until the client has taken in
 * the result. driver.Step() comes between a request and its Answer, so that the request is on its
 * way before it is answered. Limits of a day are checked by moving ClientTime past a rollover
 * without a new answer from the server.
 */
#include "account/AccountGuild.h"
#include "features/friends/FriendsManager.h"

#include "account/ServerTest.h"
#include "account/events.h"
#include "battle/flow/MissionType.h"
#include "battle/units/Character.h"
#include "features/friends/events.h"
#include "foundation/Json.h"
#include "session/Dialogs.h"
#include "session/GameLaunchData.h"

namespace corvane {
namespace {

using List = QxFriends_ListFriendsResponse;

class FriendsManagerTest : public ServerTest {
 protected:
  FriendsManagerTest() {
    features = {FeatureManager::Make<FriendsManager>};
    // The account is built again here because the manager comes from the feature list, which has
    // to be filled first. The launch keeps a plain pointer to the account, so it is set after this
    // replacement.
    session->account = std::make_unique<ClientAccountData>(Key(1), features);
    launch->its.AllowFriendGifting = true;
    launch->account = &account();
    Session::SetCurrent(launch);
    Dialogs::SetCurrent(shown);
  }
  // The current dialogs are global, so they are cleared for whatever runs after this test.
  ~FriendsManagerTest() override { Dialogs::SetCurrent(nullptr); }

  FriendsManager& friends() { return account().Get<FriendsManager>(); }
  static std::string ID(std::uint64_t number) { return Key(number).ToString(); }
  /// Each friend lends the hero whose number is higher by 100. Friends from number 50 on lend none.
  List Friends(std::initializer_list<std::uint64_t> ids) const {
    List list;
    // Small limits let a test reach them with few friends: three friends fill the list, and two
    // lent heroes use up the day.
    list.maxNumFriends = 3;
    list.maxHeroUsage = 2;
    // Both rollovers lie at 11:00, one hour before noon, so gifts and used heroes in the list
    // still count for the current day at noon.
    list.lastGiftRollover = list.lastHeroUsedRollover = noon - TimeSpan::FromHours(1);
    for (const std::uint64_t id : ids) {
      QxFriends_FriendInfo& its = list.friends.emplace_back();
      its.accountSummary.playerID = ID(id);
      its.accountSummary.accountName = "P" + std::to_string(id);
      if (id >= 50) continue;
      its.platformHero.type = QxItem_InventoryType::Hero;
      its.platformHero.hero = Hero(id + 100);
    }
    return list;
  }
  // The list is taken by value, so a test can keep its own copy, change it and send it again as a
  // later answer.
  void LogInWith(List list) {
    LoginAccountData login;
    login.friends = std::move(list);
    LogIn(std::move(login));
  }

  // Stands in for a session that is always logged in and ignores requests to log out or to stop
  // reconnecting. Its launch data can be changed in the middle of a test, which is how gifting
  // gets switched off.
  struct Launch final : Session {
    bool LoggedIn() const override { return true; }
    const GameLaunchData& LaunchData() const override { return its; }
    ClientAccountData& LocalPlayer() const override { return *account; }
    void GiveUpReconnecting() override {}
    void ForceLogout(std::string_view) override {}
    GameLaunchData its{JsonObject::Parse(R"({"success": false, "clientvars": {}})")};
    ClientAccountData* account = nullptr;
  };
  // Keeps the title and the message of the latest dialog, joined by a space, so that a test can
  // wait for a failure text and compare it.
  struct Shown final : Dialogs {
    void PresentMessage(const std::string& title, const std::string& message) override { last = title + ' ' + message; }
    std::string last;
  };
  const std::shared_ptr<Launch> launch = std::make_shared<Launch>();
  const std::shared_ptr<Shown> shown = std::make_shared<Shown>();
};

TEST_F(FriendsManagerTest, UpdatesTheListFromTheServer) {
  LogInWith(Friends({2, 3}));
  driver.Step();
  ASSERT_TRUE(dynamic_cast<QxFriends_ListInvitationsRequest*>([this] {
    // Other requests of the login may come first and are dropped here. If the search request never
    // arrives, the loop ends on a null message, and the assertion fails instead of hanging.
    auto message = peer.Receive();
    while (message && !dynamic_cast<QxFriends_EnableFriendSearchRequest*>(message.get())) message = peer.Receive();
    return peer.Receive();  // a player with room for friends can be found, and requests the invitations
  }()
                                                                  .get()));
  EXPECT_EQ(account().Get<AccountGuild>().friendSummaries()[0].accountName, "P2");

  std::string told;
  // The letters record the order as well as the number of calls: "af" means that the callback of
  // the request ran before the event, and that each ran once.
  const auto events = EventManager::Listen<FriendsUpdated>([&](const auto&) { told += 'f'; });
  friends().RequestListFriends([&] { told += 'a'; }, TapShieldType::None);
  Push(QxFriends_FriendAddedMessage());  // uses the same response
  driver.Step();
  Answer<QxFriends_ListFriendsRequest>(Friends({2, 3, 50}));
  StepUntil([&] { return told == "af"; });
  EXPECT_EQ(friends().GetNumFriends(), 3);
  EXPECT_EQ(account().Get<AccountGuild>().friendSummaries().size(), 3u);
  // The list was asked for twice, by the call and by the pushed message. A second request on the
  // wire would still be open here and make the count 6.
  EXPECT_EQ(CommsManager::Instance().TotalInProgressRequests(), 5u) << "requests of the login";

  friends().RequestListFriends([&] { told += '!'; }, TapShieldType::None);
  driver.Step();
  // The failed answer carries an empty list. It must not replace the three known friends, nor run
  // the callback that would add '!'; the dialog is the only sign of it.
  Answer<QxFriends_ListFriendsRequest>(List(), false);
  StepUntil([&] { return shown->last == "panel_friends_list_failure_title panel_friends_list_failure_message"; });
  EXPECT_EQ(friends().GetNumFriends(), 3);
  EXPECT_EQ(told, "af");
}

TEST_F(FriendsManagerTest, InvitationsAreUpdatedAndFailuresExplained) {
  LogInWith(Friends({2}));
  using Status = FriendsManager::FriendshipStatus;
  int changes = 0;
  const auto counted = EventManager::Listen<InvitationsUpdated>([&](const auto&) { ++changes; });
  QxFriends_InvitationRequestMessage invitation;
  invitation.receivedInvitation.friendAccountGukey = Key(5);
  // The message carries the invitation itself, so the status changes without an answer to any
  // request.
  Push(invitation);
  EXPECT_EQ(friends().GetFriendshipStatus(Key(5)), Status::Received);
  EXPECT_EQ(friends().GetFriendshipStatus(Key(2)), Status::Friend);
  EXPECT_EQ(friends().GetFriendshipStatus(Key(6)), Status::None);
  EXPECT_EQ(changes, 1);

  Push(QxFriends_InvitationDeletedMessage());
  driver.Step();
  QxFriends_ListInvitationsResponse before;
  before.receivedInvitations = {invitation.receivedInvitation};
  // The order of the two answers matters. The first goes to the request still open from the login,
  // the second to the one caused by the deletion, so the empty list is the one that stays. With
  // the pushed invitation that makes 1 + 2 = 3 changes.
  Answer<QxFriends_ListInvitationsRequest>(before);
  Answer<QxFriends_ListInvitationsRequest>(QxFriends_ListInvitationsResponse());
  StepUntil([&] { return changes == 3; });  // one is for the list that was requested at the login
  EXPECT_EQ(friends().GetNumReceivedInvitations(), 0);

  // The server names the account whose list is full. 6 is the invited player, 1 is the local one,
  // and 7 is neither of them, which leads to the general message.
  const std::pair<std::string, const char*> full[] = {
      {ID(6), "_friend_full_message"}, {ID(1), "_full_message"}, {ID(7), "_message"}};
  for (const auto& [whose, message] : full) {
    // Without this the wait below would end at once on the text of the previous case.
    shown->last.clear();
    QxAccount_PlayerSummary player;
    player.playerID = ID(6);
    friends().RequestCreateInvitation(player, {});
    driver.Step();
    QxFriends_CreateInvitationResponse response;
    response.errorCode = "isFull";
    response.errorAccountID = whose;
    Answer<QxFriends_CreateInvitationRequest>(response, false);
    StepUntil([&] { return !shown->last.empty(); });
    EXPECT_EQ(shown->last, "panel_friends_invite_failure_title panel_friends_invite_failure" + std::string(message));
  }
}

TEST_F(FriendsManagerTest, EachFriendGetsOneGiftADay) {
  LogInWith(Friends({2, 3}));
  EXPECT_TRUE(friends().CanGift(ID(2)) && friends().CanSendGifts());
  friends().SendGift(ID(2));
  driver.Step();
  QxFriends_SendGiftResponse response;
  response.giftsRecipientsForDay = {ID(2)};
  response.lastGiftRollover = noon;
  // Answer returns the request it replied to, so the recipient sent by the client can be checked
  // here.
  EXPECT_EQ(Answer<QxFriends_SendGiftRequest>(response).friendAccountGukey, Key(2));
  StepUntil([&] { return !friends().CanGift(ID(2)); });
  EXPECT_TRUE(friends().CanSendGifts());
  // The answer set the rollover to noon, so this is exactly one day later and friend 2 can get a
  // gift again, although the list of recipients still names them.
  ClientTime::Set(noon + TimeSpan::FromHours(24));
  EXPECT_TRUE(friends().CanGift(ID(2)));
  launch->its.AllowFriendGifting = false;
  EXPECT_FALSE(friends().CanSendGifts());
}

TEST_F(FriendsManagerTest, FriendsLendTheirHeroes) {
  List list = Friends({2, 3, 50});
  // Friends 2 and 3 lend heroes 102 and 103, and friend 50 lends none. With friend 2 marked as
  // used, 102 is the used hero and 103 the one left to use.
  list.heroUsedFriendIDsForDay = {ID(2)};
  list.localRepHero = ID(9);
  LogInWith(list);
  EXPECT_EQ(friends().GetLocalRepresentativeHeroGukey(), Key(9));
  EXPECT_EQ(friends().GetFriendsRepresentativeHeroes().size(), 2u);
  EXPECT_EQ(friends().GetFriendHeroForHeroID(Key(103))->teamType, TeamType::Ally);
  EXPECT_EQ(friends().GetFriendSummaryForHeroID(Key(103))->accountName, "P3");
  EXPECT_FALSE(friends().GetFriendHeroForHeroID(Key(150)));
  EXPECT_EQ(friends().GetFriendsUsedRepresentativeHeroes(), std::vector{Key(102)});
  EXPECT_EQ(friends().GetFriendsUseableRepresentativeHeroes().size(), 1u);

  friends().RequestListFriends(nullptr, TapShieldType::None);
  driver.Step();
  // Player 60 is not in the friend list but still counts towards the limit of 2. Once that is
  // reached, hero 103 is reported as used too, although friend 3 is not in this list.
  list.heroUsedFriendIDsForDay = {ID(2), ID(60)};  // the limit of a day
  Answer<QxFriends_ListFriendsRequest>(list);
  StepUntil([&] { return friends().GetHeroesUsed() == 2; });
  EXPECT_EQ(friends().GetFriendsUsedRepresentativeHeroes().size(), 2u);
  // The rollover was at 11:00, so 23 hours after noon is exactly one day later. The count returns
  // to 0 although the stored list has not changed.
  ClientTime::Set(noon + TimeSpan::FromHours(23));
  EXPECT_EQ(friends().GetHeroesUsed(), 0);
  EXPECT_TRUE(friends().GetFriendsUsedRepresentativeHeroes().empty());
}

TEST_F(FriendsManagerTest, TheDayBeginsAtTheResetTime) {
  GameData::SetCurrent(SmallGameData({{"game_defs", R"({"friends_reset_hour": 5, "friends_reset_minutes": 30})"}}));
  // At 4:00 the reset at 5:30 is still ahead on the same day. At 23:00 it has passed, so the next
  // one falls on the following date.
  ClientTime::Set(DateTime::FromDate(2030, 1, 1, 4));
  EXPECT_EQ(FriendsManager::GetNextReset(), DateTime::FromDate(2030, 1, 1, 5, 30));
  ClientTime::Set(DateTime::FromDate(2030, 1, 1, 23));
  EXPECT_EQ(FriendsManager::GetNextReset(), DateTime::FromDate(2030, 1, 2, 5, 30));
}

}  // namespace
}  // namespace corvane
