#include "account/ClientAccountData.h"
#include "account/ConditionsChecker.h"
#include "account/items/Building.h"
#include "engine/Templates.h"
#include "features/hud/HudRows.h"
#include "features/worldmap/board/AirshipCounter.h"
#include "features/worldmap/board/FestivalWidget.h"
#include "features/worldmap/board/MapNotifications.h"
#include "features/worldmap/board/MapUnlockDialog.h"
#include "features/worldmap/board/RiftRegionBillboard.h"
#include "features/worldmap/board/StoryRegionController.h"
#include "features/worldmap/board/WorldMapBoard.h"
#include "features/worldmap/board/WorldMapInputHandler.h"
#include "features/worldmap/board/WorldMapScreenController.h"
#include "features/worldmap/board/WorldPlane.h"
#include "features/worldmap/heroevents/HeroEventButtonController.h"
#include "features/worldmap/heroevents/HeroEventRegionsController.h"
#include "features/worldmap/heroevents/HeroEventRegionsView.h"
#include "features/worldmap/heroevents/HeroVaultSwitches.h"
#include "features/worldmap/mine/GemMineBattleTeam.h"
#include "features/worldmap/mine/MineRegionController.h"
#include "features/worldmap/mine/StaticMineRegionBillboard.h"
#include "features/worldmap/regions/StoryRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/rifts/EpicRegionBillboard.h"
#include "features/worldmap/rifts/ExploreRegionController.h"
#include "features/worldmap/rifts/RiftExploreDialogController.h"
#include "features/worldmap/rifts/RiftSummonScreenDialogController.h"
#include "features/worldmap/temples/TempleRegionsController.h"
#include "features/worldmap/temples/TempleRegionsView.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "ui/currency/CurrencyHudController.h"
#include "ui/screens/BasicDialogController.h"
#include "ui/screens/Examples.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

void RegisterWorldMap() {
  using engine::Templates;
  Templates::Components<AirshipCounter, BasicUnlockableRiftRegionController, FadesAtEdges, FestivalWidget, Floating,
                        GemMineBattleTeam, HeroEventButtonController, HeroEventRegionsController,
                        HeroVaultEnabledChecker, HeroVaultHeroAvatarEnabled, MineRegionController, ParallaxLayer,
                        RiftExploreDialogController, RiftUnlockController, RiftZone, SimpleRegionBillboard,
                        StaticMineRegionBillboard, StoryRegionController, TempleRegionsController, WorldMapBoard,
                        WorldMapInputHandler, WorldPlane>();
  for (const char* key : {"RiftRegionBillboard", "ExploreRegionBillboard"})
    Templates::Register<RiftRegionBillboard>(key);
  Templates::Register<WorldMapScreenController>("WorldMap");
  Templates::Register<MapUnlockDialog>("MapUnlockDialog");
  Templates::Register<TempleRegionsView>("Temples");
  Templates::Register<TempleRegionsView_SingleEvent>("TempleLostDungeon");
  Templates::Register<ExploreRegionController>("ExploreRegionController");
  Templates::Register<EpicRegionController>("EpicRegionController");
  Templates::Register<EpicRegionBillboard>("EpicRegionBillboard");
  Templates::Register<RiftSummonScreenDialogController>("RiftSummon");
  Templates::Register<HeroEventRegionsView>("HeroTemples");
  Templates::Register<HeroEventRegionsView>("HeroReuseTemple");
  Templates::Register<BasicDialogController>("HeroEventHelp");
  Templates::Register<BasicDialogController>("HeroVaultHelp");

  FeatureManager::Add<WorldMap>();
  CurrencyHudController::ShowOnlyWhile("HeroVault",
                                       [] { return !LocalPlayer().Get<WorldMap>().GetHeroVaultRegions().empty(); });
  ConditionsChecker::Add(WorldMap::Conditions());
  Building::AddCondition({"MinStoryRegionCompleted", 3, [](std::span<const std::string_view> words) {
                            const auto region =
                                LocalPlayer().Get<WorldMap>().GetStoryRegionForKey(std::string(words[1]));
                            return region && region->HasCompleted(words[2]);
                          }});
  MapNotifications::Register();
  HudRows::Add({.order = 5,
                .unlockedBy = "main_hud_airship_unlock",
                .icon = "HudAirships",
                .opens = "OutOfAirships",
                .isShown = [] {
                  const ScreenController* screen = ScreenDirector::Director().CurrentScreen();
                  return screen && screen->ScreenKey() == "WorldMap";
                }});
  HudRows::Add({.order = 4,
                .unlockedBy = "main_hud_rift_summon_unlock",
                .icon = "HudRiftSummon",
                .text = "hud_rift_summon",
                .sprite = "atlas-items/icon_region_rift_light",
                .opens = "RiftSummon",
                .isShown = [] {
                  const ScreenController* screen = ScreenDirector::Director().CurrentScreen();
                  return screen && screen->ScreenKey() == "WorldMap" &&
                         !RiftSummonScreenDialogController::OrderedRiftScrolls().empty();
                }});
  HudRows::Add({.column = HudRow::Column::Right,
                .order = 10,
                .unlockedBy = "main_hud_hero_events_unlock",
                .icon = "HeroEventButtonController",
                .keys = HeroEventButtonController::EventKeys});

  Examples::Add([](MapUnlockDialog& dialog) {
    dialog.SetTarget(dialog.Object());
    dialog.titleText->SetText(Localized("worldmap_unlocked_region", {Localized("story_2_title")}));
  });
}

}  // namespace corvane
