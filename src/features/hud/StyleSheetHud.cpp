/*
 * Builds icons straight from the rows with MainHUDController::Make(), one per row, and leaves out
 * the unlock and visibility checks so that locked buttons appear too.
 */
#include "features/hud/StyleSheetHud.h"

#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "features/hud/HudRows.h"
#include "features/hud/MainHUDController.h"

namespace corvane {

void StyleSheetHud::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("left", left_);
  bind("right", right_);
  bind("bottom", bottom_);
}

void StyleSheetHud::BeginScreen() {
  for (const HudRow& row : HudRows::All()) {
    const auto keys = row.keys ? row.keys() : std::vector<std::string>(1);
    // A row may have no keys at the moment, such as the events row when no event is active or
    // next.
    if (keys.empty()) continue;
    const auto& column = row.column == HudRow::Column::Left    ? left_
                         : row.column == HudRow::Column::Right ? right_
                                                               : bottom_;
    const MainHUDController::Icon icon = MainHUDController::Make(row, keys.front(), *column);
    // Runs after Make() and so overrides the state that an icon's Init() may have set, as
    // JoinGuildButton does.
    if (auto* button = icon.object ? icon.object->Get<engine::Button>() : nullptr; button && !row.opens.empty())
      button->SetInteractable(engine::Templates::Has(row.opens));
  }
}

}  // namespace corvane
