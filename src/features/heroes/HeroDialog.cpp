/*
 * Fills a dialog with one hero's name, class, element, level, stars, stats and abilities.
 * SetCharacter does all of it in one pass and needs a hero that is not null. The layout decides
 * which stats appear, as each stat control names its own through its alias.
 */
#include "features/heroes/HeroDialog.h"

#include "battle/units/Character.h"
#include "battle/units/CharacterXML.h"
#include "features/heroes/HeroViewer.h"
#include "foundation/EnumTable.h"
#include "foundation/LocalizationService.h"
#include "ui/controls/LabeledSprite.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

std::string StatText(const Character& hero, StatType stat) {
  const float value = hero.getStatValue(stat);
  auto& texts = Services::Get<LocalizationService>();
  // Speed is passed on as it is, HP, Power and Armor are rounded down, and the remaining stats are
  // fractions turned into percent: 0.15 becomes 15.
  if (stat == StatType::Speed) return texts.GetLocalizedString("heroinfo_stat_speed_value", {value});
  if (stat == StatType::HP || stat == StatType::Power || stat == StatType::Armor)
    return texts.GetLocalizedString("heroinfo_stat_base_value", {std::floor(value)});
  return texts.GetLocalizedString("heroinfo_stat_percent_value", {100 * value});
}

}  // namespace

void HeroDialog::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("heroViewer", heroViewer_);
  bind("heroName", heroName_);
  bind("about", about_);
  bind("stars", stars_);
  bind("stats", stats_);
  bind("abilities", abilities_);
}

void HeroDialog::SetCharacter(std::shared_ptr<Character> shown) {
  const Character& hero = *shown;
  auto& texts = Services::Get<LocalizationService>();
  heroViewer_->SetHero(shown);
  NullSafeSetTextFromLoc(heroName_, hero.GetName());
  NullSafeSetText(about_, hero.localizedClassName() + " · " + hero.GetLocalizedElementName() + " · " +
                              texts.GetLocalizedString("heroinfo_level", {hero.Level()}));
  stars_->SetEntity(hero);
  // The alias serves twice, as the end of the label's key and as the name of the stat to read.
  for (const auto& stat : stats_)
    stat->Set("statname_" + stat->alias, StatText(hero, convertToEnum(stat->alias, statTypeMembers)));
  ShowAbilities(hero);
}

void HeroDialog::ShowAbilities(const Character& hero) {
  const std::size_t count = hero.xml ? hero.xml->Abilities.size() : 0;  // none for those that only help others
  // The layout has a fixed number of controls. With 5 controls and 3 abilities the last two are
  // hidden; abilities beyond the last control are not shown.
  for (std::size_t i = 0; i < abilities_.size(); ++i) {
    abilities_[i]->Object().SetActive(i < count);
    if (i >= count) continue;
    const AbilityXML& ability = hero.xml->Abilities[i];
    abilities_[i]->Set(ability.Name, ability.Description, "atlas-skills", ability.Icon);
  }
}

}  // namespace corvane
