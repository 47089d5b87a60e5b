/*
 * Fills the cells for friends, friend requests and suggestions. PlayerCell stores the player and
 * shows the info panel and the last login, and the three kinds add their buttons. OnCreated
 * attaches the handlers, which read playerSummary_ or the stored callback only when clicked, so a
 * cell can be refilled with another player without attaching them again. Accepting and declining
 * go to the server from here; deleting and inviting are left to callbacks given by whoever fills
 * the cell.
 */
#include "features/friends/FriendCells.h"

#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/friends/FriendsManager.h"
#include "features/heroes/BarracksManager.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "foundation/TimeTools.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"
#include "session/GameLaunchData.h"
#include "session/Session.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/heroes/PlayerInfoPanel.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using enum engine::Need;

namespace {

void ShowOutcome(const std::string& title, const std::string& message, const std::string& name) {
  TellPlayer(title, message.empty() ? "" : Localized(message, {AsTyped(name)}));
}

/// Ignores lost connections, which the login restores.
void ShowUnansweredInvitation(ResponseResult result, const char* log) {
  Logger::Log(log);
  if (result == ResponseResult::FAILURE) CorvaneDialogPresenter::PresentBasicConnectionErrorDialog();
}

// The list changes when the server reports the result. By then the cell may show another player.

void AcceptInvitation(const QxAccount_PlayerSummary& player) {
  QxFriends_AcceptInvitationRequest request;
  request.friendAccountGukey = QxGukey(player.playerID);
  // The callback gets copies of the ID and name, so it needs nothing from the cell when the answer
  // arrives.
  CommsManager::Instance().Request(
      std::move(request), {},
      [id = player.playerID, name = player.accountName](ResponseResult result,
                                                        QxFriends_AcceptInvitationResponse* response) {
        // A null response means that no answer came. A refusal arrives as a response whose success
        // is false.
        if (!response) return ShowUnansweredInvitation(result, "invite accept timeout");
        Logger::Log(response->success ? "invite accept success" : "invite accept failure " + response->errorCode);
        if (response->success)
          return ShowOutcome("panel_friends_invite_accept_success_title", "panel_friends_invite_accept_success_message",
                             name);
        // This general text stays unless the error is "isFull", which has a text for either side.
        std::string message = "panel_friends_invite_accept_failure_message";
        if (response->errorCode == "isFull") {
          // The account ID in the error tells whose list is full: the ID from the invitation means
          // the other player's, the local ID the player's own.
          if (response->errorAccountID == id) {
            message = "panel_friends_invite_accept_failure_friend_full_message";
          } else if (response->errorAccountID == LocalPlayer().KesplayerGukey().ToString()) {
            message = "panel_friends_invite_accept_failure_full_message";
          } else {
            // If the ID fits neither side, the dialog shows the failure title without a message,
            // and the log gets both IDs.
            message.clear();
            Logger::Error("invalid player id is neither local nor friend account id", Logger::LocalAndRemote,
                          {{"accountID", response->errorAccountID}, {"friendAccountID", id}});
          }
        }
        ShowOutcome("panel_friends_invite_accept_failure_title", message, name);
      });
}

void DeclineInvitation(const QxAccount_PlayerSummary& player) {
  QxFriends_DeclineInvitationRequest request;
  request.friendAccountGukey = QxGukey(player.playerID);
  CommsManager::Instance().Request(
      std::move(request), {},
      [name = player.accountName](ResponseResult result, QxFriends_DeclineInvitationResponse* response) {
        if (!response) return ShowUnansweredInvitation(result, "invite decline timeout");
        Logger::Log(response->success ? "invite decline success" : "invite decline failure");
        const std::string keys =
            response->success ? "panel_friends_invite_decline_success" : "panel_friends_invite_decline_failure";
        // Success gives "panel_friends_invite_decline_success_title" and the same key ending in
        // "_message"; a refusal uses the failure pair.
        ShowOutcome(keys + "_title", keys + "_message", name);
      });
}

}  // namespace

// --- common part ---

void PlayerCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("playerInfo", playerInfo_);
  bind("lastLoginTimeAgo", lastLoginTimeAgo_, Optional);
  bind("visitButton", visitButton_, Optional);
}

void PlayerCell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
  // The button is optional in the layout, so it may be null here.
  if (visitButton_)
    visitButton_->onClick.Add(
        [this] { Services::Get<BarracksManager>().ShowBarracks(QxGukey(playerSummary_.playerID)); });
}

