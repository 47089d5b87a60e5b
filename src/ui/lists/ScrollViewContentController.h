#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

#include "engine/Prototype.h"
#include "engine/Routine.h"
#include "ui/lists/ScrollViewContentCell.h"

namespace engine {
class Button;
class ScrollView;
class Text;
}  // namespace engine

namespace corvane {

class PageDotController;

/// Provides the content of a list. Usually implemented by the screen.
class IScrollViewContentControllerDataSource {
 public:
  virtual ~IScrollViewContentControllerDataSource() = default;
  virtual int NumberOfCellsInTable() = 0;
  virtual void ConfigureCellForIndex(ScrollViewContentCell& cell, int index) = 0;
  virtual void CellSelected(ScrollViewContentCell&, int /*index*/) {}
};

/// The usual base class for screens with a list whose cells have a single class:
/// ```
/// class BarracksScreenController : public ScreenController, public CellsOf<HeroCard> {
///   void Bind(engine::Binding& bind) override {
///     ScreenController::Bind(bind);
///     bind.List("chooser", chooser).Cells<HeroCard>(this);
///   }
///   int NumberOfCellsInTable() override { return heroes.size(); }
///   void ConfigureCellForIndex(HeroCard& cell, int index) override { cell.Show(heroes[index]); }
///   void CellSelected(HeroCard& cell, int index) override;  // only if taps on cells matter
/// ```
/// The list calls these functions when it first appears and after each `RecreateAllCells`.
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

/// Additional interface for sources that handle paging themselves. They receive the index within the page.
class IScrollViewContentControllerDataSource_Pageable {
 public:
  virtual ~IScrollViewContentControllerDataSource_Pageable() = default;
  virtual void PageUpdated(int pageIndex) = 0;
};

/// A list in a scroll view. It creates only the necessary cells, spread over several steps, and can reuse those of
/// other lists. The template sets its options. With "CellsPerPage" a limited number of cells shows any number of items:
/// buttons turn the pages, or cells that scroll out of sight are reused.
class ScrollViewContentController : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStarted() override;
  void OnEnabled() override;
  void OnStep() override;
  void OnLateStep() override;
  void OnDisabled() override;
  void OnDestroying() override;

  /// Sets the cells and their source. If the list's template defines the look of cells, it is kept.
  void SetCells(const engine::Prototype<ScrollViewContentCell>& cells, IScrollViewContentControllerDataSource* source);

  // --- changed items ---
  /// Fills all cells again, and creates them again if their number has changed.
  void RecreateAllCells(bool requiresSynchronousCellCreation = false, bool forceClearOldCells = false,
                        std::function<void()> onDone = {});
  void RecreateAllCellsWithCallback(const std::function<void()>& callback);  ///< calls back immediately
  /// Fills the existing cells again and hides those without an item.
  void ReconfigureAllCells();
  void RefreshCell(int index);
  /// Appends cells at the end. Both functions do nothing while cells are being created. `RemoveCells` throws an error
  /// if there are too few.
  void AppendCells(int cellsToAppend, bool skipReconfigureAll = false);
  void RemoveCells(int cellsToRemove);

  // --- cells ---
  /// Returns the existing cells in order: `for (HeroCard* cell : list->GetCells<HeroCard>())`.
  template <class Cell = ScrollViewContentCell>
  std::vector<Cell*> GetCells() const {
    std::vector<Cell*> cells;
    for (const LiveCell& live : contentCells_)
      if (Cell* cell = dynamic_cast<Cell*>(live.cell.Get())) cells.push_back(cell);
    return cells;
  }
  bool CellsAreNotLoadingAsynchronously() const { return !creating_; }
  /// True while cells are being created, or if the owner has set it while it waits for items.
  bool IsLoading() const { return explicitlyLoading_ || creating_; }
  void SetIsLoading(bool loading);
  /// Acts like a tap. Waits until the cell is created.
  void SelectCell(int index);

  // --- scrolling; these functions also wait for cells ---
  /// The list keeps its position when it is created again. Call this with 0 if the items are different, for example
  /// after a change of tabs.
  void ScrollToIndex(int index);
  void ScrollToCell(const engine::SceneObject* cell);
  /// Returns the index of the first visible item in the whole list, or 0.
  int FirstShownIndex() const;
  /// Scrolls there in this many steps.
  engine::RoutineHandle ScrollToIndexIE(int index, int frames);
  /// Scrolls to a new item and animates its appearance.
  engine::RoutineHandle ScrollToIndexWithTransition(int index, int framesScroll, int framesTransition);
  engine::RoutineHandle Transition(int index, int framesToTransition);
  /// Follows the end of a growing list until the player scrolls away.
  void BringToBottom() { userDraggedAwayFromBottom_ = false; }
  bool FollowsBottom() const { return !userDraggedAwayFromBottom_; }
  const engine::Ref<engine::ScrollView>& ScrollRect() const { return scrollRect_; }

  // --- paging ---
  int CellPageSize() const;     ///< maximum number of cells
  void PageToIndex(int index);  ///< shows the page with this item
  void PageForward();
  void PageBackwards();
  void UpdatePage();

  // --- unused cells ---
  void PrecacheCells(int count);
  /// Deletes all unused cells after the logout.
  static void ClearCache();

 private:
  IScrollViewContentControllerDataSource* DataSource() const;
  engine::SceneObject& Content() const;

