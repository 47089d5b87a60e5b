/*
 * Declares the panels and cells for referring friends, and a badge counter. The two list panels
 * are engine components that also act as the data source of their own scroll view: one hands over
 * finished items through ItemsOf, the other answers questions about count and index through
 * CellsOf. Cells keep little state and are filled again through SetData.
 */
#pragma once

#include "features/friends/ReferAFriendManager.h"
#include "protocol/account.h"
#include "ui/controls/CountControl.h"
#include "ui/lists/ScrollViewContentController.h"

namespace engine {
// Forward declarations are enough for the Ref members; sources that call into these classes
// include the full headers.
class Button;
class InputField;
class Slider;
}  // namespace engine

namespace corvane {

class PlayerInfoPanel;
class RewardItemVis;

/// The player's referrer, and ways to invite others.
class ReferAFriendPanel final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override { UpdateView(); }

  /// `emails` is comma-separated.
  static bool AllEmailsValid(std::string_view emails);

 private:
  void UpdateView();
  void SearchFriend();
  void RequestSetReferredBy(const std::string& playerID);
  void CopyIDClicked() const;
  void SendSMSReferral() const;
  void ShowEnterEmailDialog();

  engine::Ref<engine::Button> sendEmailsButton_, sendSMSButton_, copyIDButton_, submitReferrerButton_;
  engine::Ref<engine::SceneObject> inputFieldGO_, alreadyReferredLabel_;
  engine::Ref<engine::InputField> pasteReferrerField_;
  engine::Ref<engine::Text> friendErrorLabel_;
  engine::Ref<PlayerInfoPanel> referrerPlayerInfo_;
};

// Shows one invited player. It cannot be selected, and its content comes entirely from the summary
// passed to SetData.
class FriendReferralCell final : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetData(const QxAccount_PlayerSummary& summary);

 private:
  engine::Ref<PlayerInfoPanel> playerInfo_;
};

/// Lists the players that the player has invited.
class ReferAFriendReferralsPanel final : public engine::Component,
                                         public ItemsOf<FriendReferralCell, QxAccount_PlayerSummary> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override;

 private:
  // The items are those that UpdateView gave to RefreshItems; the panel keeps no list of its own.
  void Show(FriendReferralCell& cell, const QxAccount_PlayerSummary& player) override { cell.SetData(player); }
  void UpdateView();

  engine::Ref<ScrollViewContentController> referredFriendsScrollview_;
  engine::Ref<engine::Text> acceptedInvitesCountLabel_;
};

// Shows one reward with its progress and claim button. SetData must run before the button is used,
// since it stores the ID to claim.
class FriendReferralRewardCell final : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetData(const Row& row, const ReferAFriendManager::RewardStatus& status);

 private:
  void SetupReward(const Row& row);
  // Decides from the status and the repeatable flag which of the button, check mark, counts and
  // progress bar are visible.
  void SetupClaimStatus(const Row& row, const ReferAFriendManager::RewardStatus& status);

  // Read by the claim button's handler when clicked, not when the handler is added.
  std::string rewardID_;
  engine::Ref<RewardItemVis> rewardItemVis_;
  // Only the title is required in the layout; the other three may be null.
  engine::Ref<engine::Text> rewardTitle_, rewardDesc_, completedClaimedLabel_, objectiveCountText_;
  engine::Ref<engine::Button> claimButton_;
  engine::Ref<engine::Slider> progressSlider_;
  engine::Ref<engine::SceneObject> checkMark_;
};

/// Lists the rewards for inviting others.
class ReferAFriendRewardsPanel final : public engine::Component, public CellsOf<FriendReferralRewardCell> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override;

 private:
  // Must agree with the cells on screen, so any change to rewards_ has to be followed by
  // recreating them.
  int NumberOfCellsInTable() override { return static_cast<int>(rewards_.size()); }
  void ConfigureCellForIndex(FriendReferralRewardCell& cell, int index) override;
  void UpdateView();

  // A copy of the manager's statuses, in the order of the reward table's rows. It changes only in
  // UpdateView, so count and contents stay consistent between redraws.
  std::vector<ReferAFriendManager::RewardStatus> rewards_;
  engine::Ref<ScrollViewContentController> rewardsScrollView_;
};

/// Counts the rewards that can be claimed.
class FriendReferralBadgeCounter final : public CountControl {
 public:
  // Gives 0 when there is no local player.
  std::int32_t GetCount() override;
};

}  // namespace corvane
