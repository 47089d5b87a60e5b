/*
 * Fills a panel with a hero's level, element badge, progress bar and the text of the expected
 * change. The bonus line is switched separately by ShowBonus, so Show leaves it as it was.
 */
#include "features/fusion/XPGainedInfoPanel.h"

#include "assets/SpriteLoaderManager.h"
#include "battle/units/Character.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "foundation/EnumTable.h"
#include "foundation/Numbers.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void XPGainedInfoPanel::Bind(engine::Binding& bind) {
  bind("container", container_);
  bind("levelText", levelText_);
  bind("factorImage", factorImage_, engine::Need::Optional);
  bind("xpBar", xpBar_);
  bind("xpBarText", xpBarText_, engine::Need::Optional);
  bind("levelChangeText", levelChangeText_);
  bind("bonusXPText", bonusXPText_);
}

void XPGainedInfoPanel::OnCreated() { xpBar_->SetReadOnly(true); }

void XPGainedInfoPanel::Show(const Character& hero, float percent, const std::string& change) {
  container_->SetActive(true);
  levelText_->SetText(std::to_string(hero.Level()));
  // The sprite name is built from the element's name, so the atlas needs one badge for each
  // element.
  SafeSetSpriteAsync(factorImage_, "shared-dynamic",
                     "levelBadge" + std::string(convertToString(hero.Element, elementNames)));
  levelChangeText_->SetText(change);
  xpBar_->SetValue(percent);
  // Despite its name, percent is a fraction: 0.25 goes to the bar as it is and to the text as 25.
  NullSafeSetTextFromLoc(xpBarText_, "fusion_xp_bar", {RoundToInt32(percent * 100)});
}

void XPGainedInfoPanel::Hide() { container_->SetActive(false); }

void XPGainedInfoPanel::ShowBonus(float multiplier) {
  SafeSetActive(bonusXPText_, multiplier > 0);
  // The multiplier is the extra share, so 0.5 is shown as 1.5.
  if (multiplier > 0) NullSafeSetTextFromLoc(bonusXPText_, "fusion_xp_bonus", {multiplier + 1});
}

}  // namespace corvane