  // The first item of the current page, the number of items from the first cell on, and the number of cells for them.
  int FirstItem() const { return currentPageIndex_ * cellsPerPage_; }
  int ItemsLeft() const;
  int CellsWanted() const { return std::min(CellPageSize(), ItemsLeft()); }
  int IndexAt(int position) const;  ///< index of the cell's item in the data source
  int PageCount() const;
  void TurnTo(int page);

  // True if cells that scroll out of sight are reused for new items.
  bool CellsMoveOn() const;
  void FollowScrolling();  ///< keeps an equal number of hidden cells above and below
  /// Moves by this many items, rounded to complete rows, but never by all cells. Returns false at the end.
  bool MoveOn(int items);
  void ToFirstItem();
  void KeepRoomAbove(float room);
  int Columns() const;
  /// Returns the position of the item's cell, or -1. Moves the cells to the item if necessary.
  int PositionOf(int index);

  int CellCount() const { return static_cast<int>(contentCells_.size()); }
  bool AddCell();               ///< returns true for new cells
  void ShowCell(int position);  ///< fills the cell, or hides it if it has no item
  void Release(ScrollViewContentCell* cell);
  void ClearCells();

  bool MakeCells(bool atOnce);  ///< returns true when all cells exist
  engine::Routine MakeCellsOverFrames(std::function<void()> onDone);
  void SetCreating(bool creating);
  void ShowSpinner(bool shown);
  void CancelCreation();
  void OnceCreated(std::function<void()> action);
  engine::Routine AfterCreation();

  engine::Vec2 DistanceTo(int position) const;  ///< from the position of the first item
  void RememberScrolled();
  void RestoreScrolled();
  engine::Routine Slide(int index, int frames);
  engine::Routine Enter(int index, int framesScroll, int framesTransition);
  engine::Routine Grow(int index, int frames);

  // --- template ---
  engine::Prototype<ScrollViewContentCell> cellTemplate_;
  engine::Ref<engine::ScrollView> scrollRect_;
  engine::Ref<engine::SceneObject> emptyIndicator_;
  engine::Ref<engine::SceneObject> loadingDisplay_;
  engine::Ref<engine::Button> pageBackwardsBtn_;
  engine::Ref<engine::Button> pageForwardsBtn_;
  engine::Ref<engine::Text> pageText_;
  engine::Ref<PageDotController> dotController_;
  std::int32_t maximumCells_ = 0;
  std::int32_t cellsPerPage_ = 0;
  std::int32_t cellsLoadedPerFrame_ = 0;
  std::int32_t timeBasedCellCreationMs_ = 0;
  bool useTimeBasedCellCreationLimit_ = false;
  bool allowAsynchronousCellLoading_ = false;
  bool showLoadingSpinnerWhenLoading_ = false;
  bool layoutCellsWhenLoading_ = false;
  bool retainCellsInCache_ = false;
  bool snapToBottom_ = false;
  bool startAtTop_ = false;

  IScrollViewContentControllerDataSource* dataSource_ = nullptr;
  Watch sourceLife_;
  struct LiveCell {
    engine::Ref<ScrollViewContentCell> cell;
    IScrollViewCellTimeSensitiveContent* timed;
  };
  std::vector<LiveCell> contentCells_;
  bool built_ = false;
  bool creating_ = false;
  bool cutShort_ = false;  // the list was hidden while its cells were being created
  bool explicitlyLoading_ = false;
  engine::RoutineHandle creation_;
  engine::RoutineHandle scrolling_;
  engine::Vec2 scrolled_;
  bool userDraggedAwayFromBottom_ = false;
  int additionalCells_ = 0;  // for lists that show more than one page
  int currentPageIndex_ = 0;
  int toldPage_ = -1;
  int passedItems_ = 0;  // items of the page above the first cell
  float roomAbove_ = 0;  // padding that replaces them
};

/// Like `CellsOf`, but for data that is completely available, with one item per cell:
/// ```
/// class FriendsScreenController : public ScreenController, public ItemsOf<FriendCell, Friend> {
///   void BeginScreen() override { ShowItems(*friends, Friends()); }
///   void Show(FriendCell& cell, const Friend& item) override { cell.Show(item); }
///   void Selected(const Friend& item) override;  // only if taps matter
/// ```
template <class Cell, class Item>
class ItemsOf : public CellsOf<Cell> {
 public:
  const std::vector<Item>& Items() const { return items_; }
  /// Shows new items from the start.
  void ShowItems(ScrollViewContentController& list, std::vector<Item> items) {
    RefreshItems(list, std::move(items));
    list.ScrollToIndex(0);
  }
  /// Updates the items and keeps the scroll position.
  void RefreshItems(ScrollViewContentController& list, std::vector<Item> items) {
    items_ = std::move(items);
    list.RecreateAllCells();
  }

 protected:
  virtual void Show(Cell& cell, const Item& item) = 0;
  virtual void Selected(const Item&) {}

 private:
  int NumberOfCellsInTable() final { return static_cast<int>(items_.size()); }
  void ConfigureCellForIndex(Cell& cell, int index) final { Show(cell, items_.at(static_cast<std::size_t>(index))); }
  void CellSelected(Cell&, int index) final {
    const Item item = items_.at(static_cast<std::size_t>(index));  // copied, because the tap may change the items
    Selected(item);
  }
  std::vector<Item> items_;
};

}  // namespace corvane
