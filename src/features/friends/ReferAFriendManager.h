#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "account/FeatureManager.h"
#include "foundation/Table.h"
#include "protocol/friends.h"

namespace corvane {

/// Who brought the player into the game, whom the player has brought, and what that earns. `ReferralsUpdated` tells of
/// changes.
class ReferAFriendManager final : public FeatureManager {
 public:
  explicit ReferAFriendManager(ClientAccountData&) {}
  void LocalPlayerDidLogin() override;

  const std::string& GetReferrer() const { return referredBy_; }  ///< the id; empty for nobody
  const std::vector<std::string>& GetReferrals() const { return referredFriends_; }
  /// Later in the game nobody can say any more who brought them.
  static bool IsUnderAccountLevelLimitToBeReferred();

  /// A refusal gives the reason, which may be empty; so does no answer.
  using Callback = std::function<void(bool success, const std::string& failReason)>;
  void RequestListReferrals();
  void RequestSetReferredBy(const std::string& playerID, Callback callback);
  /// Has the server invite them. Addresses stand between commas.
  static void RequestSendReferrals(const std::string& emails, Callback callback);

  // --- rewards ---
  void RequestRewards();
  /// Shows what it was.
  void RequestClaimRewards(const std::string& rewardID);
  /// How far the player has got with a row of the table of rewards. They belong together by their places.
  struct RewardStatus {
    std::int32_t completeCount = 0;
    std::int32_t claimedCount = 0;
    bool completed = false;
    bool cannotClaimMore = false;
    bool CanClaim() const { return completed && !cannotClaimMore; }
  };
  static RewardStatus GetRewardClaimStatus(const Row& row, const QxFriendsReferral_RewardStatus& status);
  std::vector<RewardStatus> GetRewards() const;

 private:
  void OnReferredUpdate(const QxFriendsReferral_ListReferralsResponse& response);
  void TakeRewards(std::vector<QxFriendsReferral_RewardStatus> status);

  std::string referredBy_;
  std::vector<std::string> referredFriends_;
  std::vector<QxFriendsReferral_RewardStatus> rewardStatus_;
};

}  // namespace corvane
