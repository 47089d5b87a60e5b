/*
 * Lets the player browse kinds of heroes by element, heroes of given groups by stars, and the
 * details of one kind. In both grids SetTab rebuilds a filtered list and then recreates the cells,
 * which look up their hero in that list by index, so list and cells have to change together. A tap
 * in the element grid passes the template and the ascended switch to the details dialog, which
 * finds the kind in its own list and steps through it from there. The template lists hold plain
 * pointers and own nothing.
 */
#include "features/heroes/HeroCollectionDialogs.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/HeroCollection.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "foundation/EnumTable.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "gamedata/HeroLookups.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/StarWidget.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

// Leaves out the ascended flag, which ShowIndex sets separately for both the basic and the maximum
// view.
constexpr Character::Growth atItsBest{.stars = 6, .level = 60};

ElementType ElementOf(const TabButton* tab) {
  // No selected tab and a tab with an unknown name both give ElementType::None, so callers need no
  // check of their own.
  return tab ? FindEnumIgnoringCase(tab->tabData, elementNames).value_or(ElementType::None) : ElementType::None;
}

void SetCaption(const engine::Ref<engine::Button>& button, const char* key) {
  if (engine::Text* caption = GetTextLabel(button)) caption->SetText(Localized(key));
}

}  // namespace

void HeroCollectionContentCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("heroImage", heroImage_);
  bind("starWidget", starWidget_, engine::Need::Optional);
  bind("comingSoonContainer", comingSoonContainer_, engine::Need::Optional);
  bind.Value("disabledColor", disabledColor_, engine::Color{90, 84, 104, 255});
}

void HeroCollectionContentCell::Show(const HeroData& kind, bool collected, bool ascended) {
  // A kind without an ascended form keeps its base picture and stars even while the ascended view
  // is on.
  const bool hasForm = !kind.ascendedXmlName.empty();
  const bool isAscended = ascended && hasForm;
  SafeSetSpriteAsync(heroImage_, "atlas-avatars", isAscended ? kind.bundleAscended : kind.bundle);
  heroImage_->SetColor(collected ? engine::Color{255, 255, 255, 255} : disabledColor_);
  // The colour tells three cases apart: shown ascended, able to ascend, and without an ascended
  // form. isAscended has to be tested first because it implies hasForm.
  if (starWidget_)
    starWidget_->SetStars(kind.natStars, 1,
                          isAscended ? StarRankWidgetColor::HighRank
                          : hasForm  ? StarRankWidgetColor::Normal
                                     : StarRankWidgetColor::LowRank);
  SafeSetActive(comingSoonContainer_, !IsReleased(kind));
}

void HeroCollectionDialogController::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScreenDialogController::Bind(bind);
  bind("tabGroup", tabGroup_);
  // These names are data as well as a check: ElementOf turns the selected tab's name into the
  // element to list.
  ExpectTabs(tabGroup_, {"fire", "water", "nature", "light", "dark", "shadow", "ethereal"});
  bind("heroCountText", heroCountText_, Optional);
  bind.List("scrollView", scrollView_).Cells<HeroCollectionContentCell>(this);
  bind("showAscendedButton", showAscendedButton_);
}

void HeroCollectionDialogController::OnCreated() {
  tabGroup_->onSelected.Add([this](TabButton&) { SetTab(); });
  showAscendedButton_->onClick.Add([this] { ToggleShowAscended(); });
}

void HeroCollectionDialogController::BeginScreen() {
  ScreenDialogController::BeginScreen();
  SetCaption(showAscendedButton_, "hero_collection_show_ascended");
  SetTab();
  // The tab is drawn at once from what is known, then again when the sync answers. The result is
  // ignored, so a failed sync just redraws the same state.
  LocalPlayer().Get<HeroCollection>().SyncHeroCollectionInfo(Bound(this, [this](bool) { SetTab(); }));
}

void HeroCollectionDialogController::SetTab() {
  templates_ = GetHeroCollectionTemplates(ElementOf(tabGroup_->CurrentlySelectedTabButton()));
  // Counted with IsCollected, so the number follows the ascended switch. With 3 of 10 kinds
  // collected the text gets 3 and 10.
  const auto collected = std::ranges::count_if(templates_, [this](const HeroData* kind) { return IsCollected(*kind); });
  NullSafeSetTextFromLoc(heroCountText_, "barracks_hero_count",
                         {static_cast<std::int32_t>(collected), static_cast<std::int32_t>(templates_.size())});
  // Has to follow the change of templates_, which the cells read through NumberOfCellsInTable and
  // ConfigureCellForIndex.
  scrollView_->RecreateAllCells();
}

void HeroCollectionDialogController::ToggleShowAscended() {
  // Flipped before SetTab, because both the count and the cells read it.
  showAscended_ = !showAscended_;
  SetCaption(showAscendedButton_, showAscended_ ? "hero_collection_show_base" : "hero_collection_show_ascended");
  SetTab();
}

