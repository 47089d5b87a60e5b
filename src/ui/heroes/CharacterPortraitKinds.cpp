/*
 * Extends the portrait for choosers, the barracks and team slots with marks for selection and
 * availability, a delayed display and texts about the hero's place in the team. The overrides of
 * setCharacter rely on the base version to store and draw the hero, and then fill in their own
 * parts from GetCharacter. In the barracks that step waits two frames in a routine, and a newer
 * hero takes the place of the waiting one.
 */
#include "ui/heroes/CharacterPortraitKinds.h"

#include "account/ClientAccountData.h"
#include "account/HeroCollection.h"
#include "battle/abilities/Ability.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "session/BuildConfig.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;

// --- choosers ---

void CharacterPortraitContainer_CharacterChooser::Bind(engine::Binding& bind) {
  CharacterPortraitContainer::Bind(bind);
  bind("selectedFrame", selectedFrame_, Need::Optional);
  bind("checkmark", checkmark_, Need::Optional);
  bind("disabledImage", disabledImage_, Need::Optional);
  bind("newText", newText_, Need::Optional);
  bind("awayIcon", awayIcon_, Need::Optional);
}

void CharacterPortraitContainer_CharacterChooser::OnCreated() {
  // Calls the virtual setCharacter, so the mark for new heroes is already up to date when this
  // returns.
  CharacterPortraitContainer::OnCreated();
  for (const auto& mark : {selectedFrame_, checkmark_, disabledImage_}) SafeSetActive(mark, false);
}

void CharacterPortraitContainer_CharacterChooser::setCharacter(std::shared_ptr<BattleEntity> hero, int) {
  // Ignores the caller's rank modifier, so a chooser does not show the badge of the second rank.
  CharacterPortraitContainer::setCharacter(std::move(hero), 1);
  ShowWhetherNew();
}

void CharacterPortraitContainer_CharacterChooser::ShowWhetherNew() {
  // The test also spares templates without this text the lookup in the collection.
  if (newText_)
    SafeSetActive(newText_,
                  GetCharacter() && LocalPlayer().Get<HeroCollection>().isHeroUnseen(GetCharacter()->XmlName()));
}

void CharacterPortraitContainer_CharacterChooser::showLeaderSkillIcon(bool show) {
  SafeSetActive(leaderSkillIndicatorImage_, show);
}

void CharacterPortraitContainer_CharacterChooser::setBusy(bool busy) {
  SafeSetActive(busyImage_, busy);
  // The leader mark gives way while the hero is busy and returns only if the hero has a leader
  // ability. Call setBusy after setCharacter, which sets this mark without regard to busy.
  showLeaderSkillIcon(!busy && GetCharacter() && GetCharacter()->getLeaderAbility());
  // Also enables the portrait when busy is false, so a setEnabled(false) for another reason has to
  // come after this call.
  setEnabled(!busy);
}

void CharacterPortraitContainer_CharacterChooser::ShowAway(bool isAway) { SafeSetActive(awayIcon_, isAway); }

void CharacterPortraitContainer_CharacterChooser::setEnabled(bool enabled) { SafeSetActive(disabledImage_, !enabled); }

void CharacterPortraitContainer_CharacterChooser::setSelected(bool selected) {
  SafeSetActive(checkmark_, selected);
  SafeSetActive(selectedFrame_, selected);
  // The hero may have been seen since the last check, so the mark is looked up again.
  ShowWhetherNew();
}

// --- the barracks ---

void CharacterPortraitContainer_Barracks::setCharacter(std::shared_ptr<BattleEntity> hero, int) {
  next_ = std::move(hero);
  // A separate flag is needed because null is a valid value for next_: it clears the portrait.
  hasNext_ = true;
  // Ends a wait that is still running, so the two frames start again for the newest hero.
  StopRoutines();
  Run(ShowNext());
}

void CharacterPortraitContainer_Barracks::OnEnabled() {
  if (hasNext_) Run(ShowNext());  // the hero was set while routines could not run
}

engine::Routine CharacterPortraitContainer_Barracks::ShowNext() {
  co_await engine::EndOfFrame();
  co_await engine::EndOfFrame();
  setCharacterNow(next_);
}

void CharacterPortraitContainer_Barracks::setCharacterNow(std::shared_ptr<BattleEntity> hero) {
  // Stays true until the hero is drawn, so OnEnabled can restart a wait that was cut short.
  hasNext_ = false;
  // The parameter holds its own reference, so ShowNext can pass next_ and the hero survives this
  // reset.
  next_ = nullptr;
  CharacterPortraitContainer_CharacterChooser::setCharacter(std::move(hero));
}

// Unlike in the chooser, the checkmark and the mark for new heroes are left alone.
void CharacterPortraitContainer_Barracks::setSelected(bool selected) { SafeSetActive(selectedFrame_, selected); }

// --- slots ---

engine::Button& CharacterPortraitContainer_Clickable::Button() const { return Object().GetOrAdd<engine::Button>(); }

void CharacterPortraitContainer_Clickable_MissionLaunch::Bind(engine::Binding& bind) {
  CharacterPortraitContainer_Clickable::Bind(bind);
  bind("abilityLockButton", abilityLockButton, Need::Optional);
  bind("focusTargetButton", focusTargetButton, Need::Optional);
  bind("attackOrderObject", attackOrderObject_, Need::Optional);
  bind("attackOrderText", attackOrderText_, Need::Optional);
  bind("leaderSkillText", leaderSkillText_, Need::Optional);
}

void CharacterPortraitContainer_Clickable_MissionLaunch::OnCreated() {
  // These are hidden before the base version runs, because it draws a hero set earlier and may
  // show both buttons. In the opposite order they would disappear again.
  SafeSetActive(abilityLockButton, false);
  SafeSetActive(focusTargetButton, false);
  SafeSetActive(attackOrderObject_, false);
  CharacterPortraitContainer_Clickable::OnCreated();
}

void CharacterPortraitContainer_Clickable_MissionLaunch::setAttackOrder(int order) {
  // 0 is a valid position and is shown as such, while -1 hides the object.
  SafeSetActive(attackOrderObject_, order >= 0);
  if (order >= 0) NullSafeSetText(attackOrderText_, std::to_string(order));
}

void CharacterPortraitContainer_Clickable_MissionLaunch::setCharacter(std::shared_ptr<BattleEntity> hero,
                                                                      int rankModifier) {
  // Comes first, because GetCharacter below has to return the new hero.
  CharacterPortraitContainer_Clickable::setCharacter(std::move(hero), rankModifier);
  const Character* shown = GetCharacter().get();
  // Becomes the hero's first ability marked leaderOnly, since later ones are skipped once it is
  // set. It stays null for an empty slot, which gets the inactive text.
  const Ability* skill = nullptr;
  if (shown)
    for (const auto& ability : shown->Abilities)
      if (!skill && ability->leaderOnly) skill = ability.get();
  if (skill)
    NullSafeSetTextFromLoc(leaderSkillText_, "leader_skill_active", {skill->GetDescription(false, false, false)});
  else
    NullSafeSetTextFromLoc(leaderSkillText_, "leader_skill_inactive");
  // The buttons stay hidden in builds without this option. Before OnCreated the call ends here as
  // well, and OnCreated repeats it once the portrait is ready.
  if (!IsReady() || !BuildConfig::GetBoolConfigValue("ENABLE_PLAYER_AI_TOOLS")) return;
  SafeSetActive(abilityLockButton, shown != nullptr);
  SafeSetActive(focusTargetButton, shown != nullptr);
}

}  // namespace corvane
