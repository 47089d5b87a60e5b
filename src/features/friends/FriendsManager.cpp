#include "features/friends/FriendsManager.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/LoginAccountData.h"
#include "account/events.h"
#include "battle/units/Character.h"
#include "features/friends/events.h"
#include "foundation/LocalizationService.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"
#include "session/Dialogs.h"
#include "session/GameLaunchData.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

/// Ignores lost connections, which the login restores.
void ShowUnanswered(ResponseResult result, const char* log) {
  Logger::Log(log);
  if (result == ResponseResult::FAILURE) Dialogs::Current().PresentBasicConnectionErrorDialog("");
}

void ShowResult(const char* log, const std::string& keys) {
  Logger::Log(log);
  Dialogs::Current().PresentMessage(keys + "_title", keys + "_message");
}

/// Friends can get new gifts and lend their heroes again every day.
engine::Routine TellEachReset() {
  DateTime reset = FriendsManager::GetNextReset();
  while (true) {
    co_await engine::RealSeconds(1);
    if (ClientTime::CurrentTime() < reset) continue;
    reset = FriendsManager::GetNextReset();
    EventManager::Fire(FriendsUpdated());
  }
}

}  // namespace

FriendsManager::~FriendsManager() = default;

void FriendsManager::Start(const LoginAccountData& login) {
  QxFriends_ListFriendsResponse response = login.friends;
  maxNumFriends_ = response.maxNumFriends;
  maxHeroesUsage_ = response.maxHeroUsage;
  TakeFriends(response);
  engine::Run(TellEachReset(), this);
}

void FriendsManager::LocalPlayerDidLogin() {
  CommsManager& comms = CommsManager::Instance();
  const auto reload = [this](const char* log) {
    Logger::Log(log);
    RequestListFriends([] { EventManager::Fire(FriendsUpdated()); }, TapShieldType::Show);
  };
  WhileLoggedIn(
      comms.AddServerMessageListener<QxFriends_FriendAddedMessage>([reload](const auto&) { reload("friend added"); }));
  WhileLoggedIn(comms.AddServerMessageListener<QxFriends_FriendDeletedMessage>(
      [reload](const auto&) { reload("friend deleted"); }));
  WhileLoggedIn(comms.AddServerMessageListener<QxFriends_InvitationDeletedMessage>([this](const auto&) {
    Logger::Log("invitation deleted");  // the message does not contain the invitation
    RequestListInvitations([] { EventManager::Fire(InvitationsUpdated()); });
  }));
  WhileLoggedIn(comms.AddServerMessageListener<QxFriends_InvitationRequestMessage>([this](const auto& message) {
    Logger::Log("invitation requested");
    if (GetFriendshipStatus(message.receivedInvitation.friendAccountGukey) != FriendshipStatus::Received)
      receivedInvitations_.push_back(message.receivedInvitation);
    EventManager::Fire(InvitationsUpdated());
  }));

  if (GetNumFriends() < maxNumFriends_) {
    QxFriends_EnableFriendSearchRequest request;
    request.locale = Services::Get<LocalizationService>().GetCurrentLocale();
    comms.SendServerMessage(std::move(request));
  } else {
    comms.SendServerMessage(QxFriends_DisableFriendSearchRequest());
  }
  RequestListInvitations([] { EventManager::Fire(InvitationsUpdated()); });
}

void FriendsManager::AddFriends(std::vector<QxAccount_PlayerSummary>& friends) const {
  for (const QxFriends_FriendInfo& its : friends_) friends.push_back(its.accountSummary);
}

// --- friends and invitations ---

FriendsManager::FriendshipStatus FriendsManager::GetFriendshipStatus(const QxGukey& player) const {
  const std::string id = player.ToString();
  if (std::ranges::any_of(friends_, [&](const auto& its) { return its.accountSummary.playerID == id; }))
    return FriendshipStatus::Friend;
  return std::ranges::count(receivedInvitations_, player, &QxFriends_InvitationInfo::friendAccountGukey) > 0
             ? FriendshipStatus::Received
             : FriendshipStatus::None;
}

void FriendsManager::RequestListFriends(std::function<void()> callback, TapShieldType shield) {
  if (callback) waitingForFriends_.push_back(std::move(callback));
  if (std::exchange(requestingFriends_, true)) return;
  CommsManager::Instance().Request(
      QxFriends_ListFriendsRequest(), {.shield = shield, .isRepeated = true},  // each login loads them
      Bound(this, [this, shield](ResponseResult result, QxFriends_ListFriendsResponse* response) {
        requestingFriends_ = false;
        const auto waiting = std::exchange(waitingForFriends_, {});
        // Without a shield, the player did not ask for the list and keeps the old one.
        if (!response && shield == TapShieldType::None) return Logger::Log("list friends timeout");
        if (!response) return ShowUnanswered(result, "list friends timeout");
        if (!response->success) return ShowResult("list friends failure", "panel_friends_list_failure");
        Logger::Log("list friends success");
        TakeFriends(*response);
        for (const auto& callback : waiting) Logger::Guard(callback);
      }));
}

