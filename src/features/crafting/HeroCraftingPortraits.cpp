#include "features/crafting/HeroCraftingPortraits.h"

#include "battle/units/Character.h"
#include "engine/ui/Image.h"
#include "ui/controls/SafeSetActive.h"

namespace corvane {

using enum engine::Need;

void CharacterPortraitContainer_HeroCraftingHeroCell::Bind(engine::Binding& bind) {
  CharacterPortraitContainer::Bind(bind);
  bind("overlay", overlay_, Optional);
  bind("greenDot", greenDot_, Optional);
  bind("heroReady", heroReady_, Optional);
}

void CharacterPortraitContainer_HeroCraftingHeroCell::init(const std::shared_ptr<Character>& wanted,
                                                           bool hasMatchingHero, bool hasPiecesOfHero) {
  setCharacter(wanted);
  SafeSetActive(overlay_, !hasMatchingHero);
  SafeSetActive(greenDot_, !hasMatchingHero && hasPiecesOfHero);
  SafeSetActive(heroReady_, hasMatchingHero);
}

bool CharacterPortraitContainer_HeroCraftingHeroCell::Show(const Cells& cells, const HeroCraftingRecipe& recipe,
                                                           HeroCraftingRecipe::Heroes pool, const Told& told) {
  const auto& wanted = recipe.GetRequiredHeroes();
  bool hasAll = true;
  for (std::size_t i = 0; i < wanted.size(); ++i) {
    const auto status = HeroCraftingRecipe::GetHeroRequirementStatus(*wanted[i], pool);
    hasAll = hasAll && status.hasHero;
    if (told) told(i, status);
    if (i < cells.size()) cells[i]->init(wanted[i], status.hasHero, status.hasPartialMatch);
  }
  for (std::size_t i = 0; i < cells.size(); ++i) SafeSetActive(cells[i], i < wanted.size());
  return hasAll;
}

void CharacterPortraitContainer_HeroCraftingTemplate::Bind(engine::Binding& bind) {
  CharacterPortraitContainer::Bind(bind);
  bind("checkmark", checkmark_, Optional);
  bind("characterImage", picture_, Optional);
}

void CharacterPortraitContainer_HeroCraftingTemplate::setCharacter(std::shared_ptr<BattleEntity> hero,
                                                                   int rankModifier) {
  SafeSetActive(checkmark_, false);
  CharacterPortraitContainer::setCharacter(std::move(hero), rankModifier);
}

void CharacterPortraitContainer_HeroCraftingTemplate::CharacterImageLoaded() {
  const bool isOwned = GetCharacter() && !GetCharacter()->uniqueID.IsEmpty();
  if (picture_) picture_->SetColor(isOwned ? engine::Color() : engine::Color{128, 128, 128});
  SafeSetActive(checkmark_, isOwned);
}

}  // namespace corvane
