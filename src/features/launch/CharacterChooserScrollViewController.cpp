#include "features/launch/CharacterChooserScrollViewController.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "battle/units/Character.h"
#include "engine/files/Preferences.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/friends/FriendsManager.h"
#include "features/heroes/BusyHeroes.h"
#include "foundation/Json.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "ui/controls/Dropdown.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitKinds.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/FloatyTextManagerReward.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

/// In the order of `CharacterSorter::Style`.
constexpr const char* styleTexts[] = {
    "panel_character_chooser_sort_by_stars",   "panel_character_chooser_sort_by_level",
    "panel_character_chooser_sort_by_element", "panel_character_chooser_sort_by_hero",
    "panel_character_chooser_sort_by_faction", "panel_character_chooser_sort_by_role"};

std::string PreferenceFor(const std::string& context) { return context + "_characterChooserOptions"; }

CharacterSorter Load(const std::string& context) {
  CharacterSorter sorter;
  const std::string text = engine::Preferences::GetString(PreferenceFor(context));
  if (!text.empty())
    Logger::Guard([&] {
      const JsonObject options = JsonObject::Parse(text);
      const auto style = options.Get<std::int32_t>("sort_style");
      const auto direction = options.Get<std::int32_t>("sort_dir");
      if (static_cast<std::size_t>(style) < std::size(styleTexts)) sorter.style = CharacterSorter::Style{style};
      sorter.Direction = direction == -1 ? -1 : 1;
    });
  return sorter;
}

void Save(const std::string& context, const CharacterSorter& sorter) {
  JsonObject options;
  options.Put("sort_style", std::int32_t{sorter.style});
  options.Put("sort_dir", sorter.Direction);
  engine::Preferences::SetString(PreferenceFor(context), options.ToJson());
}

bool Contains(const auto& list, const auto& value) { return std::ranges::find(list, value) != list.end(); }

}  // namespace

void CharacterChooserScrollViewContentCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("characterPortraitContainer", characterPortraitContainer);
  bind("friendNameText", friendNameText_, engine::Need::Optional);
}

void CharacterChooserScrollViewContentCell::SetCharacter(const std::shared_ptr<Character>& hero) {
  characterPortraitContainer->setCharacter(hero);
  if (!friendNameText_) return;
  const auto* friends = hero->teamType == TeamType::Ally ? LocalPlayer().Find<FriendsManager>() : nullptr;
  const QxAccount_PlayerSummary* lender = friends ? friends->GetFriendSummaryForHeroID(hero->uniqueID) : nullptr;
  SafeSetActive(friendNameText_, lender != nullptr);
  if (lender) NullSafeSetText(friendNameText_, AsTyped(lender->accountName));
}

void CharacterChooserScrollViewController::Bind(engine::Binding& bind) {
  using engine::Need;
  bind.List("scrollView", scrollView_).Cells<CharacterChooserScrollViewContentCell>(this);
  bind("sortStyleDropdown", sortStyleDropdown_, Need::Optional);
  bind("sortDirectionButton", sortDirectionButton_, Need::Optional);
  bind("sortDirectionImage", sortDirectionImage_, Need::Optional);
  bind("heroCountText", heroCountText, Need::Optional);
}

void CharacterChooserScrollViewController::OnCreated() {
  if (sortStyleDropdown_)
    sortStyleDropdown_->onChosen.Add([this](int style) {
      SetSorter({CharacterSorter::Style{style}, sorter_.Direction});
    });
  if (sortDirectionButton_)
    sortDirectionButton_->onClick.Add([this] { SetSorter({sorter_.style, -sorter_.Direction}); });
  ShowSorter();
  Listen<CharacterRosterChangeMessage>([this](const auto&) { rosterChanged_ = true; });
}

void CharacterChooserScrollViewController::Init(Setup setup) {
  setup_ = std::move(setup);
  minSelected_ = setup_.maxSelected == 1 ? 1 : 0;
  skillUps_.clear();
  sorter_ = Load(setup_.optionsContext);
  ShowSorter();
  RecreateAllCells();
  scrollView_->ScrollToIndex(0);
}

void CharacterChooserScrollViewController::SetSorter(CharacterSorter sorter) {
  sorter_ = sorter;
  Save(setup_.optionsContext, sorter_);
  ShowSorter();
  SortAndFilter();
  reconfigCells_ = true;
  scrollView_->ScrollToIndex(0);
}

void CharacterChooserScrollViewController::ShowSorter() {
  if (sortStyleDropdown_) {
    std::vector<std::string> styles;
    for (const char* text : styleTexts) styles.push_back(Localized(text));
    sortStyleDropdown_->SetOptions(std::move(styles), sorter_.style);
  }
  const auto way = static_cast<float>(sorter_.Direction);
  if (sortDirectionImage_) sortDirectionImage_->Object().SetScale({way, way});  // point the arrow the other way
}

void CharacterChooserScrollViewController::SortAndFilter() {
  displayed_ = setup_.listFunc ? setup_.listFunc() : Heroes();
  for (const auto& filter : setup_.filters) filter->filter(displayed_);
  std::ranges::sort(displayed_, sorter_);
}

void CharacterChooserScrollViewController::RecreateAllCells() {
  SortAndFilter();
  recreateCells_ = true;
}

void CharacterChooserScrollViewController::SetFilters(Rules<CharacterFilter> filters) {
  setup_.filters = std::move(filters);
  RecreateAllCells();
}

void CharacterChooserScrollViewController::AddFilters(const Rules<CharacterFilter>& filters) {
  setup_.filters.insert(setup_.filters.end(), filters.begin(), filters.end());
  RecreateAllCells();
}

