/*
 * Registers the HUD's components and the rows that MainHUDController and StyleSheetHud turn into
 * icons. RegisterHud() describes the buttons as data. The conditions and key functions in the rows
 * run later, when icons are chosen, so they read the player's state and the current screen at that
 * time.
 */
#include "account/AccountEvents.h"
#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "engine/Templates.h"
#include "features/hud/AccountInfoPanel.h"
#include "features/hud/EventButtonController.h"
#include "features/hud/HudRows.h"
#include "features/hud/JoinGuildButton.h"
#include "features/hud/MainHUDController.h"
#include "features/hud/StyleSheetHud.h"
#include "features/store/StorePresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

/// The guild's own screens do not need a button that leads to them.
bool IsAtGuild() {
  // Null while no screen is set, which counts as not being at the guild; the HUD refreshes again
  // on ScreenEntered.
  const ScreenController* screen = ScreenDirector::Director().CurrentScreen();
  constexpr std::string_view guildScreens[] = {"GuildMain", "GuildContributeScreen", "GuildMembersScreen"};
  return screen && std::ranges::find(guildScreens, screen->ScreenKey()) != std::end(guildScreens);
}

std::vector<std::string> EventIDs() {
  std::vector<std::string> ids = LocalPlayer().Get<AccountEvents>().GetActiveEventIDs();
  // An ID becomes an icon, so one that is both active and next must appear once: active A, B and
  // next B, C give A, B, C.
  for (const std::string& next : LocalPlayer().Get<AccountEvents>().GetNextEventIDs())
    if (std::ranges::find(ids, next) == ids.end()) ids.push_back(next);
  return ids;
}

}  // namespace

void RegisterHud() {
  using engine::Templates;
  Templates::Components<AccountInfoPanel, MainHUDController, EventButtonController, JoinGuildButton>();
  Templates::Register<StyleSheetHud>("StyleSheetHud");

  // `onTap` replaces the usual opening of the screen, but `opens` still hides the row if there is
  // no "Store" template.
  HudRows::Add({.column = HudRow::Column::Bottom,
                .order = 0,
                .unlockedBy = "main_hud_shop_unlock",
                .icon = "HudShop",
                .text = "hud_shop",
                .sprite = "atlas-hud/shop",
                .badge = "StoreOfferNewCountControl",
                .opens = "Store",
                .onTap = PresentStoreForCurrentScreen});
  HudRows::Add({.column = HudRow::Column::Bottom,
                .order = 1,
                .unlockedBy = "main_hud_quests_unlock",
                .icon = "HudQuests",
                .text = "hud_quests",
                .sprite = "atlas-hud/quests",
                .badge = "QuestBadges",
                .opens = "Quests"});
  HudRows::Add({.column = HudRow::Column::Bottom,
                .order = 2,
                .unlockedBy = "main_hud_friends_unlock",
                .icon = "HudFriends",
                .text = "hud_friends",
                .sprite = "atlas-hud/friends",
                .badge = "FriendRequestsCountControl",
                .opens = "Friends"});
  HudRows::Add({.column = HudRow::Column::Bottom,
                .order = 3,
                .icon = "HudViewGuild",
                .text = "hud_guild",
                .sprite = "atlas-hud/guild",
                .badge = "GuildCountControl",
                .opens = "GuildMain",
                .isShown = [] { return LocalPlayer().Get<AccountGuild>().HasGuild() && !IsAtGuild(); }});
  // Shares order 3 with the row above, since HasGuild() lets at most one of them be shown. The
  // account level is not tested here: JoinGuildButton disables itself instead of hiding the row.
  HudRows::Add({.column = HudRow::Column::Bottom,
                .order = 3,
                .unlockedBy = "main_hud_corvane_unlock",
                .icon = "HudJoinGuild",
                .opens = "GuildSearch",
                .isShown = [] { return !LocalPlayer().Get<AccountGuild>().HasGuild() && !IsAtGuild(); }});

  // Makes one icon per event ID, which the icon receives through Init(). Without `opens` or
  // `onTap`, Make() adds no click handler.
  HudRows::Add({.column = HudRow::Column::Right,
                .order = 10,
                .unlockedBy = "main_hud_events_unlock",
                .icon = "EventButtonController",
                .keys = EventIDs});
}

}  // namespace corvane