bool HeroCollectionDialogController::IsCollected(const HeroData& kind) const {
  // In the ascended view a kind that can ascend counts only if its ascended form was collected. A
  // kind that cannot is still looked up by its base key.
  const bool wantsForm = showAscended_ && !kind.ascendedXmlName.empty();
  return LocalPlayer().Get<HeroCollection>().isHeroInCollection(wantsForm ? kind.ascendedXmlName : kind.heroKey);
}

void HeroCollectionDialogController::ConfigureCellForIndex(HeroCollectionContentCell& cell, int index) {
  const HeroData& kind = *templates_[static_cast<std::size_t>(index)];
  cell.Show(kind, IsCollected(kind), showAscended_);
}

void HeroCollectionDialogController::CellSelected(HeroCollectionContentCell&, int index) {
  // Template and switch are captured by value, so the dialog shows what was tapped even if the tab
  // changes before it opens. The final false starts it without maximum growth.
  Director().PushDialogWithKey("HeroCollectionHeroInfo", [kind = templates_[static_cast<std::size_t>(index)],
                                                          ascended = showAscended_](IHeroCollectionInfo& dialog) {
    dialog.SetCharacterFromTemplate(*kind, ascended, false);
  });
}

void AllstarHeroCollectionDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("tabGroup", tabGroup_);
  // SetTab parses these names: the first character is the number of stars and the ending "oc"
  // selects the rarer elements.
  ExpectTabs(tabGroup_, {"3star", "3staroc", "4star", "4staroc", "5star", "5staroc"});
  bind.List("scrollView", scrollView_).Cells<HeroCollectionContentCell>(this);
}

void AllstarHeroCollectionDialogController::OnCreated() {
  tabGroup_->onSelected.Add([this](TabButton&) { SetTab(); });
}

void AllstarHeroCollectionDialogController::SetHeroGroup(const std::string& groupIds) {
  // An unknown group is logged and skipped, and the remaining groups are still added. Calls add
  // up, and a hero listed in two groups appears twice.
  for (const std::string_view id : Split(groupIds, ',')) {
    const auto* heroes = GameData::Current().heroGroups.Find(id);
    if (!heroes) {
      Logger::Error("trying to show allstar hero collection for a hero group that that doesn't exist",
                    Logger::LocalAndRemote, {{"groupId", std::string(id)}});
      continue;
    }
    for (const std::string& key : *heroes) {
      if (auto hero = Character::FromHeroKey(key))
        allEventCharacters_.push_back(std::move(hero));
      else
        Logger::Error("allstar hero group has invalid hero", Logger::LocalAndRemote, {{"heroKey", key}});
    }
  }
  // Comes after the loop, since SetTab can only filter heroes that have been gathered by then.
  if (!tabGroup_->tabButtonList.empty()) tabGroup_->OnTabButtonClicked(*tabGroup_->tabButtonList.front(), true);
}

/// "4staroc" means heroes with 4 stars of the rarer elements.
void AllstarHeroCollectionDialogController::SetTab() {
  const TabButton* tab = tabGroup_->CurrentlySelectedTabButton();
  const std::string_view name = tab ? std::string_view(tab->tabData) : std::string_view();
  const bool rareElements = name.ends_with("oc");
  characters_.clear();
  // For "4staroc", '4' - '0' gives 4 and rareElements is true, so heroes with 4 natural stars and
  // an element from Light onwards stay; "4star" keeps those with earlier elements. This relies on
  // the order of ElementType. Without a tab the name is empty and the grid too.
  for (const auto& hero : allEventCharacters_)
    if (!name.empty() && hero->NaturalStars == name[0] - '0' && (hero->Element >= ElementType::Light) == rareElements)
      characters_.push_back(hero);
  scrollView_->RecreateAllCells();
}

void AllstarHeroCollectionDialogController::ConfigureCellForIndex(HeroCollectionContentCell& cell, int index) {
  // Passed as collected and not ascended, so no hero is dimmed here, whether the player has had it
  // or not.
  cell.Show(characters_[static_cast<std::size_t>(index)]->EntityData(), true, false);
}

void AllstarHeroCollectionDialogController::CellSelected(HeroCollectionContentCell&, int index) {
  PresentCharacterSummaryDialogForCharacter(characters_[static_cast<std::size_t>(index)]);
}

void HeroCollectionCharacterSummaryDialog::Bind(engine::Binding& bind) {
  CharacterSummaryDialog::Bind(bind);
  bind("tabGroup", tabGroup_);
  ExpectTabs(tabGroup_, {"fire", "water", "nature", "light", "dark", "shadow", "ethereal"});
  bind("leftButton", leftButton_);
  bind("rightButton", rightButton_);
  bind("showAscendedButton", showAscendedButton_);
  bind("showMaxButton", showMaxButton_);
}

