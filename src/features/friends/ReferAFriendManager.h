#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "account/FeatureManager.h"
#include "engine/Routine.h"
#include "foundation/Table.h"
#include "protocol/friends.h"

namespace corvane {

/// Referrals: who invited the player to the game, whom the player has invited, and the rewards. Fires
/// `ReferralsUpdated` after changes.
class ReferAFriendManager final : public FeatureManager {
 public:
  explicit ReferAFriendManager(ClientAccountData&) {}
  void LocalPlayerDidLogin() override;

  const std::string& GetReferrer() const { return referredBy_; }  ///< player ID, or empty
  const std::vector<std::string>& GetReferrals() const { return referredFriends_; }
  /// Players above a certain level can no longer name the one who invited them.
  static bool IsUnderAccountLevelLimitToBeReferred();

  /// `failReason` can be empty, for example if there was no answer.
  using Callback = std::function<void(bool success, const std::string& failReason)>;
  void RequestListReferrals();
  void RequestSetReferredBy(const std::string& playerID, Callback callback);
  /// Asks the server to send invitations. `emails` is comma-separated.
  static void RequestSendReferrals(const std::string& emails, Callback callback);

  // --- rewards ---
  void RequestRewards();
  /// Shows the claimed rewards.
  void RequestClaimRewards(const std::string& rewardID);
  /// The player's progress for a row of the table of rewards. `GetRewards` returns one for each row.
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
  engine::Routine Claim(std::string rewardID);
  void TakeRewards(std::vector<QxFriendsReferral_RewardStatus> status);

  std::string referredBy_;
  std::vector<std::string> referredFriends_;
  std::vector<QxFriendsReferral_RewardStatus> rewardStatus_;
};

}  // namespace corvane
