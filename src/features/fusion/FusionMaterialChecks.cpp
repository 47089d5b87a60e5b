#include "features/fusion/FusionMaterialChecks.h"

#include <algorithm>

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

using enum CheckFusionMaterialTypes;

constexpr struct {
  CheckFusionMaterialTypes type;
  const char* text;
  bool (*applies)(const Character& target, const Character& material);
} warnings[] = {{Equipment, "fusion_has_equipment",
                 [](const Character&, const Character& it) { return it.GetEquipmentCount() > 0; }},
                {HigherStar, "fusion_higher_stars",
                 [](const Character& target, const Character& it) { return target.Stars < it.Stars && it.Stars >= 3; }},
                {HigherQuality, "fusion_higher_quality",
                 [](const Character& target, const Character& it) {
                   return target.NaturalStars < it.NaturalStars && it.NaturalStars >= 3;
                 }},
                {SkilledHeroes, "fusion_skill", [](const Character&, const Character& it) {
                   return it.NaturalStars >= 3 && it.hasBeenSkilledAtleastOnce();
                 }}};

void Refuse(const char* why) { TellPlayer("refusal_title", why); }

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

void CheckFusionMaterials(const Character& target, const std::vector<std::shared_ptr<Character>>& materials,
                          std::function<void()> goOn, std::span<const CheckFusionMaterialTypes> checksToExclude) {
  const auto checks = [&](CheckFusionMaterialTypes type) { return std::ranges::count(checksToExclude, type) == 0; };
  const auto isGood = [](const auto& it) { return it->NaturalStars >= 3 && it->IsUsableInCombat(); };
  if (checks(BarracksMin4) && LocalPlayer().getAllHeroes().size() <= materials.size() + 3)
    return Refuse("fusion_low_hero_count");
  if (checks(UnderLevel3) && LocalPlayer().AccountLevel() <= 2 && std::ranges::any_of(materials, isGood))
    return Refuse("fusion_3_plus_star_hero");
  ConfirmFusionMaterials(target, materials, std::move(goOn), checksToExclude);
}

void ConfirmFusionMaterials(const Character& target, const std::vector<std::shared_ptr<Character>>& materials,
                            std::function<void()> goOn, std::span<const CheckFusionMaterialTypes> checksToExclude) {
  std::vector<const char*> lines;
  for (const auto& material : materials)
    for (const auto& warning : warnings)
      if (material->IsUsableInCombat() && std::ranges::count(checksToExclude, warning.type) == 0 &&
          std::ranges::count(lines, warning.text) == 0 && warning.applies(target, *material))
        lines.push_back(warning.text);
  if (lines.empty()) return goOn();
  std::string message = Localized("fusion_warning_message");
  for (const char* line : lines) message += '\n' + Localized(line);
  BasicDialogPresenter::PresentDefaultBasicDialog({.title = "fusion_warning_title",
                                                   .message = std::move(message),
                                                   .onConfirmed = std::move(goOn),
                                                   .showsCancelButton = true,
                                                   .confirmButtonTitle = "fusion_maxed_skill_skillmat_confirm_button",
                                                   .cancelButtonTitle = "fusion_maxed_skill_skillmat_cancel_button"});
}

void ShowWhyBusy(const Character& hero) {
  const std::string name = hero.LocalizedName();
  const auto* friends = LocalPlayer().Find<FriendsManager>();
  if (friends && friends->GetLocalRepresentativeHeroGukey() == hero.uniqueID)
    return ShowBusyDialog("char_busy_title", Localized("char_busy_rep_hero", {name}), "friends");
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
