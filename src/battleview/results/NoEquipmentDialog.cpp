#include "battleview/results/NoEquipmentDialog.h"

#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "foundation/Localized.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void NoEquipmentDialog::init(const Character& hero) {
  SafeSetActive(CancelButton, false);
  NullSafeSetTextFromLoc(DialogTitleText, "no_equipment_title");
  NullSafeSetTextFromLoc(DialogMessage, "no_equipment_message", {Localized(hero.GetName(false, true))});
}

}  // namespace corvane
