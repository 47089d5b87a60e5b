#include "engine/Templates.h"
#include "features/hud/HudRows.h"
#include "features/outpost/BuildingController.h"
#include "features/outpost/BuildingUpgradeDialogController.h"
#include "features/outpost/OutpostScreenController.h"
#include "ui/screens/Examples.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

void RegisterOutpost() {
  using engine::Templates;
  Templates::Components<BuildingController, BuildingVisibilityControl>();
  Templates::Register<OutpostScreenController>("Outpost");
  Templates::Register<BuildingUpgradeDialogController>("UpgradeBuilding");
  HudRows::Add({.column = HudRow::Column::Bottom,
                .order = -2,
                .unlockedBy = "main_hud_left_buttons_unlock",
                .icon = "HudOutpost",
                .text = "hud_outpost",
                .sprite = "atlas-hud/outpost",
                .opens = "Outpost",
                .isShown = [] {
                  const ScreenController* screen = ScreenDirector::Director().CurrentScreen();
                  return screen && screen->ScreenKey() == "WorldMap";
                }});
  Examples::Add([](BuildingUpgradeDialogController& dialog) { dialog.SetData("equipment"); });
}

}  // namespace corvane
