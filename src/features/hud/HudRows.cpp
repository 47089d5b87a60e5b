#include "features/hud/HudRows.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "engine/Templates.h"
#include "features/hud/AccountInfoPanel.h"
#include "features/hud/EventButtonController.h"
#include "features/hud/JoinGuildButton.h"
#include "features/hud/MainHUDController.h"
#include "features/hud/StyleSheetHud.h"
#include "ui/ScreenController.h"
#include "ui/ScreenDirector.h"

namespace corvane {
namespace {

/// The guild's own screens need no way to them.
bool IsAtGuild() {
  const ScreenController* screen = ScreenDirector::Director().CurrentScreen();
  constexpr std::string_view guildScreens[] = {"GuildMain", "GuildContributeScreen", "GuildMembersScreen"};
  return screen && std::ranges::find(guildScreens, screen->ScreenKey()) != std::end(guildScreens);
}

std::vector<std::string> EventIDs() {
  std::vector<std::string> ids = LocalPlayer().GetActiveEventIDs();
  for (const std::string& next : LocalPlayer().GetNextEventIDs())
    if (std::ranges::find(ids, next) == ids.end()) ids.push_back(next);
  return ids;
}

}  // namespace

std::deque<HudRow>& HudRows::Rows() {
  static std::deque<HudRow> rows;  // whose places stay the same
  return rows;
}

void HudRows::Add(HudRow row) {
  const auto earlier = std::ranges::find(Rows(), row.icon, &HudRow::icon);
  if (earlier == Rows().end())
    Rows().push_back(std::move(row));
  else
    *earlier = std::move(row);
}

void RegisterHud() {
  using engine::Templates;
  Templates::Component<AccountInfoPanel>("AccountInfoPanel");
  Templates::Component<MainHUDController>("MainHUDController");
  Templates::Component<EventButtonController>("EventButtonController");
  Templates::Component<JoinGuildButton>("JoinGuildButton");
  Templates::Register<StyleSheetHud>("StyleSheetHud");

  HudRows::Add({.order = -1, .icon = "HudHeroes", .opens = "HeroesScreen", .isShown = [] {
                  const ScreenController* screen = ScreenDirector::Director().CurrentScreen();
                  return !screen || screen->ScreenKey() != "HeroesScreen";
                }});
  HudRows::Add({.order = 0, .unlockedBy = "main_hud_shop_unlock", .icon = "HudShop", .opens = "Store"});
  HudRows::Add({.order = 1, .unlockedBy = "main_hud_quests_unlock", .icon = "HudQuests", .opens = "Quests"});
  HudRows::Add({.order = 2, .unlockedBy = "main_hud_friends_unlock", .icon = "HudFriends", .opens = "Friends"});
  HudRows::Add({.order = 3, .icon = "HudViewGuild", .opens = "GuildMain", .isShown = [] {
                  return LocalPlayer().HasGuild() && !IsAtGuild();
                }});
  HudRows::Add({.order = 3,
                .unlockedBy = "main_hud_corvane_unlock",
                .icon = "HudJoinGuild",
                .opens = "GuildSearch",
                .isShown = [] { return !LocalPlayer().HasGuild() && !IsAtGuild(); }});

  HudRows::Add({.column = HudRow::Column::Right,
                .order = 10,
                .unlockedBy = "main_hud_events_unlock",
                .icon = "EventButtonController",
                .keys = EventIDs});
}

}  // namespace corvane
