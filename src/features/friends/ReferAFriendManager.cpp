#include "features/friends/ReferAFriendManager.h"

#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "features/friends/events.h"
#include "features/raids/QxTask.h"
#include "features/rewards/ItemRewardDialog.h"
#include "features/rewards/RewardItems.h"
#include "foundation/LocalizationService.h"
#include "gamedata/GameData.h"
#include "net/CommsManager.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

/// Passes the server's answer to the callback.
template <class Response>
auto Tell(ReferAFriendManager::Callback callback) {
  return [callback = std::move(callback)](ResponseResult, const Response* response) {
    callback(response && response->success, response ? response->failReasonStr : "");
  };
}

}  // namespace

void ReferAFriendManager::LocalPlayerDidLogin() {
  WhileLoggedIn(CommsManager::Instance().AddServerMessageListener<QxFriendsReferral_ListReferralsResponse>(
      [this](const auto& message) { OnReferredUpdate(message); }));
  RequestListReferrals();
}

void ReferAFriendManager::OnReferredUpdate(const QxFriendsReferral_ListReferralsResponse& response) {
  referredFriends_ = response.referredFriends;
  referredBy_ = response.referredBy;
  EventManager::Fire(ReferralsUpdated());
}

bool ReferAFriendManager::IsUnderAccountLevelLimitToBeReferred() {
  constexpr std::int32_t none = std::numeric_limits<std::int32_t>::max();
  return LocalPlayer().AccountLevel() < GameData::Current().gameDefs.GetOr("refer_a_friend_maxLevel", none);
}

void ReferAFriendManager::RequestListReferrals() {
  QxFriendsReferral_ListReferralsRequest request;
  request.getReferrer = 1;
  CommsManager::Instance().Request(
      std::move(request), {.shield = TapShieldType::None},
      Bound(this, [this](ResponseResult, const QxFriendsReferral_ListReferralsResponse* response) {
        if (response && response->success) OnReferredUpdate(*response);
      }));
}

void ReferAFriendManager::RequestSetReferredBy(const std::string& playerID, Callback callback) {
  QxFriendsReferral_SetReferredByRequest request;
  request.referralCode = playerID;
  const auto take = [this, tell = Tell<QxFriendsReferral_SetReferredByResponse>(std::move(callback))](
                        ResponseResult result, const QxFriendsReferral_SetReferredByResponse* response) {
    if (response && response->success) {
      referredBy_ = response->referredByGukey;
      EventManager::Fire(ReferralsUpdated());
    } else {
      RequestListReferrals();  // it may have worked although the answer was lost
    }
    tell(result, response);
  };
  CommsManager::Instance().Request(std::move(request), {}, Bound(this, take));
}

void ReferAFriendManager::RequestSendReferrals(const std::string& emails, Callback callback) {
  QxFriendsReferral_SendEmailsRequest request;
  request.emails = emails;
  request.locale = Services::Get<LocalizationService>().GetCurrentLocale();
  CommsManager::Instance().Request(std::move(request), {},
                                   Tell<QxFriendsReferral_SendEmailsResponse>(std::move(callback)));
}

// --- rewards ---

void ReferAFriendManager::TakeRewards(std::vector<QxFriendsReferral_RewardStatus> status) {
  rewardStatus_ = std::move(status);
  EventManager::Fire(ReferralsUpdated());
}

void ReferAFriendManager::RequestRewards() {
  CommsManager::Instance().Request(
      QxFriendsReferral_GetRewardsStatusRequest(), {.shield = TapShieldType::None},
      Bound(this, [this](ResponseResult, QxFriendsReferral_GetRewardsStatusResponse* response) {
        if (response && response->success) TakeRewards(std::move(response->rewardStatus));
      }));
}

void ReferAFriendManager::RequestClaimRewards(const std::string& rewardID) { engine::Run(Claim(rewardID), this); }

engine::Routine ReferAFriendManager::Claim(std::string rewardID) {
  QxFriendsReferral_ClaimRewardsRequest request;
  request.rewardID = std::move(rewardID);
  const auto reply = co_await AskAcrossReconnects(std::move(request));
  if (!reply || !reply->success) {
    TellFailure(reply.result, reply.response.get());
    co_return RequestRewards();  // the status of the rewards may be outdated
  }
  TakeRewards(reply->rewardStatus);
  if (QxRewardDefinitionExtensions::RewardCount(reply->rewards) == 0) co_return;
  ScreenDirector::Director().PushDialogWithKey(
      "ItemRewardDialog",
      [rewards = reply->rewards](ItemRewardDialog& dialog) { dialog.show(rewards, ItemRewardDialogStyle::Voucher); });
}

ReferAFriendManager::RewardStatus ReferAFriendManager::GetRewardClaimStatus(
    const Row& row, const QxFriendsReferral_RewardStatus& status) {
  const std::int32_t complete = status.completeCount, claimed = status.claimedCount;
  const std::int32_t most = row.GetOr("maxRepeatable", 0);
  const bool isRepeatable = row.GetOr("repeatable", false);
  // Each claim of a repeatable reward uses up one referral, until no more claims are possible.
  const std::int64_t left = isRepeatable && claimed < most ? std::int64_t{complete} - claimed : complete;
  RewardStatus result{complete, claimed};
  result.completed = left >= row.GetOr("friendCount", 0);
  result.cannotClaimMore = result.completed && (isRepeatable ? claimed >= most : claimed > 0);
  return result;
}

std::vector<ReferAFriendManager::RewardStatus> ReferAFriendManager::GetRewards() const {
  std::vector<RewardStatus> rewards;
  for (const Row row : GameData::Current().referafriendRewardsData) {
    const std::size_t place = rewards.size();
    rewards.push_back(place < rewardStatus_.size() ? GetRewardClaimStatus(row, rewardStatus_[place]) : RewardStatus());
  }
  return rewards;
}

}  // namespace corvane
