#include "protocol/friends.h"

#include "protocol/account.h"
#include "realm/RealmTest.h"
#include "realm/game/BorrowedHeroes.h"

namespace corvane::realm {
namespace {

using FriendsTest = RealmTest;

TEST_F(FriendsTest, CanResetTheirAccount) {
  RawClient ann = Player("ann"), ben = Player("ben");
  const auto idOf = [this](const char* device) {
    return realm.WithPlayers([&](Players& players) { return players.OfDevice(device).id; });
  };
  const QxGukey lost = idOf("ben");
  QxFriends_CreateInvitationRequest invite;
  invite.friendAccountGukey = lost;
  ASSERT_TRUE(ann.Ask(invite)->success);
  QxFriends_AcceptInvitationRequest accept;
  accept.friendAccountGukey = idOf("ann");
  ASSERT_TRUE(ben.Ask(accept)->success);
  QxFriendsReferral_SetReferredByRequest thank;
  thank.referralCode = accept.friendAccountGukey.ToString();
  ASSERT_TRUE(ben.Ask(thank)->success);

  QxFriends_ListFriendsRequest list;
  const auto count = [&] { return ann.Ask<QxFriends_ListFriendsResponse>(list)->friends.size(); };
  const std::size_t before = count();
  QxAccount_ResetAccountRequest reset;
  ASSERT_TRUE(ben.Ask(reset)->success);
  EXPECT_EQ(count(), before - 1);
  QxFriendsReferral_GetRewardsStatusRequest rewards;
  EXPECT_TRUE(ann.Ask(rewards)->success);
}

TEST_F(FriendsTest, HelpOnceADayAndPlayWhileThePlayerIsAway) {
  Clock::Skip(TimeSpan::FromDays(90));
  RawClient client = Player();
  QxFriends_ListFriendsRequest list;
  const auto friends = client.Ask<QxFriends_ListFriendsResponse>(list)->friends;
  ASSERT_FALSE(friends.empty());
  for (const QxFriends_FriendInfo& its : friends)
    EXPECT_LT(Now() - its.accountSummary.lastSessionStartDate, TimeSpan::FromDays(1)) << its.accountSummary.accountName;

  const std::string& helper = friends[0].accountSummary.playerID;
  realm.WithPlayers([&](Players& players) {
    class Player& player = players.OfDevice("device");
    player.Of<BorrowedHeroes>().Borrow({friends[0].platformHero.hero.uniqueID}, FriendsDay(player));
    players.Find(helper)->Of<LentHero>().id = players.Find(helper)->heroes.back().uniqueID;
  });
  EXPECT_EQ(client.Ask<QxFriends_ListFriendsResponse>(list)->heroUsedFriendIDsForDay, std::vector{helper});
}

}  // namespace
}  // namespace corvane::realm
