/*
 * Shows the hero lent to friends and lets the player choose another. The panel opens the chooser
 * and sets its onChosen callback; the chooser remembers the last hero selected and passes it back
 * on confirmation. The panel then sends the choice to FriendsManager and redraws from the
 * manager's stored ID, both when the request calls back and when FriendsUpdated fires.
 */
#include "features/friends/RepresentativeHero.h"

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "battle/units/Character.h"
#include "battle/units/CharacterFilter.h"
#include "engine/ui/Button.h"
#include "features/friends/FriendsManager.h"
#include "features/heroes/HeroInfoControl.h"
#include "features/heroes/HeroViewer.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

/// Returns null if there is none or the player no longer owns the hero.
std::shared_ptr<Character> LentHero() {
  const QxGukey& id = LocalPlayer().Get<FriendsManager>().GetLocalRepresentativeHeroGukey();
  return id.IsEmpty() ? nullptr : LocalPlayer().getHeroByID(id);
}

}  // namespace

void FriendsRepresentativeHeroPanel::Bind(engine::Binding& bind) {
  bind("characterPortrait", characterPortrait_);
  bind("setRepHeroButton", setRepHeroButton_);
}

void FriendsRepresentativeHeroPanel::OnCreated() {
  Listen<FriendsUpdated>([this](const auto&) { UpdateRepresentativeHero(); });
  // The callback is set while the dialog is being pushed, so it is in place before the player can
  // confirm.
  setRepHeroButton_->onClick.Add([this] {
    ScreenDirector::Director().PushDialogWithKey(
        "FriendsShareHero", Bound(this, [this](FriendsRepresentativeHeroChooser& dialog) {
          dialog.onChosen = Bound(this, [this](const std::shared_ptr<Character>& hero) { OnHeroChanged(hero); });
        }));
  });
}

// Reads the hero anew each time. The result can be null, which is passed on to the portrait.
void FriendsRepresentativeHeroPanel::UpdateRepresentativeHero() { characterPortrait_->setCharacter(LentHero()); }

void FriendsRepresentativeHeroPanel::OnHeroChanged(const std::shared_ptr<Character>& hero) {
  auto& friends = LocalPlayer().Get<FriendsManager>();
  // Confirming without a selection, or with the hero already lent, sends no request.
  if (!hero || hero->uniqueID == friends.GetLocalRepresentativeHeroGukey()) return;
  friends.RequestSetRepresentative(*hero, Bound(this, [this] { UpdateRepresentativeHero(); }));
}

void FriendsRepresentativeHeroChooser::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("characterChooser", characterChooser_);
  bind("heroViewer", heroViewer_, engine::Need::Optional);
  bind("infoControl", infoControl_, engine::Need::Optional);
}

void FriendsRepresentativeHeroChooser::BeginScreen() {
  ScreenDialogController::BeginScreen();
  // The chooser is offered all heroes, and the filter keeps those that are usable in combat.
  characterChooser_->Init({.optionsContext = ScreenKey(),
                           .selectFunc = [this](const auto& hero, bool selected) { SelectedCharacter(hero, selected); },
                           .listFunc = [] { return LocalPlayer().getAllHeroes(); },
                           .filters = {std::make_shared<CharacterFilter_Delegate>(
                               std::vector<CharacterFilter_Delegate::Condition>{&Character::IsUsableInCombat})}});
  // Hidden until a hero is focused. This has to come before the preselection below, because
  // SelectedCharacter shows the control again.
  SafeSetActive(infoControl_, false);
  if (const auto lent = LentHero()) characterChooser_->SelectCharacter(lent, true);
}

void FriendsRepresentativeHeroChooser::SelectedCharacter(const std::shared_ptr<Character>& hero, bool selected) {
  // Deselection is ignored, so the last selected hero stays the choice. Selecting the same hero
  // again is skipped to avoid setting up the viewer twice.
  if (!selected || hero == focusedCharacter_) return;
  focusedCharacter_ = hero;
  if (heroViewer_) heroViewer_->SetHero(hero);
  SafeSetActive(infoControl_, true);
  if (infoControl_) infoControl_->SetHero(hero);
}

void FriendsRepresentativeHeroChooser::DialogDidConfirm() {
  // The callback and hero are moved to locals before the base class handles the confirmation, so
  // the last step does not touch the dialog's members even if it has been closed. Emptying
  // onChosen also means that a second confirmation reports nothing.
  const auto chosen = std::exchange(onChosen, nullptr);
  const auto hero = focusedCharacter_;
  ScreenDialogController::DialogDidConfirm();
  // The hero is null if none was ever focused; OnHeroChanged accepts that.
  if (chosen) chosen(hero);
}

}  // namespace corvane
