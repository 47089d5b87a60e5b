#include "features/friends/FriendsScreenController.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "engine/ui/Text.h"
#include "features/friends/FriendsManager.h"
#include "features/friends/ReferAFriendManager.h"
#include "features/vouchers/VoucherManager.h"
#include "session/Session.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void FriendsScreenController::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("tabButtonGroup", tabButtonGroup_, engine::Need::Optional);
  bind("numFriendsText", numFriendsText_, engine::Need::Optional);
}

void FriendsScreenController::OnCreated() {
  Listen<FriendsUpdated>([this](const auto&) { Refresh(); });
}

void FriendsScreenController::BeginScreen() {
  Refresh();
  LocalPlayer().Get<FriendsManager>().RequestListFriends([] { EventManager::Fire(FriendsUpdated()); },
                                                         TapShieldType::Show);
  LocalPlayer().Get<ReferAFriendManager>().RequestRewards();  // for the badge
}

void FriendsScreenController::ShowReferFriend() {
  if (tabButtonGroup_) tabButtonGroup_->setSelectedByData("refer");
}

void FriendsScreenController::Refresh() {
  const auto& friends = LocalPlayer().Get<FriendsManager>();
  NullSafeSetTextFromLoc(numFriendsText_, "panel_friends_num_friends",
                         {friends.GetNumFriends(), friends.GetMaxNumFriends()});
}

void FriendRequestsCountControl::Bind(engine::Binding& bind) {
  CountControl::Bind(bind);
  bind.Value("includeGiftsReadyToCollect", includeGiftsReadyToCollect_, true);
  bind.Value("includeGiftsReadyToSend", includeGiftsReadyToSend_, true);
  bind.Value("includeFriendRequests", includeFriendRequests_, true);
}

std::int32_t FriendRequestsCountControl::GetCount() {
  if (!Session::Current().HasLocalPlayer()) return 0;
  const auto& friends = LocalPlayer().Get<FriendsManager>();
  std::int64_t count = 0;
  if (includeGiftsReadyToCollect_)
    count += std::ranges::count_if(LocalPlayer().Get<VoucherManager>().GetOrderedVouchers(),
                                   [](const auto& its) { return VoucherManager::IsSocialVoucher(*its); });
  if (includeGiftsReadyToSend_)
    count += std::ranges::count_if(friends.GetFriends(),
                                   [&](const auto& its) { return friends.CanGift(its.accountSummary.playerID); });
  if (includeFriendRequests_) count += friends.GetNumReceivedInvitations();
  return static_cast<std::int32_t>(count);
}

}  // namespace corvane
