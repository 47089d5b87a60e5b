#include "features/heroes/BusyHeroes.h"

#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "features/festivals/EventActions.h"
#include "features/friends/FriendsManager.h"
#include "features/worldmap/regions/ArenaRegion.h"
#include "features/worldmap/regions/DailyRegion.h"
#include "features/worldmap/regions/MineRegion.h"
#include "features/worldmap/regions/StoryRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Localized.h"
#include "ui/screens/BasicDialogPresenter.h"

namespace corvane {
namespace {

void ShowBusyDialog(const char* title, std::string message, std::string goAction) {
  const bool leadsOn = !goAction.empty() && LeadsOn(goAction);
  BasicDialogContent content{.title = title, .message = std::move(message), .showsCancelButton = leadsOn};
  if (leadsOn) {
    content.confirmButtonTitle = "char_busy_bad_reqs_go";
    content.cancelButtonTitle = "default_dialog_confirm_button_title";
    content.onConfirmed = [goAction = std::move(goAction)] { PerformAction(goAction); };
  }
  BasicDialogPresenter::PresentDefaultBasicDialog(std::move(content));
}

std::string WayTo(const BaseRiftRegion* region) {
  if (const auto* event = dynamic_cast<const HeroEventRegion*>(region))
    return event->isVaultEvent() ? "worldmap|herovault" : "worldmap|heroevent";
  if (dynamic_cast<const ArenaRegion*>(region)) return "worldmap|arena";
  if (dynamic_cast<const MineRegion*>(region)) return "worldmap|gemmine";
  if (dynamic_cast<const StoryRegion*>(region)) return "worldmap|region|" + region->regionKey;
  return "worldmap";
}

}  // namespace

bool IsLent(const Character& hero) {
  const auto* friends = LocalPlayer().Find<FriendsManager>();
  return friends && friends->GetLocalRepresentativeHeroGukey() == hero.uniqueID;
}

void ShowWhyBusy(const Character& hero) {
  const std::string name = hero.LocalizedName();
  if (IsLent(hero)) return ShowBusyDialog("char_busy_title", Localized("char_busy_rep_hero", {name}), "friends");
  if (hero.IsLocked)
    return ShowBusyDialog("char_busy_title", Localized("char_busy_locked_hero", {name}), "outpost|barracks");
  if (!ShowWhyAway(hero)) ShowBusyDialog("char_busy_bad_reqs_title", Localized("char_busy_bad_reqs", {name}), {});
}

bool ShowWhyAway(const Character& hero, BusyContext context) {
  const ClientAccountData& player = LocalPlayer();
  const std::string name = hero.LocalizedName();
  const auto isIn = [&](BusyContext place) {
    return (context == BusyContext::Any || context == place) && player.IsItemWithIDBusyInContext(hero.uniqueID, place);
  };
  const auto tell = [&](const char* why, const char* way) {
    // With a context, the player is already there.
    ShowBusyDialog("char_busy_title", Localized(why, {name}), context == BusyContext::Any ? way : "");
    return true;
  };
  if (isIn(BusyContext::GuildWar)) return tell("char_busy_guild_war", "worldmap|war");
  if (isIn(BusyContext::GuildWar2)) return tell("char_busy_guild_war", "");  // no link leads there
  if (isIn(BusyContext::PathOfTheAncients)) return tell("char_busy_pota", "worldmap|POTA");
  if (isIn(BusyContext::CorvaneRaid)) return tell("char_busy_corvane_raid", "worldmap|corvaneraid");
  if (!isIn(BusyContext::RiftExploreMission)) return false;
  const auto region = player.Get<WorldMap>().GetRegionOccupiedForID(hero.uniqueID);
  ShowBusyDialog("char_busy_title",
                 Localized("char_busy_worldmap", {name, region ? region->RegionTitle() : std::string()}),
                 WayTo(region.get()));
  return true;
}

}  // namespace corvane