void FriendsManager::TakeFriends(QxFriends_ListFriendsResponse& response) {
  friends_ = std::move(response.friends);
  for (const QxFriends_FriendInfo& its : friends_) GlobalDataCache::addPlayerSummary(its.accountSummary);
  representativeHeroes_.clear();
  hasMadeHeroes_ = false;
  if (QxGukey::IsGukey(response.localRepHero)) Lend(QxGukey(response.localRepHero));
  gifts_ = {response.lastGiftRollover, std::move(response.giftsRecipientsForDay)};
  heroesUsed_ = {response.lastHeroUsedRollover, std::move(response.heroUsedFriendIDsForDay)};
}

void FriendsManager::RequestListInvitations(std::function<void()> callback) {
  CommsManager::Instance().Request(
      QxFriends_ListInvitationsRequest(), {.shield = TapShieldType::None},
      Bound(this,
            [this, callback = std::move(callback)](ResponseResult result, QxFriends_ListInvitationsResponse* response) {
              if (!response) return ShowUnanswered(result, "list invitations timeout");
              if (!response->success)
                return ShowResult("list invitations failure", "panel_friends_invitations_find_failure");
              Logger::Log("list invitations success");
              receivedInvitations_ = std::move(response->receivedInvitations);
              if (callback) callback();
            }));
}

void FriendsManager::RequestCreateInvitation(const QxAccount_PlayerSummary& player, InvitationCallbacks callbacks) {
  QxFriends_CreateInvitationRequest request;
  request.friendAccountGukey = QxGukey(player.playerID);
  CommsManager::Instance().Request(
      std::move(request), {},
      [id = player.playerID, name = player.accountName, callbacks = std::move(callbacks)](
          ResponseResult result, QxFriends_CreateInvitationResponse* response) {
        if (!response)
          return callbacks.onTimeout ? callbacks.onTimeout() : ShowUnanswered(result, "invite friend timeout");
        Logger::Log(response->success ? "invite friend success" : "invite friend failure");
        if (response->success && callbacks.onSuccess) return callbacks.onSuccess();
        if (!response->success && callbacks.onFailure) callbacks.onFailure();

        const std::string keys = response->success ? "panel_friends_invite_success" : "panel_friends_invite_failure";
        std::string message = keys + "_message";
        if (!response->success && response->errorCode == "isFull") {
          if (response->errorAccountID == id) {
            message = keys + "_friend_full_message";
          } else if (response->errorAccountID == LocalPlayer().KesplayerGukey().ToString()) {
            message = keys + "_full_message";
          } else {
            Logger::Error("invalid player id is neither local nor friend account id", Logger::LocalAndRemote,
                          {{"accountID", response->errorAccountID}, {"friendAccountID", id}});
          }
        }
        Dialogs::Current().PresentMessage(keys + "_title", Localized(message, {AsTyped(name)}));
      });
}

// --- gifts ---

bool FriendsManager::Day::IsOver() const { return (ClientTime::CurrentTime() - rollover).TotalDays() >= 1; }
bool FriendsManager::Day::Has(std::string_view playerID) const {
  return !IsOver() && std::ranges::count(players, playerID) > 0;
}

bool FriendsManager::CanGift(std::string_view playerID) const {
  return Session::Current().LaunchData().AllowFriendGifting && !gifts_.Has(playerID);
}

bool FriendsManager::CanSendGifts() const {
  return std::ranges::any_of(friends_, [this](const auto& its) { return CanGift(its.accountSummary.playerID); });
}

template <class Request>
void FriendsManager::Gift(Request request) {
  if (!Session::Current().LaunchData().AllowFriendGifting) return;
  CommsManager::Instance().Request(std::move(request), {},
                                   Bound(this, [this](ResponseResult result, typename Request::Response* response) {
                                     if (!response) return ShowUnanswered(result, "gift timeout");
                                     if (!response->success)
                                       return ShowResult("gift failure", "panel_friends_gift_failure");
                                     gifts_ = {response->lastGiftRollover, std::move(response->giftsRecipientsForDay)};
                                     EventManager::Fire(FriendsUpdated());
                                     ShowResult("gift success", "panel_friends_gift_success");
                                   }));
}

void FriendsManager::SendGift(std::string_view playerID) {
  QxFriends_SendGiftRequest request;
  request.friendAccountGukey = QxGukey(playerID);
  Gift(std::move(request));
}

void FriendsManager::SendGiftAll() { Gift(QxFriends_GiftAllRequest()); }

// --- hero lent by the player ---

void FriendsManager::Lend(const QxGukey& heroID) {
  if (std::exchange(localRepresentativeHeroGukey_, heroID) != heroID)
    EventManager::Fire(CharacterRosterChangeMessage());  // lists show lent heroes as busy
}

void FriendsManager::RequestSetRepresentative(const Character& hero, std::function<void()> callback) {
  QxAccount_SetRepresentativeHeroRequest request;
  request.heroID = hero.uniqueID.ToString();
  CommsManager::Instance().Request(
      std::move(request), {},
      Bound(this, [this, id = hero.uniqueID, callback = std::move(callback)](
                      ResponseResult result, QxAccount_SetRepresentativeHeroResponse* response) {
        if (!response) return ShowUnanswered(result, "set rep timeout");
        Logger::Log(response->success ? "set rep success" : "set rep failure");
        if (response->success) Lend(id);
        if (callback) callback();
        if (!response->success) TellFailure(result, response);
      }));
}

}  // namespace corvane
