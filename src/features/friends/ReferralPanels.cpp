/*
 * Fills the lists of invited players and invitation rewards from ReferAFriendManager, and counts
 * the claimable rewards for a badge. When enabled, both panels first draw what the manager already
 * holds and then send a request; a ReferralsUpdated event makes them draw again. Data flows from
 * manager to panel to cell, while a claim goes straight from the cell's button to the manager by
 * reward ID.
 */
#include "features/friends/ReferralPanels.h"

#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/ItemManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/friends/events.h"
#include "features/rewards/RewardItemVis.h"
#include "features/store/StoreManager.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "gamedata/RewardTexts.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/PlayerInfoPanel.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using enum engine::Need;

// --- invited players ---

void FriendReferralCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("playerInfo", playerInfo_);
}

void FriendReferralCell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
}

void FriendReferralCell::SetData(const QxAccount_PlayerSummary& summary) { playerInfo_->setPlayer(&summary); }

void ReferAFriendReferralsPanel::Bind(engine::Binding& bind) {
  bind.List("referredFriendsScrollview", referredFriendsScrollview_).Cells<FriendReferralCell>(this);
  // Prefabs may leave this label out, so it is written only through the null-safe helper.
  bind("acceptedInvitesCountLabel", acceptedInvitesCountLabel_, Optional);
}

void ReferAFriendReferralsPanel::OnCreated() {
  Listen<ReferralsUpdated>([this](const auto&) { UpdateView(); });
}

void ReferAFriendReferralsPanel::OnEnabled() {
  // Drawn before the request, so the panel shows the referrals already held while the answer is
  // pending.
  UpdateView();
  LocalPlayer().Get<ReferAFriendManager>().RequestListReferrals();
}

void ReferAFriendReferralsPanel::UpdateView() {
  const std::vector<std::string>& players = LocalPlayer().Get<ReferAFriendManager>().GetReferrals();
  NullSafeSetTextFromLoc(acceptedInvitesCountLabel_, "refer_a_friend_accepted_inv_count",
                         {static_cast<std::int64_t>(players.size())});
  // Handed to the cache as a callback. A failed lookup leaves the cells as they were.
  const auto show = [this](bool success, const std::vector<const QxAccount_PlayerSummary*>& known) {
    if (!success) return;
    std::vector<QxAccount_PlayerSummary> summaries;
    // Null entries are skipped, so there can be fewer cells than the label says: five referrals
    // with one null entry give a label of 5 and four cells.
    for (const QxAccount_PlayerSummary* its : known)
      if (its) summaries.push_back(*its);
    RefreshItems(*referredFriendsScrollview_, std::move(summaries));
  };
  if (!players.empty()) GlobalDataCache::getPlayerData(players, Bound(this, show), TapShieldType::None);
}

// --- cells of rewards ---

void FriendReferralRewardCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("rewardItemVis", rewardItemVis_);
  bind("rewardTitle", rewardTitle_);
  bind("rewardDesc", rewardDesc_, Optional);
  bind("completedClaimedLabel", completedClaimedLabel_, Optional);
  bind("objectiveCountText", objectiveCountText_, Optional);
  bind("progressSlider", progressSlider_, Optional);
  bind("claimButton", claimButton_);
  bind("checkMark", checkMark_, Optional);
}

void FriendReferralRewardCell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
  // Added once per cell, but it reads rewardID_ at the time of the click, so it claims the right
  // reward after SetData has given the cell another row.
  claimButton_->onClick.Add([this] { LocalPlayer().Get<ReferAFriendManager>().RequestClaimRewards(rewardID_); });
}

void FriendReferralRewardCell::SetData(const Row& row, const ReferAFriendManager::RewardStatus& status) {
  rewardID_ = row.GetOr("rewardID", "");
  SetupReward(row);
  SetupClaimStatus(row, status);
}

