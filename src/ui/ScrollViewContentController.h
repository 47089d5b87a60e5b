#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/Prototype.h"
#include "engine/Routine.h"
#include "ui/ScrollViewContentCell.h"

namespace engine {
class Button;
class LayoutGroup;
class ScrollView;
class Text;
}  // namespace engine

namespace corvane {

class PageDotController;

/// Who fills a list: mostly the screen around it.
class IScrollViewContentControllerDataSource {
 public:
  virtual ~IScrollViewContentControllerDataSource() = default;
  virtual int NumberOfCellsInTable() = 0;
  virtual void ConfigureCellForIndex(ScrollViewContentCell& cell, int index) = 0;
  virtual void CellSelected(ScrollViewContentCell&, int /*index*/) {}
};

/// The same for cells of one class, and what most screens derive from:
/// ```
/// class BarracksScreenController : public ScreenController, public CellsOf<HeroCell> {
///   void Bind(engine::Binding& bind) override { bind.List("chooser", chooser).Cells<HeroCell>(this); }
///   int NumberOfCellsInTable() override { return Count(heroes); }
///   void ConfigureCellForIndex(HeroCell& cell, int index) override { cell.Show(heroes[index]); }
///   void CellSelected(HeroCell& cell, int index) override;  // if taps on them matter
/// ```
/// The list asks by itself when it first shows, and again whenever `RecreateAllCells` tells it that the items changed.
template <class Cell>
class CellsOf : public IScrollViewContentControllerDataSource {
 public:
  virtual void ConfigureCellForIndex(Cell& cell, int index) = 0;
  virtual void CellSelected(Cell&, int /*index*/) {}

  void ConfigureCellForIndex(ScrollViewContentCell& cell, int index) final {
    ConfigureCellForIndex(dynamic_cast<Cell&>(cell), index);
  }
  void CellSelected(ScrollViewContentCell& cell, int index) final { CellSelected(dynamic_cast<Cell&>(cell), index); }
};

/// Beside one of the above, for who turns pages itself: it is given the index within the page, and adds the rest.
class IScrollViewContentControllerDataSource_Pageable {
 public:
  virtual ~IScrollViewContentControllerDataSource_Pageable() = default;
  virtual void PageUpdated(int pageIndex) = 0;
};

/// A list on a scroll view. It makes no more cells than it needs, over several steps when they are many, and can keep
/// them for the next list of their kind. How it does so, its template says.
class ScrollViewContentController : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStarted() override;
  void OnStep() override;
  void OnLateStep() override;
  void OnDisabled() override;
  void OnDestroying() override;

  /// What its cells are, and who fills them. A look that the list's own template gives them stays.
  void SetCells(const engine::Prototype<ScrollViewContentCell>& cells, IScrollViewContentControllerDataSource* source);

  // --- the items changed ---
  /// Fills the cells again, and makes them anew when their number differs.
  void RecreateAllCells(bool requiresSynchronousCellCreation = false, bool forceClearOldCells = false,
                        std::function<void()> onDone = {});
  void RecreateAllCellsWithCallback(const std::function<void()>& callback);  ///< called at once
  /// Only fills the cells there are; those past the last item are hidden.
  void ReconfigureAllCells();
  void RefreshCell(int index);
  /// At the end. Does nothing while cells are still being made, like `RemoveCells`, which throws when there are fewer.
  void AppendCells(int cellsToAppend, bool skipReconfigureAll = false);
  void RemoveCells(int cellsToRemove);

  // --- the cells ---
  /// In their order: `for (HeroCell* cell : list->GetCells<HeroCell>())`.
  template <class Cell = ScrollViewContentCell>
  std::vector<Cell*> GetCells() const {
    std::vector<Cell*> cells;
    for (const auto& cell : contentCells_)
      if (Cell* found = dynamic_cast<Cell*>(cell.Get())) cells.push_back(found);
    return cells;
  }
  bool CellsAreNotLoadingAsynchronously() const { return !creating_; }
  /// While cells are being made, or the owner says so because it awaits the items.
  bool IsLoading() const { return explicitlyLoading_ || creating_; }
  void SetIsLoading(bool loading);
  /// As a tap on it; waits for cells that are still being made.
  void SelectCell(int index);

  // --- what shows of them; these wait likewise ---
  void ScrollToIndex(int index);
  void ScrollToCell(const engine::SceneObject* cell);
  /// Slides there over so many steps.
  engine::RoutineHandle ScrollToIndexIE(int index, int frames);
  /// Slides to a new item, whose cell then grows into its place.
  engine::RoutineHandle ScrollToIndexWithTransition(int index, int framesScroll, int framesTransition);
  engine::RoutineHandle Transition(int index, int framesToTransition);
  /// Follows the end of a growing list again, until the player scrolls away from it.
  void BringToBottom() { userDraggedAwayFromBottom_ = false; }
  const engine::Ref<engine::ScrollView>& ScrollRect() const { return scrollRect_; }

  // --- pages ---
  int CellPageSize() const;  ///< how many cells there are at most
  int CurrentPageIndex() const { return currentPageIndex_; }
  void PageToIndex(int index);  ///< to the page that holds the item
  void PageForward();
  void PageBackwards();
  void UpdatePage();

  // --- spare cells ---
  void PrecacheCells(int count);
  /// All of them, when the player logs out.
  static void ClearCache();

 private:
  void ClearCells();
  engine::Routine CreateCells(std::function<void()> onDone);
  void CancelCreation();

  engine::Prototype<ScrollViewContentCell> cellTemplate_;
  IScrollViewContentControllerDataSource* dataSource_ = nullptr;
  std::vector<engine::Ref<ScrollViewContentCell>> contentCells_;
  engine::Ref<engine::ScrollView> scrollRect_;
  bool creating_ = false;
  bool explicitlyLoading_ = false;
  bool userDraggedAwayFromBottom_ = false;
  std::int32_t currentPageIndex_ = 0;
};

}  // namespace corvane