void HeroCollectionCharacterSummaryDialog::OnCreated() {
  CharacterSummaryDialog::OnCreated();
  tabGroup_->onSelected.Add([this](TabButton&) { OnElementSelected(); });
  // Each button repeats ShowIndex with one argument changed. ShowIndex corrects the values and
  // stores them, so the handlers need no range checks.
  leftButton_->onClick.Add([this] { ShowIndex(index_ - 1, showAscended_, showMax_); });
  rightButton_->onClick.Add([this] { ShowIndex(index_ + 1, showAscended_, showMax_); });
  showAscendedButton_->onClick.Add([this] { ShowIndex(index_, !showAscended_, showMax_); });
  showMaxButton_->onClick.Add([this] { ShowIndex(index_, showAscended_, !showMax_); });
}

void HeroCollectionCharacterSummaryDialog::SetCharacterFromTemplate(const HeroData& kind, bool showAscended,
                                                                    bool showMax) {
  templates_ = GetHeroCollectionTemplates(kind.element);
  // Matched by key rather than by address, so the caller's template need not be the same object as
  // the one in the list.
  const auto found = std::ranges::find(templates_, kind.heroKey, &HeroData::heroKey);
  if (found != templates_.end()) ShowIndex(static_cast<int>(found - templates_.begin()), showAscended, showMax);
}

void HeroCollectionCharacterSummaryDialog::ShowIndex(int index, bool showAscended, bool showMax) {
  // An empty list must stop here: last would be -1, and std::clamp needs a lower bound that is not
  // above the upper one.
  if (templates_.empty()) return;
  const int last = static_cast<int>(templates_.size()) - 1;
  // With 5 kinds last is 4, so a request for 5 stays at 4 and one for -1 stays at 0.
  index_ = std::clamp(index, 0, last);
  const HeroData& kind = *templates_[static_cast<std::size_t>(index_)];
  // Stores the corrected value, so stepping onto a kind that cannot ascend also turns the ascended
  // view off for the kinds after it.
  showAscended_ = showAscended && !kind.ascendedXmlName.empty();
  showMax_ = showMax;
  // The maximum is 6 stars at level 60 for every kind. Otherwise a kind with 4 natural stars gets
  // 4, and the other growth fields keep their defaults.
  Character::Growth growth = showMax ? atItsBest : Character::Growth{.stars = kind.natStars};
  growth.ascended = showAscended_;
  const auto hero = Character::factoryBaseCharacterWithLevel(kind.heroKey, growth);
  if (!hero) return;
  SetCharacter(hero);
  ShowElements(kind);
  // The arrows disappear at the ends: with 5 kinds, the left one at index 0 and the right one at
  // index 4.
  leftButton_->Object().SetActive(index_ > 0);
  rightButton_->Object().SetActive(index_ < last);
  SafeSetActive(showAscendedButton_, !kind.ascendedXmlName.empty());
  SetCaption(showAscendedButton_, showAscended_ ? "hero_collection_show_base" : "hero_collection_show_ascended");
  SetCaption(showMaxButton_, showMax_ ? "hero_collection_show_level1" : "hero_collection_show_max");
}

/// Returns the hero of the family with this element, or null.
static const HeroData* OfFamily(const std::string& archetype, ElementType element) {
  for (const HeroData* kind : GetHeroCollectionTemplates(element))
    if (kind->archetype == archetype) return kind;
  return nullptr;
}

void HeroCollectionCharacterSummaryDialog::ShowElements(const HeroData& kind) {
  // Hides the elements in which the family has no hero, so a visible tab has one to switch to.
  for (const auto& tab : tabGroup_->tabButtonList)
    tab->Object().SetActive(OfFamily(kind.archetype, ElementOf(tab.Get())) != nullptr);
  // Brings the tab in line after a hero was chosen by other means. Should this fire onSelected,
  // OnElementSelected finds the element already shown and stops, so the two do not call each other
  // endlessly.
  if (ElementOf(tabGroup_->CurrentlySelectedTabButton()) != kind.element)
    tabGroup_->setSelectedByData(convertToString(kind.element, elementNames));
}

void HeroCollectionCharacterSummaryDialog::OnElementSelected() {
  // index_ is -1 until ShowIndex has run, and a tab can be selected before that.
  if (index_ < 0) return;
  const HeroData& shown = *templates_[static_cast<std::size_t>(index_)];
  const ElementType element = ElementOf(tabGroup_->CurrentlySelectedTabButton());
  if (element == shown.element) return;
  // Moves to the same family in the new element and keeps both switches. Going through
  // SetCharacterFromTemplate also reloads the list, so the arrows then step through the new
  // element.
  if (const HeroData* kind = OfFamily(shown.archetype, element))
    SetCharacterFromTemplate(*kind, showAscended_, showMax_);
}

}  // namespace corvane