void CharacterChooserScrollViewController::OnLateStep() {
  if (std::exchange(rosterChanged_, false)) RecreateAllCells();
  const bool recreates = std::exchange(recreateCells_, false);
  const bool reconfigures = std::exchange(reconfigCells_, false);
  if (recreates) {
    scrollView_->RecreateAllCells();
    if (scrollView_->IsLoading()) Run(WaitForLoading());
  } else if (reconfigures) {
    scrollView_->ReconfigureAllCells();
  }
}

engine::Routine CharacterChooserScrollViewController::WaitForLoading() {
  const ShieldHold shield = ScreenDirector::Director().RequestWaitingShield();
  const auto isLoaded = [this] { return !IsLoading(); };
  co_await engine::Until(isLoaded);
}

void CharacterChooserScrollViewController::ConfigureCellForIndex(CharacterChooserScrollViewContentCell& cell,
                                                                 int index) {
  const Hero hero = GetCharacterDisplayedAtIndex(index);
  if (!hero) return;
  cell.SetCharacter(hero);
  auto& portrait = *cell.characterPortraitContainer;
  if (setup_.showHealth) setup_.showHealth(portrait, *hero);
  const bool isSelected = IsSelected(hero->uniqueID);
  portrait.setSelected(isSelected);
  portrait.setBusy(!isSelected && IsBusy(*hero));  // the check mark is enough
  portrait.ShowAway(LocalPlayer().IsItemWithIDBusyInContext(hero->uniqueID, BusyContext::Any));
  portrait.showSkillUpIcon(Contains(skillUps_, hero->uniqueID));
}

CharacterChooserScrollViewController::Hero CharacterChooserScrollViewController::GetCharacterDisplayedAtIndex(
    int index) const {
  const auto place = static_cast<std::size_t>(index);
  return place < displayed_.size() ? displayed_[place] : nullptr;
}

bool CharacterChooserScrollViewController::FocusOnCharacter(std::string_view baseXMLName) {
  const auto found = std::ranges::find(displayed_, baseXMLName, [](const Hero& hero) { return hero->BaseXMLName; });
  if (found == displayed_.end()) return false;
  scrollView_->ScrollToIndex(static_cast<int>(found - displayed_.begin()));
  return true;
}

// --- rules ---

void CharacterChooserScrollViewController::SetBusyCharacters(std::vector<QxGukey> ids, bool busyIfHeroIsLocked) {
  setup_.busyCharacterIDs = std::move(ids);
  busyIfLocked_ = busyIfHeroIsLocked;
  reconfigCells_ = true;
}

void CharacterChooserScrollViewController::SetLockDuplicates(const Heroes& heroes) {
  takenKinds_.clear();
  for (const Hero& hero : heroes)
    if (hero) takenKinds_.push_back(hero->BaseXMLName);
  reconfigCells_ = true;
}

void CharacterChooserScrollViewController::SetSkillUpCharacters(std::vector<QxGukey> ids) {
  skillUps_ = std::move(ids);
  reconfigCells_ = true;
}

bool CharacterChooserScrollViewController::IsBusy(const Character& hero) const {
  if (Contains(setup_.busyCharacterIDs, hero.uniqueID)) return true;
  if (busyIfLocked_ && (hero.IsLocked || IsLent(hero))) return true;
  return !IsSelected(hero.uniqueID) && Contains(takenKinds_, hero.BaseXMLName);
}

void CharacterChooserScrollViewController::TellFull() {
  FloatyTextManagerReward::Tell(Localized("panel_character_chooser_full"));
}

// --- selection ---

bool CharacterChooserScrollViewController::IsSelected(const QxGukey& id) const { return Contains(selected_, id); }

void CharacterChooserScrollViewController::CellSelected(CharacterChooserScrollViewContentCell&, int index) {
  if (checkFunc && !checkFunc()) return;
  if (const Hero hero = GetCharacterDisplayedAtIndex(index)) Pick(hero, !IsSelected(hero->uniqueID), true);
}

void CharacterChooserScrollViewController::SelectCharacter(const Hero& hero, bool invokesSelectionFunction) {
  if (hero) Pick(hero, true, invokesSelectionFunction);
}

void CharacterChooserScrollViewController::Pick(const Hero& hero, bool select, bool tells) {
  const QxGukey id = hero->uniqueID;
  if (IsSelected(id) == select) return;
  const auto count = static_cast<int>(selected_.size());
  if (select) {
    if (IsBusy(*hero)) {
      if (selectWhenBusy_) selectWhenBusy_(hero);
      return;
    }
    const int most = setup_.maxSelected;
    if (most != UNLIMITED_SELECTED && count >= most) {
      if (most == 0) return;  // the heroes are only shown
      if (most != 1 || !replacesSelected_) return TellFull();
      selected_.clear();
    }
    selected_.push_back(id);
  } else {
    if (minSelected_ >= count) return;
    std::erase(selected_, id);
  }
  reconfigCells_ = true;
  if (tells && setup_.selectFunc) setup_.selectFunc(hero, select);
}

void CharacterChooserScrollViewController::SetSelectedCharacterIDs(std::vector<QxGukey> ids) {
  selected_ = std::move(ids);
  reconfigCells_ = true;
}

void CharacterChooserScrollViewController::SelectCharacterByID(const QxGukey& id) {
  if (!IsSelected(id)) selected_.push_back(id);
  reconfigCells_ = true;
}

void CharacterChooserScrollViewController::DeselectCharacterWithID(const QxGukey& id) {
  std::erase(selected_, id);
  reconfigCells_ = true;
}

}  // namespace corvane
