/*
 * Sets up the island once at the start, with its title and icon, and afterwards keeps only the
 * mist up to date. RefreshShroud runs at the start and again after changes to the account, the
 * guild or the language. Most parts of the island are optional, so a template may leave them out.
 */
#include "features/leaderboards/TorvelController.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/events.h"
#include "engine/ui/Text.h"
#include "features/worldmap/board/FestivalWidget.h"
#include "features/worldmap/board/Indicators.h"
#include "gamedata/GameData.h"
#include "gamedata/GuildLookups.h"
#include "gamedata/events.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void TorvelController::Bind(engine::Binding& bind) {
  bind("title", title_, engine::Need::Optional);
  bind("widget", widget_, engine::Need::Optional);
  bind("shroud", shroud_, engine::Need::Optional);
  bind("lockedText", lockedText_, engine::Need::Optional);
  bind.Value("indicatorLocation", indicatorLocation_);
}

void TorvelController::OnStarted() {
  const bool isOpen = GameData::Current().gameDefs.GetOr("torvel_view_enabled", false);
  // The keys end in "True" or "False" with a capital letter, so the words are spelled out here.
  NullSafeSetTextFromLoc(title_, std::string("title_region_torvel_enabled_") + (isOpen ? "True" : "False"));
  const Row row = FindIndicator(indicatorLocation_);
  // Without a row for this location, the widget is hidden and gets no icon.
  SafeSetActive(widget_, bool(row));
  if (row && widget_) widget_->SafeInitIcon(row.GetOr("iconBundle", ""), row.GetOr("icon", ""), {});
  RefreshShroud();
  const auto refresh = [this](const auto&) { RefreshShroud(); };
  Listen<ClientAccountData::Updated>(refresh);
  Listen<PlayerGuildInformationChanged>(refresh);
  Listen<LocaleChanged>(refresh);
}

void TorvelController::RefreshShroud() {
  const bool hasGuild = LocalPlayer().Get<AccountGuild>().HasGuild();
  // Both conditions are needed: a player who already has a guild sees no mist, whatever the
  // account level.
  SafeSetActive(shroud_, !hasGuild && GetGuildsLocked(LocalPlayer().AccountLevel()));
  NullSafeSetText(lockedText_, GetGuildsLockedText("outpost_join_guild_button_locked"));
}

}  // namespace corvane
