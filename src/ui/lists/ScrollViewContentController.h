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
/// class BarracksScreenController : public ScreenController, public CellsOf<HeroCard> {
///   void Bind(engine::Binding& bind) override {
///     ScreenController::Bind(bind);
///     bind.List("chooser", chooser).Cells<HeroCard>(this);
///   }
///   int NumberOfCellsInTable() override { return heroes.size(); }
///   void ConfigureCellForIndex(HeroCard& cell, int index) override { cell.Show(heroes[index]); }
///   void CellSelected(HeroCard& cell, int index) override;  // if taps on them matter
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
/// them for the next list of their kind. How it does so, its template says. One with "CellsPerPage" makes do with a
/// page of cells for any number of items: they are turned by buttons, or else those that went out of sight serve again.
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
  /// Those there are now, in their order: `for (HeroCard* cell : list->GetCells<HeroCard>())`.
  template <class Cell = ScrollViewContentCell>
  std::vector<Cell*> GetCells() const {
    std::vector<Cell*> cells;
    for (const LiveCell& live : contentCells_)
      if (Cell* cell = dynamic_cast<Cell*>(live.cell.Get())) cells.push_back(cell);
    return cells;
  }
  bool CellsAreNotLoadingAsynchronously() const { return !creating_; }
  /// While cells are being made, or the owner says so because it awaits the items.
  bool IsLoading() const { return explicitlyLoading_ || creating_; }
  void SetIsLoading(bool loading);
  /// As a tap on it; waits for cells that are still being made.
  void SelectCell(int index);

  // --- what shows of them; these wait likewise ---
  /// The list keeps its place when it is made anew. With other items, such as those of another tab, begin at 0.
  void ScrollToIndex(int index);
  void ScrollToCell(const engine::SceneObject* cell);
  /// The first item that shows, counted in the whole list; 0 when there is none.
  int FirstShownIndex() const;
  /// Slides there over so many steps.
  engine::RoutineHandle ScrollToIndexIE(int index, int frames);
  /// Slides to a new item, whose cell then grows into its place.
  engine::RoutineHandle ScrollToIndexWithTransition(int index, int framesScroll, int framesTransition);
  engine::RoutineHandle Transition(int index, int framesToTransition);
  /// Follows the end of a growing list again, until the player scrolls away from it.
  void BringToBottom() { userDraggedAwayFromBottom_ = false; }
  const engine::Ref<engine::ScrollView>& ScrollRect() const { return scrollRect_; }

  // --- pages ---
  int CellPageSize() const;     ///< how many cells there are at most
  void PageToIndex(int index);  ///< to the page that holds the item
  void PageForward();
  void PageBackwards();
  void UpdatePage();

  // --- spare cells ---
  void PrecacheCells(int count);
  /// All of them, when the player logs out.
  static void ClearCache();

 private:
  IScrollViewContentControllerDataSource* DataSource() const;
  engine::SceneObject& Content() const;

  // The page now shown begins with one item, the first cell stands for one of that page, from there so many are left,
  // and the list wants so many cells for them.
  int FirstItem() const { return currentPageIndex_ * cellsPerPage_; }
  int ItemsLeft() const;
  int CellsWanted() const { return std::min(CellPageSize(), ItemsLeft()); }
  int IndexAt(int position) const;  ///< what the source knows the cell's item by
  int PageCount() const;
  void TurnTo(int page);

  // Where no buttons turn the pages, cells that went out of sight serve for the items that come.
  bool CellsMoveOn() const;
  void FollowScrolling();  ///< keeps as many out of sight above as below
  /// So many items further, or back, but in whole rows and never all cells at once. False when there are no more.
  bool MoveOn(int items);
  void ToFirstItem();
  void KeepRoomAbove(float room);
  int Columns() const;
  /// Where the cell of the item is, or -1 for none. The list goes there first if it must.
  int PositionOf(int index);

  int CellCount() const { return static_cast<int>(contentCells_.size()); }
  bool AddCell();               ///< true for a new one
  void ShowCell(int position);  ///< filled, or hidden when no item is left for it
  void Release(ScrollViewContentCell* cell);
  void ClearCells();

  bool MakeCells(bool atOnce);  ///< true when all are made
  engine::Routine MakeCellsOverFrames(std::function<void()> onDone);
  void SetCreating(bool creating);
  void ShowSpinner(bool shown);
  void CancelCreation();
  void OnceCreated(std::function<void()> action);
  engine::Routine AfterCreation();

  engine::Vec2 DistanceTo(int position) const;  ///< from where the first item is or was
  void RememberScrolled();
  void RestoreScrolled();
  engine::Routine Slide(int index, int frames);
  engine::Routine Enter(int index, int framesScroll, int framesTransition);
  engine::Routine Grow(int index, int frames);

  // --- its template ---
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
  bool cutShort_ = false;  // it was hidden while its cells were being made
  bool explicitlyLoading_ = false;
  engine::RoutineHandle creation_;
  engine::RoutineHandle scrolling_;
  engine::Vec2 scrolled_;
  bool userDraggedAwayFromBottom_ = false;
  int additionalCells_ = 0;  // for a view that shows more than a page
  int currentPageIndex_ = 0;
  int toldPage_ = -1;
  int passedItems_ = 0;  // of the page, above the first cell
  float roomAbove_ = 0;  // which the padding keeps for them
};

/// The same as `CellsOf` for who has all items at hand, one a cell:
/// ```
/// class FriendsScreenController : public ScreenController, public ItemsOf<FriendCell, Friend> {
///   void BeginScreen() override { ShowItems(*friends, Friends()); }
///   void Show(FriendCell& cell, const Friend& item) override { cell.Show(item); }
///   void Selected(const Friend& item) override;  // if taps on them matter
/// ```
template <class Cell, class Item>
class ItemsOf : public CellsOf<Cell> {
 public:
  const std::vector<Item>& Items() const { return items_; }
  /// Others than before, from the first one on.
  void ShowItems(ScrollViewContentController& list, std::vector<Item> items) {
    RefreshItems(list, std::move(items));
    list.ScrollToIndex(0);
  }
  /// The same as they are now: the list keeps its place.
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
    const Item item = items_.at(static_cast<std::size_t>(index));  // a copy: the tap may change the items
    Selected(item);
  }
  std::vector<Item> items_;
};

}  // namespace corvane
