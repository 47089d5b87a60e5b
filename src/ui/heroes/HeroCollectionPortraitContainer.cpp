/*
 * Shows the hero made from a key in a portrait, under a name that the caller picks by its text
 * key; templates may leave out the name label.
 */
#include "ui/heroes/HeroCollectionPortraitContainer.h"

#include "battle/units/Character.h"
#include "engine/ui/Text.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void HeroCollectionPortraitContainer::Bind(engine::Binding& bind) {
  bind("portrait", portrait_);
  bind("heroName", heroName_, engine::Need::Optional);
}

void HeroCollectionPortraitContainer::init(const std::string& heroKey, const std::string& nameKey) {
  portrait_->setCharacter(Character::FromHeroKey(heroKey));
  NullSafeSetTextFromLoc(heroName_, nameKey);
}

}  // namespace corvane
