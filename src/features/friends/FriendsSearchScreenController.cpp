#include "features/friends/FriendsSearchScreenController.h"

#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/events.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "features/friends/FriendsManager.h"
#include "foundation/LocalizationService.h"
#include "foundation/Logger.h"
#include "net/CommsManager.h"
#include "session/Session.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using enum engine::Need;
using Invitation = FriendAddContentCell::Invitation;

static void ShowFailure(const std::string& keys) { TellPlayer(keys + "_title", keys + "_message"); }

// --- players ---

void FoundPlayers::ShowFound(std::vector<QxFriends_FriendInfo> players) {
  // Invitations that got no answer can be sent again.
  std::erase_if(invitations_, [](const auto& asked) { return asked.second == Invitation::OnItsWay; });
  ShowItems(*list, std::move(players));
}

void FoundPlayers::Show(FriendAddContentCell& cell, const QxFriends_FriendInfo& info) {
  const auto asked = invitations_.find(info.accountSummary.playerID);
  cell.SetData(info, asked == invitations_.end() ? Invitation::None : asked->second,
               [this, player = info.accountSummary] { Invite(player); });
}

void FoundPlayers::Invite(const QxAccount_PlayerSummary& player) {
  const std::string id = player.playerID;
  SetInvitation(id, Invitation::OnItsWay);
  LocalPlayer().Get<FriendsManager>().RequestCreateInvitation(
      player, {.onSuccess = Bound(this, [this, id] { SetInvitation(id, Invitation::Sent); }),
               .onFailure = Bound(this, [this, id] { SetInvitation(id, Invitation::None); })});
}

void FoundPlayers::SetInvitation(const std::string& playerID, Invitation invitation) {
  invitations_[playerID] = invitation;
  if (list) list->ReconfigureAllCells();
}

// --- tab ---

void FriendsAddPanel::Bind(engine::Binding& bind) {
  bind.List("friendsAddScrollViewContentController", found_.list).Cells<FriendAddContentCell>(&found_);
}

engine::Routine FriendsAddPanel::Load() {
  QxFriends_FindAccountsRequest request;
  const auto reply = co_await AskAcrossReconnects(std::move(request));
  if (!reply) co_return CorvaneDialogPresenter::PresentBasicConnectionErrorDialog();
  if (!reply->success) co_return ShowFailure("panel_friends_find_failure");
  for (const auto& its : reply->accountInfos) GlobalDataCache::addPlayerSummary(its.accountSummary);
  found_.ShowFound(std::move(reply->accountInfos));
}

// --- screen ---

void FriendsSearchScreenController::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind.List("scrollView", found_.list).Cells<FriendAddContentCell>(&found_);
  bind("searchInput", searchInput_);
  bind("searchButton", searchButton_);
  bind("refreshButton", refreshButton_);
  bind("statusText", statusText_);
  bind("numFriendsText", numFriendsText_, Optional);
}

void FriendsSearchScreenController::OnCreated() {
  searchButton_->onClick.Add([this] { LoadSearchedFriendsBySearchKey(searchInput_->GetText()); });
  // Not at the end of editing, because a tap on "Add friend" also ends it and must not reload the list.
  searchInput_->onSubmit.Add([this](const std::string& text) { LoadSearchedFriendsBySearchKey(text); });
  refreshButton_->onClick.Add([this] { LoadSuggestedFriends(); });
  Listen<FriendsUpdated>([this](const auto&) { ShowNumFriends(); });
}

void FriendsSearchScreenController::BeginScreen() {
  ShowNumFriends();
  LoadSuggestedFriends();
}

void FriendsSearchScreenController::ShowNumFriends() {
  const auto& friends = LocalPlayer().Get<FriendsManager>();
  NullSafeSetTextFromLoc(numFriendsText_, "panel_friends_num_friends",
                         {friends.GetNumFriends(), friends.GetMaxNumFriends()});
}

void FriendsSearchScreenController::ShowStatus(const char* key) {
  SafeSetActive(statusText_, key != nullptr);
  if (key) NullSafeSetTextFromLoc(statusText_, key);
}

void FriendsSearchScreenController::LoadSuggestedFriends() {
  refreshButton_->SetInteractable(false);
  QxFriends_SuggestFriendsRequest request;
  request.locale = Services::Get<LocalizationService>().GetCurrentLocale();
  engine::Run(Load(std::move(request), false), this);
}

void FriendsSearchScreenController::LoadSearchedFriendsBySearchKey(const std::string& name) {
  if (name.empty()) return LoadSuggestedFriends();
  QxFriends_FindAccountsRequest request;
  request.searchKey = name;
  engine::Run(Load(std::move(request), true), this);
}

template <class Request>
engine::Routine FriendsSearchScreenController::Load(Request request, bool isSearch) {
  const int query = ++query_;
  ShowStatus("panel_friends_loading");
  SafeSetActive(found_.list, false);
  const RequestOptions options{.shield = isSearch ? TapShieldType::Show : TapShieldType::None};
  const auto reply = co_await AskAcrossReconnects(std::move(request), options);
  if (!isSearch) refreshButton_->SetInteractable(true);
  if (query != query_) co_return;
  if (reply && reply->success) co_return Take(std::move(reply->accountInfos), isSearch);
  Logger::Log(std::string(reply ? "failed friend " : "failed timeout friend ") + (isSearch ? "search" : "suggest") +
              " request");
  found_.ShowFound({});
  ShowStatus(nullptr);
  ShowFailure(reply ? "panel_friends_find_failure" : "panel_friends_find_failure_timeout");
}

void FriendsSearchScreenController::Take(std::vector<QxFriends_FriendInfo> players, bool isSearch) {
  const bool found = !players.empty();
  if (isSearch)
    std::erase_if(players, [own = LocalPlayer().KesplayerGukey().ToString()](const QxFriends_FriendInfo& its) {
      return its.accountSummary.playerID.empty() || its.accountSummary.playerID == own;
    });
  SafeSetActive(found_.list, found);
  found_.ShowFound(std::move(players));
  ShowStatus(found ? nullptr : "panel_friends_find_no_friends");
}

}  // namespace corvane
