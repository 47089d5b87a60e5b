/*
 * Opens the dialogs about a hero by their key and fills each one in a callback, through the
 * interfaces from the header. The summary first has the hero's equipment loaded, while the combat
 * values use the hero as it is.
 */
#include "ui/heroes/HeroDialogs.h"

#include "battle/units/Character.h"
#include "gamedata/HeroLookups.h"
#include "ui/screens/ScreenDialogController.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

void PresentCharacterSummaryDialogForCharacter(std::shared_ptr<Character> hero) {
  if (!hero) return;
  // The callback owns the shield, so the shield lives as long as the callback and does not end
  // with this function.
  ShieldHold shield = ScreenDirector::Director().RequestWaitingShield();
  Character::LoadEquipmentIfNeeded({hero}, [hero, shield = std::move(shield)] {
    ScreenDirector::Director().PushDialogWithKey("CharacterSummaryDialog", [hero](IHeroSummary& dialog) {
      dialog.SetCharacter(hero);
      if (!hero->OwnerGukey().IsEmpty()) dialog.RequestCharacterUpdate(hero->OwnerGukey(), hero->uniqueID);
    });
  });
}

void PresentCombatStatsForCharacter(std::shared_ptr<Character> hero) {
  if (!hero) return;
  ScreenDirector::Director().PushDialogWithKey(
      "CharacterSummaryDialog", [hero = std::move(hero)](IHeroSummary& dialog) { dialog.SetCharacter(hero); });
}

void PresentHeroCollectionDialogForCharacter(std::shared_ptr<Character> hero) {
  const HeroData* kind = hero ? GetHeroCollectionTemplate(hero->XmlName()) : nullptr;
  if (!kind) return;
  // Only the key is captured, and the template is looked up again when the dialog is filled, so no
  // pointer into the game data has to stay valid until then.
  ScreenDirector::Director().PushDialogWithKey("HeroCollectionHeroInfo",
                                               [name = kind->heroKey](IHeroCollectionInfo& dialog) {
                                                 if (const HeroData* shown = GetHeroCollectionTemplate(name))
                                                   dialog.SetCharacterFromTemplate(*shown, true, true);
                                               });
}

}  // namespace corvane