void PlayerCell::SetPlayer(const QxAccount_PlayerSummary& player, const char* present) {
  playerSummary_ = player;
  // The panel gets the address of the cell's own copy, not of the parameter, which may end with
  // this call. The copy must therefore be filled first.
  playerInfo_->setPlayer(&playerSummary_);
  const TimeSpan since = ClientTime::CurrentTime() - player.lastSessionStartDate;
  // A session that began two hours ago shows that duration. If its start is not before the current
  // time, there is no age to print, so the text for `present` appears, or an empty one if that is
  // null.
  if (since.TotalSeconds() > 0)
    NullSafeSetTextFromLoc(lastLoginTimeAgo_, "panel_friends_last_session_start_time_ago",
                           {TimeTools::GetPrettyStringForTime(since)});
  else
    NullSafeSetText(lastLoginTimeAgo_, present ? Localized(present) : "");
}

// --- friends ---

void FriendContentCell::Bind(engine::Binding& bind) {
  PlayerCell::Bind(bind);
  bind("giftSent", giftSent_, Optional);
  bind("giftButton", giftButton_);
  bind("deleteButton", deleteButton_);
  bind("undoButton", undoButton_);
}

void FriendContentCell::OnCreated() {
  PlayerCell::OnCreated();
  giftButton_->onClick.Add([this] { LocalPlayer().Get<FriendsManager>().SendGift(playerSummary_.playerID); });
  // Copy the callback, since it refills this cell.
  deleteButton_->onClick.Add([this] {
    const auto mark = onMark_;
    mark(true);
  });
  undoButton_->onClick.Add([this] {
    const auto mark = onMark_;
    mark(false);
  });
}

void FriendContentCell::SetData(const QxAccount_PlayerSummary& player, bool manages, bool deletes,
                                std::function<void(bool)> onMark) {
  onMark_ = std::move(onMark);
  SetPlayer(player);
  // SetPlayer has just written the last login into this label, so the deletion message must come
  // after it.
  if (deletes) NullSafeSetTextFromLoc(lastLoginTimeAgo_, "panel_friends_delete_success_message");
  const bool canGift = LocalPlayer().Get<FriendsManager>().CanGift(player.playerID);
  // While managing, a friend has the delete button or, once marked, the undo button, and gifting
  // is hidden. Otherwise the gift button appears if a gift is possible; if not, the sent mark
  // does, provided that the launch data allows gifting.
  SafeSetActive(deleteButton_, manages && !deletes);
  SafeSetActive(undoButton_, manages && deletes);
  SafeSetActive(giftButton_, !manages && canGift);
  SafeSetActive(giftSent_, !manages && !canGift && Session::Current().LaunchData().AllowFriendGifting);
}

// --- requests ---

void FriendRequestContentCell::Bind(engine::Binding& bind) {
  PlayerCell::Bind(bind);
  bind("acceptInvitationButton", acceptInvitationButton_);
  bind("declineInvitationButton", declineInvitationButton_);
}

void FriendRequestContentCell::OnCreated() {
  PlayerCell::OnCreated();
  acceptInvitationButton_->onClick.Add([this] { AcceptInvitation(playerSummary_); });
  declineInvitationButton_->onClick.Add([this] { DeclineInvitation(playerSummary_); });
}

// --- suggestions ---

void FriendAddContentCell::Bind(engine::Binding& bind) {
  PlayerCell::Bind(bind);
  bind("repHero", repHero_, Optional);
  bind("inviteButton", inviteButton_);
  bind("inviteButtonText", inviteButtonText_, Optional);
}

void FriendAddContentCell::OnCreated() {
  PlayerCell::OnCreated();
  inviteButton_->onClick.Add([this] {
    // Calling a copy keeps the callback alive even if it refills this cell and thereby replaces
    // onInvite_.
    const auto invite = onInvite_;
    invite();
  });
}

void FriendAddContentCell::SetData(const QxFriends_FriendInfo& info, Invitation invitation,
                                   std::function<void()> onInvite) {
  onInvite_ = std::move(onInvite);
  SetPlayer(info.accountSummary);
  if (repHero_) repHero_->setCharacter(GlobalDataCache::characterFromPlatformItem(info.platformHero, false));
  const auto& friends = LocalPlayer().Get<FriendsManager>();
  // A full list blocks inviting too: with 50 of 50 friends the button is off even for a player who
  // has not been invited.
  inviteButton_->SetInteractable(invitation == Invitation::None &&
                                 friends.GetNumFriends() < friends.GetMaxNumFriends());
  // States other than Sent keep the normal text, even if they disable the button.
  NullSafeSetTextFromLoc(inviteButtonText_, invitation == Invitation::Sent ? "friendsSendRequestDone_button"
                                                                           : "friendsSendRequest_button");
}

}  // namespace corvane
