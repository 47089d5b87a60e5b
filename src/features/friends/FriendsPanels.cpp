#include "features/friends/FriendsPanels.h"

#include <algorithm>

#include "account/AccountLevels.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/events.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "features/friends/FriendsManager.h"
#include "features/friends/events.h"
#include "foundation/Culture.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "net/CommsManager.h"
#include "session/GameLaunchData.h"
#include "session/Session.h"
#include "ui/controls/Dropdown.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

using enum engine::Need;

// --- order ---

void FriendsBasePanel::Sort(Summaries& players, SortStyle style, SortDirection direction) {
  const auto compare = [&](const QxAccount_PlayerSummary& a, const QxAccount_PlayerSummary& b) {
    const auto difference = style == SortStyle::Level ? std::int64_t{AccountLevels.LevelForXP(a.accountXP)} -
                                                            AccountLevels.LevelForXP(b.accountXP)
                                                      : a.lastSessionStartDate.ticks - b.lastSessionStartDate.ticks;
    return difference != 0 ? difference : Culture::Current().Compare(a.accountName, b.accountName);
  };
  std::ranges::sort(players, [&](const auto& a, const auto& b) {
    return direction == SortDirection::Ascending ? compare(a, b) < 0 : compare(a, b) > 0;
  });
}

void FriendsBasePanel::Bind(engine::Binding& bind) {
  bind("sortDropdown", sortDropdown_, Optional);
  bind("sortDirectionButton", sortDirectionButton_, Optional);
  bind("sortDirectionImage", sortDirectionImage_, Optional);
}

void FriendsBasePanel::OnCreated() {
  if (sortDropdown_) {
    sortDropdown_->SetOptions(
        {Localized("panel_friends_list_sort_by_level"), Localized("panel_friends_list_sort_by_login")});
    sortDropdown_->onChosen.Add([this](int index) {
      style_ = static_cast<SortStyle>(index);
      SortSummaries();
    });
  }
  if (!sortDirectionButton_) return;
  sortDirectionButton_->onClick.Add([this] {
    const bool ascends = direction_ == SortDirection::Descending;
    direction_ = ascends ? SortDirection::Ascending : SortDirection::Descending;
    const float way = ascends ? -1.0f : 1.0f;
    if (sortDirectionImage_) sortDirectionImage_->Object().SetScale({way, way});  // rotated by 180 degrees
    SortSummaries();
  });
}

void FriendsBasePanel::SortSummaries() {
  Summaries players = Items();
  Sort(players, style_, direction_);
  RefreshItems(*list_, std::move(players));
}

// --- friends ---

void FriendsListPanel::Bind(engine::Binding& bind) {
  FriendsBasePanel::Bind(bind);
  bind.List("friendsListScrollViewContentController", list_).Cells<FriendContentCell>(this);
  bind("giftAllButton", giftAllButton_, Optional);
  bind("findFriendsButton", findFriendsButton_, Optional);
  bind("manageButton", manageButton_, Optional);
  bind("saveButton", saveButton_, Optional);
  bind("cancelButton", cancelButton_, Optional);
}

void FriendsListPanel::OnCreated() {
  FriendsBasePanel::OnCreated();
  const auto wire = [](const engine::Ref<engine::Button>& button, std::function<void()> action) {
    if (button) button->onClick.Add(std::move(action));
  };
  wire(giftAllButton_, [] { LocalPlayer().Get<FriendsManager>().SendGiftAll(); });
  wire(findFriendsButton_, [] { ScreenDirector::Director().PushScreenWithKey("FriendsSearch"); });
  wire(manageButton_, [this] { SetState(State::Manage); });
  wire(cancelButton_, [this] { SetState(State::Normal); });
  wire(saveButton_, [this] { OnSaveButtonClicked(); });
  Listen<FriendsUpdated>([this](const auto&) {
    if (ActiveAndEnabled()) Refresh();
  });
  SetState(State::Normal);
}

void FriendsListPanel::Refresh() {
  if (!Session::Current().HasLocalPlayer()) return;
  const auto& manager = LocalPlayer().Get<FriendsManager>();
  Summaries friends;
  for (const QxFriends_FriendInfo& its : manager.GetFriends()) friends.push_back(its.accountSummary);
  std::erase_if(friendGukeysToDelete_, [&](const QxGukey& id) {
    return manager.GetFriendshipStatus(id) != FriendsManager::FriendshipStatus::Friend;
  });
  Sort(friends, style_, direction_);
  RefreshItems(*list_, std::move(friends));
  if (giftAllButton_) giftAllButton_->SetInteractable(manager.CanSendGifts());
  ShowSaveButton();
}

