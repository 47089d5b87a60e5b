/*
 * Fills the widgets of a piece of equipment and, for artifacts, adds a hero who stands for the
 * required archetype along with that hero's artifact ability. Both ways of setting a piece end in
 * the virtual one-argument setEquipment, which stores the piece before the helpers read it. Texts
 * and stars go through the helpers of ItemVis, sockets through the bound jewel widgets.
 * ArtifactVis lets the base do its part first and then works from the stored piece.
 */
#include "ui/heroes/EquipmentVis.h"

#include "account/items/Equipment.h"
#include "account/items/ItemTexts.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/abilities/Ability.h"
#include "battle/abilities/AbilityUpgrade.h"
#include "battle/units/Character.h"
#include "engine/ui/Text.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameData.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/JewelVis.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;

namespace {

/// Returns the hero that represents an archetype, preferably the one with the element Light.
const HeroData* FaceOf(std::string_view archetype) {
  const HeroData* face = nullptr;
  if (archetype.empty()) return face;
  for (const auto& [key, hero] : GameData::Current().heroData) {
    if (!hero.isCollectible || hero.archetype != archetype) continue;
    if (hero.element == ElementType::Light) return &hero;
    // The first match in map order stays the fallback, while the search goes on for a Light hero.
    if (!face) face = &hero;
  }
  return face;
}

}  // namespace

void EquipmentVis::Bind(engine::Binding& bind) {
  ItemVis::Bind(bind);
  bind("equipmentImage", equipmentImage_);
  bind("equipmentRarityImages", equipmentRarityImages_, Need::Optional);
  bind("jewels", jewels_, Need::Optional);
  bind("setBonusText", setBonusText_, Need::Optional);
  bind("abilityNameText", abilityNameText_, Need::Optional);
}

void EquipmentVis::setEquipment(std::shared_ptr<Character> hero, std::shared_ptr<Equipment> piece) {
  // The hero is stored first, so an override of the virtual call below can already read it with
  // GetCharacter. Calling the one-argument form directly leaves the previous hero in place.
  hero_ = std::move(hero);
  setEquipment(std::move(piece));
}

void EquipmentVis::setEquipment(std::shared_ptr<Equipment> piece) {
  equipment_ = std::move(piece);
  SafeSetActive(equipmentImage_, equipment_ != nullptr);
  // Reads the new equipment_; for null it counts zero sockets and hides every jewel widget.
  ShowSockets();
  if (!equipment_) {
    ShowNothing();
    ShowRarity(0);
    for (const auto& text : {setBonusText_, abilityNameText_}) NullSafeSetText(text, "");
    return;
  }
  const Equipment& shown = *equipment_;
  const auto ability = shown.abilityKey.empty() ? nullptr : Definitions::Load<AbilityXML>(shown.abilityKey);
  ShowName(shown.name());
  ShowGrowth(shown.stars, shown.Rank(), shown.level);
  ShowStat(shown.primaryStat);
  // The temporary that owns the upgrade lives until the end of this statement, so ShowAbility may
  // use the raw pointer but must not keep it.
  ShowAbility(ability.get(), ReachedAbilityUpgrade(shown.abilityKey, shown.level).get());
  NullSafeSetText(abilityNameText_, ability ? Localized(ability->Name) : "");
  if (setBonusText_) NullSafeSetText(setBonusText_, shown.setBonusDesc());
  SafeSetSpriteAsync(equipmentImage_, "atlas-equipment", shown.GetImageName(), emptyUntilLoaded);
  ShowRarity(static_cast<std::size_t>(shown.rarity));
}

// Call this after setEquipment with null, which switches the image off.
void EquipmentVis::ShowPlaceholder(const std::string& sprite) {
  SafeSetActive(equipmentImage_, true);
  SafeSetSpriteAsync(equipmentImage_, "atlas-equipment", sprite, emptyUntilLoaded);
}

void EquipmentVis::ShowRarity(std::size_t rarity) {
  if (rarity >= equipmentRarityImages_.size()) return;
  for (std::size_t i = 0; i < equipmentRarityImages_.size(); ++i) SafeSetActive(equipmentRarityImages_[i], i == rarity);
}

void EquipmentVis::ShowSockets() {
  // With two slots and four widgets, the first two widgets are shown and filled and the other two
  // hidden. Slots beyond the number of widgets are not shown.
  const std::size_t count = equipment_ ? equipment_->jewelSlots.size() : 0;
  for (std::size_t i = 0; i < jewels_.size(); ++i) {
    SafeSetActive(jewels_[i], i < count);
    if (i < count) jewels_[i]->setJewel(equipment_->jewelSlots[i].jewel, equipment_->jewelSlots[i].slotType);
  }
}

// --- artifacts ---

void ArtifactVis::Bind(engine::Binding& bind) {
  EquipmentVis::Bind(bind);
  bind("characterImage", characterImage_, Need::Optional);
  bind("characterText", characterText_, Need::Optional);
  bind("skillImage", skillImage_, Need::Optional);
  bind("skillNameText", skillNameText_, Need::Optional);
  bind("skillDescriptionText", skillDescriptionText_, Need::Optional);
}

void ArtifactVis::setEquipment(std::shared_ptr<Equipment> piece) {
  EquipmentVis::setEquipment(std::move(piece));
  const HeroData* wearer = GetEquipment() ? FaceOf(GetEquipment()->GetRequiredArchetype()) : nullptr;
  SafeSetActive(characterImage_, wearer != nullptr);
  SafeSetActive(characterText_, wearer != nullptr);
  // The ability's widgets are cleared first, because SetAbility returns without touching them if
  // the hero has no such ability.
  SafeSetActive(skillImage_, false);
  for (const auto& text : {skillNameText_, skillDescriptionText_}) NullSafeSetText(text, "");
  if (!wearer) return;
  SafeSetSpriteAsync(characterImage_, "atlas-avatars", wearer->bundle, emptyUntilLoaded);
  NullSafeSetTextFromLoc(characterText_, wearer->classNameKey);
  SetAbility(wearer->heroKey);
}

void ArtifactVis::SetAbility(std::string_view heroKey) {
  const auto hero = Character::FromHeroKey(heroKey);
  const Ability* ability = hero ? hero->GetArtifactAbility() : nullptr;
  if (!ability) return;
  NullSafeSetText(skillNameText_, ability->name());
  NullSafeSetText(skillDescriptionText_, ability->GetDescription(true, false, false));
  // The icon only decides whether there is a picture; the picture itself is the artifact's own
  // image.
  if (ability->rules().Icon.empty() || !GetEquipment()) return;
  SafeSetActive(skillImage_, true);
  SafeSetSpriteAsync(skillImage_, "atlas-equipment", GetEquipment()->GetImageName(), emptyUntilLoaded);
}

}  // namespace corvane
