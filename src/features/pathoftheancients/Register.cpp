#include "engine/Templates.h"
#include "features/hud/HudRows.h"
#include "features/pathoftheancients/POTAController.h"
#include "features/pathoftheancients/PathOfTheAncientsData.h"
#include "features/pathoftheancients/PathOfTheAncientsScreenController.h"
#include "ui/screens/BasicDialogController.h"

namespace corvane {

void RegisterPathOfTheAncients() {
  using engine::Templates;
  Templates::Register<PathOfTheAncientsScreenController>("PathOfTheAncients");
  Templates::Register<BasicDialogController>("POTAHelp");
  Templates::Components<POTAController, POTAButtonController>();
  FeatureManager::Add<PathOfTheAncientsData>();
  HudRows::Add({.column = HudRow::Column::Right,
                .order = 10,
                .unlockedBy = "main_hud_events_unlock",
                .icon = "POTAButtonController",
                .keys = POTAButtonController::PathIDs});
}

}  // namespace corvane
