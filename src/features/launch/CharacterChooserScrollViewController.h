#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "battle/units/CharacterFilter.h"
#include "features/heroes/CharacterSorter.h"
#include "ui/lists/ScrollViewContentController.h"

namespace engine {
class Button;
class Image;
}  // namespace engine

namespace corvane {

class CharacterPortraitContainer;
class CharacterPortraitContainer_CharacterChooser;
class Dropdown;

/// A hero in such a list; of a friend's one also who lends it.
class CharacterChooserScrollViewContentCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void SetCharacter(const std::shared_ptr<Character>& hero);

  engine::Ref<CharacterPortraitContainer_CharacterChooser> characterPortraitContainer;

 private:
  engine::Ref<engine::Text> friendNameText_;
};

/// The list of heroes out of which the player picks one or more. It is sorted as the player last wanted it on this
/// screen. However many changes a frame brings, the cells follow once, before it is drawn.
///
///   heroes->Init({.maxSelected = 5,
///                 .optionsContext = ScreenKey(),
///                 .selectFunc = [this](const auto& hero, bool selected) { ... },
///                 .listFunc = [] { return LocalPlayer().getAllHeroes(); },
///                 .filters = {std::make_shared<CharacterFilter_Delegate>(...)}});
class CharacterChooserScrollViewController : public engine::Component,
                                             public CellsOf<CharacterChooserScrollViewContentCell> {
 public:
  using Hero = std::shared_ptr<Character>;
  using Heroes = std::vector<Hero>;
  using CharacterSelectFunc = std::function<void(const Hero& hero, bool selected)>;
  static constexpr int UNLIMITED_SELECTED = -1;

  struct Setup {
    int maxSelected = 1;
    std::string optionsContext;  ///< who shares it shares the order: mostly the key of the screen
    CharacterSelectFunc selectFunc = {};
    std::function<Heroes()> listFunc;  ///< asked again whenever the list may have changed
    std::vector<QxGukey> busyCharacterIDs = {};
    Rules<CharacterFilter> filters = {};
    /// Shows the wounds that heroes keep between battles.
    std::function<void(CharacterPortraitContainer& portrait, const Character& hero)> showHealth = {};
  };

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnLateStep() override;

  /// Can be called again. What is selected stays, and so do the rules below that are no part of the set-up.
  void Init(Setup setup);

  // --- rules for taps ---
  /// At first 1 when only one can be selected, else 0.
  void SetMinSelectedCharacters(int count) { minSelected_ = count; }
  void SetMaxSelectedCharacters(int count) { setup_.maxSelected = count; }
  /// Where only one can be selected, the next one takes its place unless this is false.
  void SetReplaceSelectedCharacter(bool replaces) { replacesSelected_ = replaces; }
  /// Busy heroes cannot be picked. Locked ones and the one that is lent to friends can count as busy.
  void SetBusyCharacters(std::vector<QxGukey> ids, bool busyIfHeroIsLocked = false);
  /// Heroes of the same kinds as these are busy from now on.
  void SetLockDuplicates(const Heroes& heroes);
  void SetSelectWhenBusyFunc(std::function<void(const Hero& hero)> func) { selectWhenBusy_ = std::move(func); }
  /// Taps only count while it says so.
  std::function<bool()> checkFunc;
  /// Those that would raise a skill are marked.
  void SetSkillUpCharacters(std::vector<QxGukey> ids);

  // --- what is selected, in the order of choosing ---
  const std::vector<QxGukey>& SelectedCharacterIDs() const { return selected_; }
  /// As a tap does.
  void SelectCharacter(const Hero& hero, bool invokesSelectionFunction);
  // These follow no rule and tell nobody.
  void SetSelectedCharacterIDs(std::vector<QxGukey> ids);
  void SelectCharacterByID(const QxGukey& id);
  void DeselectCharacterWithID(const QxGukey& id);
  void ClearSelectedCharacters() { SetSelectedCharacterIDs({}); }

  // --- what is shown ---
  void SetFilters(Rules<CharacterFilter> filters);
  void AddFilters(const Rules<CharacterFilter>& filters);
  /// Heroes may have come, gone or changed.
  void RecreateAllCells();
  const Heroes& GetDisplayedCharacters() const { return displayed_; }
  const CharacterSorter& Sorter() const { return sorter_; }
  /// Null when there is none.
  Hero GetCharacterDisplayedAtIndex(int index) const;
  /// Scrolls to the first hero of that kind; false when there is none.
  bool FocusOnCharacter(std::string_view baseXMLName);
  bool IsLoading() const { return scrollView_->IsLoading(); }
  /// For screens that say how many heroes there are, and how many there can be; not every list has it.
  engine::Ref<engine::Text> heroCountText;

 private:
  int NumberOfCellsInTable() override { return static_cast<int>(displayed_.size()); }
  void ConfigureCellForIndex(CharacterChooserScrollViewContentCell& cell, int index) override;
  void CellSelected(CharacterChooserScrollViewContentCell& cell, int index) override;

  void Pick(const Hero& hero, bool select, bool tells);
  bool IsSelected(const QxGukey& id) const;
  bool IsBusy(const Character& hero) const;
  void SortAndFilter();
  void SetSorter(CharacterSorter sorter);
  void ShowSorter();
  engine::Routine WaitForLoading();

  Setup setup_;
  CharacterSorter sorter_;
  Heroes displayed_;
  std::vector<QxGukey> selected_;
  std::vector<QxGukey> skillUps_;
  std::vector<std::string> takenKinds_;
  std::function<void(const Hero& hero)> selectWhenBusy_;
  int minSelected_ = 1;
  bool replacesSelected_ = true;
  bool busyIfLocked_ = false;
  bool reconfigCells_ = false;  // before the frame is drawn
  bool recreateCells_ = false;

  engine::Ref<ScrollViewContentController> scrollView_;
  engine::Ref<Dropdown> sortStyleDropdown_;
  engine::Ref<engine::Button> sortDirectionButton_;
  engine::Ref<engine::Image> sortDirectionImage_;
};

}  // namespace corvane
