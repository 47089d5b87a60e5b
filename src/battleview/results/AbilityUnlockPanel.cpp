#include "battleview/results/AbilityUnlockPanel.h"

#include "battle/abilities/Ability.h"
#include "engine/ui/Text.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void AbilityUnlockPanel::Bind(engine::Binding& bind) {
  bind("characterPortraitContainer", characterPortraitContainer_);
  bind("abilityName", abilityName_);
  bind("abilityDesc", abilityDesc_);
}

void AbilityUnlockPanel::configure(std::shared_ptr<BattleEntity> hero, const Ability& ability) {
  Object().SetActive(true);
  characterPortraitContainer_->setCharacter(std::move(hero));
  NullSafeSetText(abilityName_, ability.name());
  NullSafeSetText(abilityDesc_, ability.GetDescription(true, false, false));
}

void AbilityUnlockPanel::OnPointerClick(const engine::PointerEvent&) {
  Object().SetActive(false);
  onClosed();
}

}  // namespace corvane
