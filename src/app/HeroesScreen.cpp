/*
 * Lists the player's heroes for the chosen element tab, those with the most stars first, and opens
 * a dialog for the one that is tapped. Opening the screen, choosing a tab and a change of the
 * whole roster lead to ShowHeroes, which builds the list anew from the account. A change of
 * language or of a single hero only fills the existing cells again.
 */
#include "app/HeroesScreen.h"

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "app/HeroDialog.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/units/Character.h"
#include "foundation/EnumTable.h"
#include "gamedata/events.h"
#include "ui/ScreenDirector.h"
#include "ui/SoundManager.h"
#include "ui/TabButtonGroup.h"
#include "ui/TextLabelExtensions.h"

namespace corvane {

void HeroCard::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("portrait", portrait_);
  bind("element", element_);
  bind("heroName", heroName_);
  bind("level", level_);
  bind("stars", stars_);
}

void HeroCard::Show(const Character& hero) {
  // Clears the old portrait first, so that a card used again does not show another hero while the
  // new picture loads.
  SafeSetSpriteAsync(portrait_, "atlas-avatars", hero.XmlName(), {.clearWhenLoading = true});
  SafeSetSpriteAsync(element_, "shared-dynamic", "icon" + std::string(convertToString(hero.Element, elementNames)));
  NullSafeSetTextFromLoc(heroName_, hero.GetName());
  NullSafeSetText(level_, std::to_string(hero.Level()));
  stars_->SetStars(hero.Stars, hero.Rank, StarColorOf(hero));
}

// Checks ascension first, so a hero that is already ascended gets HighRank whatever IsAscendable
// says.
StarRankWidgetColor HeroCard::StarColorOf(const Character& hero) {
  if (hero.IsAscended) return StarRankWidgetColor::HighRank;
  return hero.IsAscendable() ? StarRankWidgetColor::Normal : StarRankWidgetColor::LowRank;
}

void HeroesScreen::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("elements", elements_);
  bind.List("heroes", heroes_).Cells<HeroCard>(this);
}

void HeroesScreen::OnCreated() {
  elements_->onSelected.Add([this] { ShowHeroes(); });
  Listen<LocaleChanged>([this](const LocaleChanged&) { heroes_->ReconfigureAllCells(); });
  // A message without a hero can mean that heroes came or went, so the list is rebuilt; with one,
  // refreshing the cells is enough.
  Listen<CharacterRosterChangeMessage>([this](const CharacterRosterChangeMessage& change) {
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
  // Stable, so heroes with equal stars keep the account's order: stars 3, 5, 4, 5 become 5, 5, 4,
  // 3 with the first 5 still ahead.
  std::ranges::stable_sort(shown, std::greater(), [](const auto& hero) { return hero->Stars; });
  ShowItems(*heroes_, std::move(shown));
}

void HeroesScreen::Selected(const std::shared_ptr<Character>& hero) {
  Director().PushDialogWithKey("HeroDialog", [hero](HeroDialog& dialog) { dialog.Show(*hero); });
}

}  // namespace corvane
