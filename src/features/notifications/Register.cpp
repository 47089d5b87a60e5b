/*
 * Sets up the notification features at startup and defines the dialogs for guild news. The rules
 * run later, when a queued notification gets its turn, so they read the player's guild at that
 * moment and not when the news arrived.
 */
#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/PlayerGuild.h"
#include "engine/Templates.h"
#include "features/notifications/NotificationsHandler.h"
#include "features/notifications/NotificationsManager.h"
#include "features/notifications/SystemMessageManager.h"
#include "features/notifications/events.h"
#include "foundation/Localized.h"
#include "gamedata/GuildLookups.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void RegisterNotifications() {
  engine::Templates::Components<NotificationsHandler>();
  FeatureManager::Add<ClientNotificationsManager>();
  FeatureManager::Add<ServerNotificationsManager>();
  FeatureManager::Add<SystemMessageManager>();

  // Notifications about the player's guild.
  NotificationsHandler::On<GuildLevelUpMessage>([](const auto&) {
    // The guild can be gone by the time this is shown. Then there is no name or level to tell, and
    // the notification is dropped.
    if (const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData())
      TellPlayer("guild_level_up_dialog_title",
                 Localized("guild_level_up_dialog_message", {AsTyped(guild->name), GuildLevelForXP(guild->xp)}));
  });
  NotificationsHandler::On<QxGuild_GuildMembershipChangedMessage>([](const auto& message) {
    const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
    // Checked before the guild, since a removed player may have none and this text needs no name.
    if (message->membershipChangedStatus == QxGuild_MembershipChangedStatus::Removed)
      TellPlayer("guild_kicked_title", "guild_kicked_message");
    else if (guild)
      TellPlayer("guild_accepted_title", Localized("guild_accepted_message", {AsTyped(guild->name)}));
  });
}

}  // namespace corvane