/// Shows only the first item, with its total quantity.
void FriendReferralRewardCell::SetupReward(const Row& row) {
  const std::vector<RewardItem> rewards = getRewardItemPairsFromString(row.GetOr("rewardItems", ""));
  if (rewards.empty()) return;
  const std::string& key = rewards.front().rewardItemKey;
  // Adds up only the entries that share the first entry's key: 2 of A, 1 of B and 3 of A show A
  // with quantity 5, and B is left out.
  std::int32_t quantity = 0;
  for (const RewardItem& reward : rewards)
    if (reward.rewardItemKey == key) quantity += reward.quantity;

  std::string name;
  // The key can name a store offer or an item. Offers are tried first and bring their own name;
  // otherwise the star level, which the item's picture and name both need, comes from the key.
  if (const auto* offer = LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID(key, true)) {
    rewardItemVis_->SetRewardAsOfferID(*offer);
    name = Localized(offer->displayID);
  } else {
    const std::int32_t stars = ItemManager::GetItemStarLevel(key);
    rewardItemVis_->SetRewardByKey(key, stars, quantity);
    name = ItemManager::GetItemLocalizedName(key, stars, quantity);
  }
  const std::int32_t friends = row.GetOr("friendCount", 0), objective = row.GetOr("taskObjective", 0);
  NullSafeSetTextFromLoc(rewardTitle_, row.GetOr("titleID", ""), {friends, objective});
  // The localized text refers to these arguments by place, so their order is fixed: quantity,
  // name, friends, objective.
  NullSafeSetTextFromLoc(rewardDesc_, row.GetOr("descriptionID", ""), {quantity, name, friends, objective});
}

void FriendReferralRewardCell::SetupClaimStatus(const Row& row, const ReferAFriendManager::RewardStatus& status) {
  const bool isRepeatable = row.GetOr("repeatable", false);
  const std::int32_t friends = row.GetOr("friendCount", 0);
  SafeSetActive(claimButton_, status.CanClaim());
  SafeSetActive(checkMark_, status.cannotClaimMore);

  const std::string counts = "refer_a_friend_rewards_completed_claimed_counts";
  SafeSetActive(completedClaimedLabel_, isRepeatable);
  NullSafeSetTextFromLoc(completedClaimedLabel_, status.cannotClaimMore ? counts + "_reached_max" : counts,
                         {status.completeCount, status.claimedCount, row.GetOr("maxRepeatable", 0)});
  // A repeatable reward shows its counts label. A one-time reward shows progress until it cannot
  // be claimed any more, and then only the check mark remains of the three.
  const bool showsProgress = !isRepeatable && !status.cannotClaimMore;
  SafeSetActive(objectiveCountText_, showsProgress);
  SafeSetActive(progressSlider_, showsProgress);
  NullSafeSetTextFromLoc(objectiveCountText_, "questui_objectiveCount", {status.completeCount, friends});
  // Converted to float before dividing, so 3 of 5 friends gives 0.6 and not 0. A friend count of
  // zero gives a full bar and avoids the division.
  if (progressSlider_)
    progressSlider_->SetValue(friends > 0 ? static_cast<float>(status.completeCount) / static_cast<float>(friends) : 1);
}

// --- list of rewards ---

void ReferAFriendRewardsPanel::Bind(engine::Binding& bind) {
  bind.List("rewardsScrollView", rewardsScrollView_).Cells<FriendReferralRewardCell>(this);
}

void ReferAFriendRewardsPanel::OnCreated() {
  Listen<ReferralsUpdated>([this](const auto&) { UpdateView(); });
}

void ReferAFriendRewardsPanel::OnEnabled() {
  UpdateView();
  LocalPlayer().Get<ReferAFriendManager>().RequestRewards();
  // Searches the statuses that UpdateView has just stored, so a position here is also a cell
  // index. This runs only on enabling; later updates do not move the list.
  const auto claimable = std::ranges::find_if(rewards_, &ReferAFriendManager::RewardStatus::CanClaim);
  if (claimable != rewards_.end()) rewardsScrollView_->ScrollToIndex(static_cast<int>(claimable - rewards_.begin()));
}

void ReferAFriendRewardsPanel::UpdateView() {
  // Must be stored before the cells are recreated, because the list takes its cell count and
  // contents from rewards_.
  rewards_ = LocalPlayer().Get<ReferAFriendManager>().GetRewards();
  rewardsScrollView_->RecreateAllCells();
}

void ReferAFriendRewardsPanel::ConfigureCellForIndex(FriendReferralRewardCell& cell, int index) {
  // Row and status are matched by position alone: status 2 belongs to row 2 of the table. The
  // manager's list therefore has to keep the order of the game data.
  const auto at = static_cast<std::size_t>(index);
  cell.SetData(GameData::Current().referafriendRewardsData[at], rewards_.at(at));
}

std::int32_t FriendReferralBadgeCounter::GetCount() {
  // A badge may be counted while no player is logged in, so this check comes before LocalPlayer()
  // is used.
  if (!Session::Current().HasLocalPlayer()) return 0;
  const auto rewards = LocalPlayer().Get<ReferAFriendManager>().GetRewards();
  return static_cast<std::int32_t>(std::ranges::count_if(rewards, &ReferAFriendManager::RewardStatus::CanClaim));
}

}  // namespace corvane
