/*
 * Shows a jewel or an empty socket and, for comparisons, an arrow beside it. setJewel stores the
 * jewel, lets ShowJewel or ShowSocket fill the texts and then picks the sprite, which depends only
 * on the socket type and on whether there is a jewel. JewelStatVis resets its arrow after each
 * change, and the owner of the widget sets the direction afterwards.
 */
#include "ui/heroes/JewelVis.h"

#include "account/ClientAccountData.h"
#include "account/items/ItemTexts.h"
#include "account/items/Jewel.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/abilities/AbilityUpgrade.h"
#include "battle/abilities/AbilityXML.h"
#include "gamedata/Definitions.h"
#include "ui/controls/SafeSetActive.h"

namespace corvane {

using engine::Need;

void JewelVis::Bind(engine::Binding& bind) {
  ItemVis::Bind(bind);
  bind("jewelImage", jewelImage_);
  bind("badgeImage", badgeImage_, Need::Optional);
}

std::shared_ptr<const AbilityXML> JewelVis::setJewel(std::shared_ptr<Jewel> jewel, QxEquipment_JewelType jewelType) {
  jewel_ = std::move(jewel);
  std::shared_ptr<const AbilityXML> ability;
  try {
    if (jewel_)
      ability = ShowJewel();
    else
      ShowSocket(jewelType);
  } catch (...) {
    // An invalid jewel must not affect the rest of the list.
    Logger::Unhandled("Could not set jewel", Logger::LocalAndRemote);
  }
  // This stays outside the try block, so the picture matches the socket even if the texts could
  // not be set. In that case the returned ability is null, as the assignment was never reached.
  SafeSetSpriteAsync(jewelImage_, "jewels", "jewel" + std::string(convertToString(jewelType)) + (jewel_ ? "" : "Empty"),
                     {.clearWhenLoading = true, .hidePreviousSpriteWhenLoading = true});
  return ability;
}

void JewelVis::ShowSocket(QxEquipment_JewelType jewelType) {
  ShowNothing();
  // Without a badge in the template, the player's jewels are not searched.
  if (badgeImage_) SafeSetActive(badgeImage_, !LocalPlayer().getJewelsByType(jewelType, true).empty());
}

std::shared_ptr<const AbilityXML> JewelVis::ShowJewel() {
  SafeSetActive(badgeImage_, false);
  ShowGrowth(jewel_->stars, jewel_->Rank(), jewel_->level);
  const auto ability = jewel_->abilityKey.empty() ? nullptr : Definitions::Load<AbilityXML>(jewel_->abilityKey);
  const auto reached = ReachedAbilityUpgrade(jewel_->abilityKey, jewel_->level);
  ShowAbility(ability.get(), reached.get());
  ShowName(ability ? Localized(ability->Name) : jewel_->name());
  // The stat label serves both kinds of jewel: a stat with its amount, or a short text about the
  // ability. That text is the dynamic one with the suffix "_short" if an upgrade is reached, else
  // the short description, else the ability's name.
  if (!ability)
    ShowStat(jewel_->primaryStat);
  else if (reached && !ability->DynamicDescription.empty())
    ShowStatText(Localized(ability->DynamicDescription + "_short", {reached->dynamicAttribute}));
  else
    ShowStatText(Localized(ability->ShortDescription.empty() ? ability->Name : ability->ShortDescription));
  return ability;
}

void JewelStatVis::Bind(engine::Binding& bind) {
  JewelVis::Bind(bind);
  bind("compareArrow", compareArrow);
}

std::shared_ptr<const AbilityXML> JewelStatVis::setJewel(std::shared_ptr<Jewel> jewel,
                                                         QxEquipment_JewelType jewelType) {
  auto ability = JewelVis::setJewel(std::move(jewel), jewelType);
  // An arrow from the previous comparison would say nothing about the new jewel.
  compareArrow->setArrow(CompareArrowType::NeutralSame);
  return ability;
}

void CompareArrow::Bind(engine::Binding& bind) {
  bind("upArrow", upArrow_);
  bind("downArrow", downArrow_);
}

void CompareArrow::setArrow(CompareArrowType type) {
  // NeutralSame matches neither line, so it hides both arrows.
  SafeSetActive(upArrow_, type == CompareArrowType::Higher);
  SafeSetActive(downArrow_, type == CompareArrowType::Lower);
}

}  // namespace corvane
