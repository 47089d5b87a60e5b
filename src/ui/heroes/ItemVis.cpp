/*
 * Writes the parts that equipment and jewels have in common into whichever labels and stars the
 * template has bound. Derived widgets call the Show methods with values from their item, or
 * ShowNothing for an empty slot. No item is kept here, so a label holds its text until the next
 * call replaces it.
 */
#include "ui/heroes/ItemVis.h"

#include "account/items/EquipmentStat.h"
#include "account/items/ItemTexts.h"
#include "battle/abilities/AbilityUpgrade.h"
#include "battle/abilities/AbilityXML.h"
#include "engine/ui/Text.h"
#include "ui/heroes/StarWidget.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;

void ItemVis::Bind(engine::Binding& bind) {
  bind("starsWidget", starsWidget_, Need::Optional);
  bind("levelText", levelText_, Need::Optional);
  bind("nameText", nameText_, Need::Optional);
  bind("statText", statText_, Need::Optional);
  bind("statAmountText", statAmountText_, Need::Optional);
  bind("abilityDescriptionText", abilityDescriptionText_, Need::Optional);
  bind.Value("useAbilityShortDescription", useAbilityShortDescription_);
}

void ItemVis::ShowNothing() {
  if (starsWidget_) starsWidget_->SetStars(0, 1, StarRankWidgetColor::Normal);
  for (const auto& text : {levelText_, nameText_, statText_, statAmountText_, abilityDescriptionText_})
    NullSafeSetText(text, "");
}

void ItemVis::ShowGrowth(int stars, int rank, int level) {
  if (starsWidget_) starsWidget_->SetStars(stars, rank, StarRankWidgetColor::Normal);
  NullSafeSetTextFromLoc(levelText_, "label_number", {level});
}

void ItemVis::ShowName(const std::string& name) { NullSafeSetText(nameText_, name); }

void ItemVis::ShowStat(const EquipmentStat& stat) {
  // The text of an ability comes from elsewhere, so both stat labels are only cleared here.
  if (stat.equipmentStatType == QxEquipment_StatType::ability) return ShowStatText("");
  const std::string name = Localized("statname_" + std::string(convertToString(stat.targetStat, statTypeMembers)));
  const std::string amount = Localized("equipment_bonus_vis", {stat.getStatText()});
  // A template may bind the same label twice. It then gets name and amount in one string, as a
  // second write would replace the name.
  const bool isApart = statAmountText_ && statAmountText_ != statText_;
  NullSafeSetText(statText_, isApart ? name : name + amount);
  if (isApart) NullSafeSetText(statAmountText_, amount);
}

void ItemVis::ShowStatText(const std::string& text) {
  // The amount is cleared first: if both references are the same label, the reverse order would
  // erase the text.
  NullSafeSetText(statAmountText_, "");
  NullSafeSetText(statText_, text);
}

// The first usable text wins: the short one if the template asks for it, then the dynamic one with
// the reached upgrade's value, then the plain description. A template that wants the short text
// still gets one of the others if the short one is empty.
void ItemVis::ShowAbility(const AbilityXML* ability, const AbilityUpgrade* reached) {
  if (!ability)
    NullSafeSetText(abilityDescriptionText_, "");
  else if (useAbilityShortDescription_ && !ability->ShortDescription.empty())
    NullSafeSetTextFromLoc(abilityDescriptionText_, ability->ShortDescription);
  else if (reached && !ability->DynamicDescription.empty())
    NullSafeSetTextFromLoc(abilityDescriptionText_, ability->DynamicDescription, {reached->dynamicAttribute});
  else
    NullSafeSetTextFromLoc(abilityDescriptionText_, ability->Description);
}

}  // namespace corvane
