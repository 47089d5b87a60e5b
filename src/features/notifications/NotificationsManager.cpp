/*
 * Fills the two queues of waiting notifications. The client's queue gets its entry from the login
 * data, the server's queue from messages that arrive while the player is logged in. Nothing is
 * shown here: an entry waits until the handler takes it out and finds the rule for its class.
 */
#include "features/notifications/NotificationsManager.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/LoginAccountData.h"
#include "account/PlayerGuild.h"
#include "account/events.h"
#include "features/notifications/NotificationsHandler.h"
#include "features/notifications/events.h"
#include "foundation/Localized.h"
#include "gamedata/GuildLookups.h"
#include "net/CommsManager.h"
#include "ui/screens/BasicDialogPresenter.h"

namespace corvane {

void ClientNotificationsManager::Start(const LoginAccountData& login) {
  if (login.guild && login.hasGuildRisen) AddNotif(std::make_shared<GuildLevelUpMessage>());
}

void ServerNotificationsManager::LocalPlayerDidLogin() {
  Keep<QxAccount_AccountLevelUpMessage>();
  Keep<QxAccount_AccountVIPLevelUpMessage>();
  Keep<QxAccount_CorvaneRaidVIPLevelUpMessage>();
  Keep<QxGuild_LevelUpMessage>();
  // Fired after the account has loaded the new guild, whose name the notification shows.
  WhileLoggedIn(EventManager::Listen<GuildMembershipChanged>([this](const GuildMembershipChanged& event) {
    // A leader who is added gets no notification, but a leader who is removed does.
    const bool isFounder = account_.Get<AccountGuild>().guildLeaderGukey() == account_.KesplayerGukey().ToString();
    if (event.added && isFounder) return;
    // Built here in the server's message type, so that it waits in the same queue as real server
    // messages.
    auto message = std::make_shared<QxGuild_GuildMembershipChangedMessage>();
    message->membershipChangedStatus =
        event.added ? QxGuild_MembershipChangedStatus::Added : QxGuild_MembershipChangedStatus::Removed;
    AddNotif(std::move(message));
  }));
}

template <class Message>
void ServerNotificationsManager::Keep() {
  // The message is copied into a shared pointer because the queue keeps it after this call.
  WhileLoggedIn(CommsManager::Instance().AddServerMessageListener<Message>(
      [this](const Message& message) { AddNotif(std::make_shared<Message>(message)); }));
}

}  // namespace corvane