void FriendsListPanel::Show(PlayerCell& cell, const QxAccount_PlayerSummary& player) {
  const QxGukey id(player.playerID);
  dynamic_cast<FriendContentCell&>(cell).SetData(player, state_ == State::Manage,
                                                 std::ranges::count(friendGukeysToDelete_, id) > 0,
                                                 [this, id](bool deletes) { Mark(id, deletes); });
}

void FriendsListPanel::SetState(State state) {
  state_ = state;
  friendGukeysToDelete_.clear();
  const bool manages = state == State::Manage;
  SafeSetActive(manageButton_, !manages);
  SafeSetActive(findFriendsButton_, !manages);
  SafeSetActive(giftAllButton_, !manages && Session::Current().LaunchData().AllowFriendGifting);
  SafeSetActive(saveButton_, manages);
  SafeSetActive(cancelButton_, manages);
  ShowSaveButton();
  list_->ReconfigureAllCells();
}

void FriendsListPanel::Mark(const QxGukey& player, bool deletes) {
  std::erase(friendGukeysToDelete_, player);
  if (deletes) friendGukeysToDelete_.push_back(player);
  ShowSaveButton();
  list_->ReconfigureAllCells();
}

void FriendsListPanel::ShowSaveButton() {
  if (saveButton_) saveButton_->SetInteractable(!friendGukeysToDelete_.empty());
}

/// Returns the text key for one or several friends.
static std::string KeyFor(std::size_t friends, const std::string& what) {
  return (friends == 1 ? "panel_friends_delete_" : "panel_friends_delete_multi_") + what + "_message";
}

void FriendsListPanel::OnSaveButtonClicked() {
  const std::size_t count = friendGukeysToDelete_.size();
  if (count == 0) return;
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "panel_friends_delete_confirm_title",
       .message = Localized(KeyFor(count, "confirm"), {static_cast<std::int32_t>(count)}),
       .onConfirmed = Bound(this, [this] { DeleteFriends(); }),
       .showsCancelButton = true});
}

void FriendsListPanel::DeleteFriends() {
  QxFriends_DeleteFriendshipMultiRequest request;
  request.friendAccountGukeys = friendGukeysToDelete_;
  const std::size_t count = friendGukeysToDelete_.size();
  if (count == 0) return;  // these friends have left in the meantime
  CommsManager::Instance().Request(
      std::move(request), {},
      Bound(this, [this, count](ResponseResult result, QxFriends_DeleteFriendshipMultiResponse* response) {
        if (!response) {
          if (result == ResponseResult::FAILURE) CorvaneDialogPresenter::PresentBasicConnectionErrorDialog();
          return;
        }
        const std::string outcome = response->success ? "success" : "failure";
        TellPlayer("panel_friends_delete_" + outcome + "_title",
                   Localized(KeyFor(count, outcome), {static_cast<std::int32_t>(count)}));
        if (response->success) SetState(State::Normal);
      }));
}

// --- requests ---

void FriendsRequestPanel::Bind(engine::Binding& bind) {
  FriendsBasePanel::Bind(bind);
  bind.List("friendsRequestScrollViewContentController", list_).Cells<FriendRequestContentCell>(this);
}

void FriendsRequestPanel::OnCreated() {
  FriendsBasePanel::OnCreated();
  Listen<InvitationsUpdated>([this](const auto&) {
    if (ActiveAndEnabled()) RequestListInvitations();
  });
}

void FriendsRequestPanel::Show(PlayerCell& cell, const QxAccount_PlayerSummary& player) {
  dynamic_cast<FriendRequestContentCell&>(cell).SetData(player);
}

void FriendsRequestPanel::RequestListInvitations() {
  if (!Session::Current().HasLocalPlayer()) return;
  LocalPlayer().Get<FriendsManager>().RequestListInvitations(Bound(this, [this] {
    std::vector<std::string> ids;
    for (const auto& its : LocalPlayer().Get<FriendsManager>().GetReceivedInvitations())
      ids.push_back(its.friendAccountGukey.ToString());
    if (ids.empty()) return RefreshItems(*list_, {});
    GlobalDataCache::getPlayerData(
        ids,
        Bound(this,
              [this](bool success, const std::vector<const QxAccount_PlayerSummary*>& results) {
                if (!success) return;
                Summaries players;
                for (const auto* its : results)
                  if (its) players.push_back(*its);
                RefreshItems(*list_, std::move(players));
              }),
        TapShieldType::None, true);
  }));
}

}  // namespace corvane
