/*
 * Disables a button and swaps its label while guilds are locked for the account level; Init() and
 * MainHUDController's repeated refreshes both run Refresh(), so an icon that stays on screen
 * unlocks without being rebuilt.
 */
#include "features/hud/JoinGuildButton.h"

#include "account/ClientAccountData.h"
#include "account/items/ItemTexts.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "gamedata/GuildLookups.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void JoinGuildButton::Bind(engine::Binding& bind) { bind("JoinGuildText", JoinGuildText_); }

void JoinGuildButton::Refresh() {
  const bool locked = GetGuildsLocked(LocalPlayer().AccountLevel());
  if (auto* button = Object().Get<engine::Button>()) button->SetInteractable(!locked);
  NullSafeSetText(JoinGuildText_, locked ? GetGuildsLockedText("outpost_join_guild_button_locked")
                                         : Localized("outpost_join_guild_button"));
}

}  // namespace corvane
