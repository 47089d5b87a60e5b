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

/// A hero in the list. For a friend's hero, it also shows the friend's name.
class CharacterChooserScrollViewContentCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void SetCharacter(const std::shared_ptr<Character>& hero);

  engine::Ref<CharacterPortraitContainer_CharacterChooser> characterPortraitContainer;

 private:
  engine::Ref<engine::Text> friendNameText_;
};

/// A list of heroes from which the player selects one or more. Keeps the player's sort order for each screen. Changes
/// within a frame update the cells only once.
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
    std::string optionsContext;  ///< key for the stored sort order, usually the screen's key
    CharacterSelectFunc selectFunc = {};
    std::function<Heroes()> listFunc;  ///< called whenever the list may have changed
    std::vector<QxGukey> busyCharacterIDs = {};
    Rules<CharacterFilter> filters = {};
    /// Shows the health of heroes who keep their wounds between battles.
    std::function<void(CharacterPortraitContainer& portrait, const Character& hero)> showHealth = {};
  };

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnLateStep() override;

  /// Can be called again. Keeps the selection and the rules that are not part of `Setup`, except the minimum and the
  /// heroes who would raise a skill.
  void Init(Setup setup);

  // --- rules for taps ---
  /// Heroes can only be deselected down to this number. `Init` sets it to 1 if only one can be selected, otherwise to
  /// 0.
  void SetMinSelectedCharacters(int count) { minSelected_ = count; }
  void SetMaxSelectedCharacters(int count) { setup_.maxSelected = count; }
  /// If only one hero can be selected, a new selection replaces the previous one, unless this is false.
  void SetReplaceSelectedCharacter(bool replaces) { replacesSelected_ = replaces; }
  /// Busy heroes cannot be selected. Locked heroes and the one lent to friends can also count as busy.
  void SetBusyCharacters(std::vector<QxGukey> ids, bool busyIfHeroIsLocked = false);
  /// Makes all other heroes of the same kinds busy.
  void SetLockDuplicates(const Heroes& heroes);
  void SetSelectWhenBusyFunc(std::function<void(const Hero& hero)> func) { selectWhenBusy_ = std::move(func); }
  /// Tells the player that no more heroes can be selected.
  static void TellFull();
  /// Taps are ignored while this returns false.
  std::function<bool()> checkFunc;
  /// Marks heroes who would raise a skill.
  void SetSkillUpCharacters(std::vector<QxGukey> ids);

  // --- selection, in the order of choosing ---
  const std::vector<QxGukey>& SelectedCharacterIDs() const { return selected_; }
  /// Selects the hero if the rules for taps allow it.
  void SelectCharacter(const Hero& hero, bool invokesSelectionFunction);
  // These functions ignore the rules and do not call `selectFunc`.
  void SetSelectedCharacterIDs(std::vector<QxGukey> ids);
  void SelectCharacterByID(const QxGukey& id);
  void DeselectCharacterWithID(const QxGukey& id);
  void ClearSelectedCharacters() { SetSelectedCharacterIDs({}); }

  // --- what is shown ---
  void SetFilters(Rules<CharacterFilter> filters);
  void AddFilters(const Rules<CharacterFilter>& filters);
  /// Call when the list has changed. Changes of the player's heroes are shown automatically.
  void RecreateAllCells();
  const Heroes& GetDisplayedCharacters() const { return displayed_; }
  const CharacterSorter& Sorter() const { return sorter_; }
  /// Returns null if the index is invalid.
  Hero GetCharacterDisplayedAtIndex(int index) const;
  /// Scrolls to the first hero of this kind. Returns false if there is none.
  bool FocusOnCharacter(std::string_view baseXMLName);
  bool IsLoading() const { return scrollView_->IsLoading(); }
  /// For the number of heroes and its limit, which the screen sets. Null in some lists.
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
  bool reconfigCells_ = false;  // applied before the frame is drawn
  bool recreateCells_ = false;
  bool rosterChanged_ = false;

  engine::Ref<ScrollViewContentController> scrollView_;
  engine::Ref<Dropdown> sortStyleDropdown_;
  engine::Ref<engine::Button> sortDirectionButton_;
  engine::Ref<engine::Image> sortDirectionImage_;
};

}  // namespace corvane
