#include "app/HeroesScreen.h"

#include "app/HeroDialog.h"
#include "app/LoginManager.h"
#include "assets/SpriteLoaderManager.h"
#include "foundation/Logger.h"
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

void HeroCard::Show(const OwnedHero& hero) {
  SafeSetSpriteAsync(portrait_, "atlas-avatars", hero.XmlName(), {.clearWhenLoading = true});
  SafeSetSpriteAsync(element_, "shared-dynamic", "icon" + std::string(hero.ElementName()));
  NullSafeSetTextFromLoc(heroName_, hero.kind->heroNameKey);
  NullSafeSetText(level_, std::to_string(hero.Level()));
  stars_->SetStars(hero.item.stars, hero.item.rank, hero.StarColor());
}

void HeroesScreen::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("elements", elements_);
  bind.List("heroes", heroes_).Cells<HeroCard>(this);
}

void HeroesScreen::OnCreated() {
  elements_->onSelected.Add([this] { ShowHeroes(); });
  Listen<LocaleChanged>([this](const LocaleChanged&) { heroes_->ReconfigureAllCells(); });
}

void HeroesScreen::BeginScreen() {
  data_ = GameData::CurrentShare();
  ShowHeroes();
  SoundManager::instance->changeMusicTrack("mainmusic");
}

void HeroesScreen::ShowHeroes() {
  const std::string& element = elements_->CurrentlySelectedTabButton()->tabData;
  std::vector<OwnedHero> shown;
  for (const QxItem_HeroItem& item : Services::Get<LoginManager>().Heroes()) {
    const OwnedHero hero{item, data_->heroData.Find(item.heroKey)};
    if (!hero.kind)
      Logger::Warning("The game data lacks a hero of the player", Logger::LocalAndRemote, {{"heroKey", item.heroKey}});
    else if (element.empty() || element == hero.ElementName())
      shown.push_back(hero);
  }
  std::ranges::stable_sort(shown, std::greater(), [](const OwnedHero& hero) { return hero.item.stars; });
  ShowItems(*heroes_, std::move(shown));
}

void HeroesScreen::Selected(const OwnedHero& hero) {
  Director().PushDialogWithKey("HeroDialog", [hero](HeroDialog& dialog) { dialog.Show(hero); });
}

}  // namespace corvane
