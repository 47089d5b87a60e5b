#include "protocol/friends.h"

#include "protocol/account.h"
#include "realm/RealmTest.h"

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

}  // namespace
}  // namespace corvane::realm
