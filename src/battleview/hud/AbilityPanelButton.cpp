#include "battleview/hud/AbilityPanelButton.h"

#include <algorithm>

#include "assets/SpriteLoaderManager.h"
#include "battle/abilities/Ability.h"
#include "engine/ui/Text.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void AbilityPanelButton::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("abilityImage", abilityImage_);
  bind("highlightImage", highlightImage_, Optional);
  bind("lockedImage", lockedImage_, Optional);
  bind("maxUpgradedImage", maxUpgradedImage_, Optional);
  bind("maxUpgradedHighlightImage", maxUpgradedHighlightImage_, Optional);
  bind("levelText", levelText_, Optional);
}

void AbilityPanelButton::setAbility(const Ability& ability, bool locked, const std::string& iconOverride) {
  const std::int32_t most = ability.GetMaxUpgrades();
  isMaxUpgraded_ = most > 0 && ability.IsMaxUpgraded();
  const bool isEquipment = !iconOverride.empty();
  SafeSetSpriteAsync(abilityImage_, isEquipment ? "atlas-equipment" : "atlas-skills",
                     isEquipment ? iconOverride : ability.rules().Icon);
  NullSafeSetTextFromLoc(levelText_, "label_number", {std::min(ability.upgradeLevel, most) + 1});
  SafeSetActive(maxUpgradedImage_, isMaxUpgraded_);
  SafeSetActive(lockedImage_, locked);
}

void AbilityPanelButton::SetHighlighted(bool highlighted) {
  SafeSetActive(highlightImage_, highlighted && !isMaxUpgraded_);
  SafeSetActive(maxUpgradedImage_, isMaxUpgraded_);
  SafeSetActive(maxUpgradedHighlightImage_, highlighted);
}

}  // namespace corvane
