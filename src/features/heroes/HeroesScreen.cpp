/*
 * Lists the player's heroes for the chosen element tab, those with the most stars first.
 * ShowHeroes rebuilds the list from the account when the screen begins, when a tab is selected and
 * when the roster changes as a whole. Smaller changes only redraw the existing cells.
 */
#include "features/heroes/HeroesScreen.h"

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "battle/units/Character.h"
#include "gamedata/events.h"
#include "ui/SoundManager.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/heroes/HeroDialogs.h"
#include "ui/lists/TabButtonGroup.h"

namespace corvane {

void HeroCard::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("portrait", portrait_);
}

void HeroCard::Show(const std::shared_ptr<Character>& hero) { portrait_->setCharacter(hero); }

void HeroesScreen::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("elements", elements_);
  bind.List("heroes", heroes_).Cells<HeroCard>(this);
}

void HeroesScreen::OnCreated() {
  elements_->onSelected.Add([this] { ShowHeroes(); });
  Listen<LocaleChanged>([this](const LocaleChanged&) { heroes_->ReconfigureAllCells(); });
  Listen<CharacterRosterChangeMessage>([this](const CharacterRosterChangeMessage& change) {
    // A message that names a hero redraws the cells and leaves filter and order as they are; one
    // without a hero builds the list anew.
    change.hero ? heroes_->ReconfigureAllCells() : ShowHeroes();
  });
}

void HeroesScreen::BeginScreen() {
  ShowHeroes();
  SoundManager::instance->changeMusicTrack("mainmusic");
}

void HeroesScreen::ShowHeroes() {
  const std::string& element = elements_->CurrentlySelectedTabButton()->tabData;
  OwnedItems::Heroes shown = LocalPlayer().getAllHeroes();
  std::erase_if(shown, [&](const auto& hero) { return !hero->IsElement(element, true); });
  // The sort is stable, so heroes with equal stars keep the order in which the account returns
  // them.
  std::ranges::stable_sort(shown, std::greater(), [](const auto& hero) { return hero->Stars; });
  ShowItems(*heroes_, std::move(shown));
}

void HeroesScreen::Selected(const std::shared_ptr<Character>& hero) { PresentCharacterSummaryDialogForCharacter(hero); }

}  // namespace corvane
