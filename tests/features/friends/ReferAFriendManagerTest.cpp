/*
 * Checks how the claim status of a referral reward follows from its table row and the server's
 * counts of completed and claimed referrals.
 */
#include "features/friends/ReferAFriendManager.h"

#include <gtest/gtest.h>

namespace corvane {
namespace {

/// The row of the table, the counts of the server, and the expected result.
struct Case {
  const char* row;
  std::int32_t complete, claimed;
  bool completed, canClaim;
};

TEST(ReferAFriendManagerTest, RewardsCanBeClaimedForEnoughFriendsUpToTheirLimit) {
  const char *once = "once,3,false,0", *often = "often,1,true,5", *never = "never,1,true,0";
  // For "often", each claim needs one more friend: 3 friends with 2 claims allow a third, 3 with 3
  // do not, and 6 with 5 have reached the limit of 5. In that last case the reward counts as
  // completed but cannot be claimed, as for "never" with its limit of 0.
  for (const Case& its :
       {Case{once, 2, 0, false, false}, Case{once, 3, 0, true, true}, Case{once, 5, 1, true, false},
        Case{often, 3, 2, true, true}, Case{often, 3, 3, false, false}, Case{often, 6, 5, true, false},
        Case{never, 0, 0, false, false}, Case{never, 1, 0, true, false}}) {
    SCOPED_TRACE(std::string(its.row) + " " + std::to_string(its.complete) + "/" + std::to_string(its.claimed));
    const Table table("rewards", std::string("id,friendCount,repeatable,maxRepeatable\n") + its.row,
                      Table::Cells::Plain);
    QxFriendsReferral_RewardStatus status;
    status.completeCount = its.complete;
    status.claimedCount = its.claimed;
    const auto result = ReferAFriendManager::GetRewardClaimStatus(table[0], status);
    EXPECT_EQ(result.completed, its.completed);
    EXPECT_EQ(result.CanClaim(), its.canClaim);
  }
}

}  // namespace
}  // namespace corvane
