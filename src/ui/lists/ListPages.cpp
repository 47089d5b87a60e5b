/*
 * Divides a list into pages and lets a limited number of cells serve a long list. With page
 * buttons, TurnTo changes the page and creates the cells again. Without a forward button, a
 * vertical list first appends cells while it is scrolled and then moves cells from one end to the
 * other, giving them new items. passedItems_ counts the items before the first cell and roomAbove_
 * is the padding that replaces them; both must change together, or the visible cells would jump.
 */
#include "engine/ui/Button.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/ScrollView.h"
#include "foundation/Clamped.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "ui/lists/PageDotController.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/texts/TextLabelExtensions.h"

// Paging of lists.

namespace corvane {

int ScrollViewContentController::CellPageSize() const {
  // additionalCells_ holds what FollowScrolling has appended, so the size includes those cells.
  return (cellsPerPage_ > 0 ? cellsPerPage_ : maximumCells_) + additionalCells_;
}

int ScrollViewContentController::ItemsLeft() const {
  auto* source = DataSource();  // may be destroyed while cells are created
  // Includes the items that already have cells: with 50 items, a page starting at 20 and 4 passed
  // items, 26 are left.
  return source ? std::max(0, source->NumberOfCellsInTable() - FirstItem() - passedItems_) : 0;
}

int ScrollViewContentController::IndexAt(int position) const {
  // A pageable source gets indices that start at 0 on each page; any other source gets indices
  // into the whole list.
  const bool pageable = dynamic_cast<IScrollViewContentControllerDataSource_Pageable*>(DataSource());
  return (pageable ? 0 : FirstItem()) + passedItems_ + position;
}

int ScrollViewContentController::PageCount() const {
  // Rounds up, so 21 items at 10 per page give 3 pages. Callers must have checked the data source
  // and that cellsPerPage_ is above 0.
  return (DataSource()->NumberOfCellsInTable() + cellsPerPage_ - 1) / cellsPerPage_;
}

void ScrollViewContentController::UpdatePage() {
  if (cellsPerPage_ < 1 || !DataSource()) return;
  const int pages = PageCount();
  // The list may have become shorter since the page was chosen.
  currentPageIndex_ = Clamped(currentPageIndex_, 0, pages - 1);
  if (pageForwardsBtn_) pageForwardsBtn_->Object().SetActive(currentPageIndex_ < pages - 1);
  if (pageBackwardsBtn_) pageBackwardsBtn_->Object().SetActive(currentPageIndex_ > 0);
  NullSafeSetTextFromLoc(pageText_, "paging_text", {std::int64_t{currentPageIndex_ + 1}, std::int64_t{pages}});
  if (dotController_) dotController_->SetPage(currentPageIndex_, pages);
  // Only once for each page, because the callback may create the cells again and return here.
  if (std::exchange(toldPage_, currentPageIndex_) == currentPageIndex_) return;
  if (auto* pageable = dynamic_cast<IScrollViewContentControllerDataSource_Pageable*>(DataSource()))
    pageable->PageUpdated(currentPageIndex_);
}

void ScrollViewContentController::TurnTo(int page) {
  if (cellsPerPage_ < 1 || !DataSource()) return;
  page = Clamped(page, 0, PageCount() - 1);
  if (std::exchange(currentPageIndex_, page) == page) return;
  ToFirstItem();
  // Forgets the stored offset, which belongs to the old page and would otherwise be restored on
  // the new one.
  scrolled_ = {};
  scrollRect_->ScrollTo({});
  RecreateAllCells();
}

void ScrollViewContentController::PageForward() { TurnTo(currentPageIndex_ + 1); }

void ScrollViewContentController::PageBackwards() {
  if (currentPageIndex_ > 0) Logger::Log("Page Back: " + std::to_string(currentPageIndex_ - 1));
  TurnTo(currentPageIndex_ - 1);
}

void ScrollViewContentController::PageToIndex(int index) {
  if (cellsPerPage_ < 1 || !DataSource()) return;
  // Index 25 at 10 per page opens page 2, counted from 0. Unlike TurnTo, this creates the cells
  // again even if the page stays the same.
  currentPageIndex_ = index / cellsPerPage_;
  ToFirstItem();
  RecreateAllCells();
}

// --- paging while scrolling ---

bool ScrollViewContentController::CellsMoveOn() const {
  return cellsPerPage_ > 0 && !pageForwardsBtn_ && scrollRect_->Vertical() && !creating_ && !contentCells_.empty() &&
         DataSource();
}

int ScrollViewContentController::Columns() const {
  const auto* grid = Content().Get<engine::GridLayout>();
  return grid ? static_cast<int>(grid->ColumnsIn(Content().Size().x)) : 1;
}

void ScrollViewContentController::FollowScrolling() {
  if (!CellsMoveOn()) return;
  const auto height = [this] { return Content().Size().y - roomAbove_; };
  // Cells are only appended until they fill more than two view heights; after that there are
  // enough of them to move around.
  if (height() <= 2 * scrollRect_->Object().Size().y) {
    const int more = std::min(ItemsLeft() - CellCount(), cellsPerPage_);
    if (more > 0) additionalCells_ += more, AppendCells(more, true);
    return;
  }
  // Half the difference between the hidden parts above and below, in rows. For 20 rows with a
  // height of 1000, 500 above and 100 below give 400 / 1000 * 20 / 2 = 4 rows, after which both
  // sides have 300.
  const auto rowsToMove = [&] {
    const float above = scrollRect_->Scrolled().y - roomAbove_;
    const float below = scrollRect_->Hidden().y - scrollRect_->Scrolled().y;
    return TruncateToInt32((above - below) / height() * static_cast<float>(CellCount() / Columns()) / 2);
  };
  const int first = rowsToMove();
  // Measures again after each move and stops when the direction would turn, so that rows don't
  // swing back and forth.
  for (int rows = first; rows * first > 0 && MoveOn(rows * Columns());) rows = rowsToMove();
}

bool ScrollViewContentController::MoveOn(int items) {
  const bool down = items > 0;
  const int columns = Columns(), count = CellCount();
  const auto wholeRows = [columns](int cells) { return (cells + columns - 1) / columns * columns; };
  // Rounded up to keep rows whole: with 3 columns, 2 remaining items still move 3 cells.
  const int left = down ? wholeRows(std::max(ItemsLeft() - count, 0)) : passedItems_;
  // At least one row stays in place, because the shift is measured on one of its cells.
  const int moved = std::min({wholeRows(std::abs(items)), left, wholeRows(count) - columns});
  if (moved < 1) return false;

  const engine::SceneObject& staying = (down ? contentCells_.back() : contentCells_.front()).cell->Object();
  const auto distanceFromTop = [&] { return Content().Size().y - engine::Layout::Where(staying).Top(); };
  const float before = distanceFromTop();
  const std::size_t first = contentCells_.front().cell->Object().SiblingIndex();
  std::rotate(contentCells_.begin(), down ? contentCells_.begin() + moved : contentCells_.end() - moved,
              contentCells_.end());
  // IndexAt adds this count, so it must be right before the moved cells are shown.
  passedItems_ += down ? moved : -moved;
  for (int i = 0; i < moved; ++i) {
    const int position = down ? count - moved + i : i;
    // Going down, each cell taken from the front goes to the last place and the others close up,
    // so the target is the same each time. Going up, the targets are 0, 1, 2 and so on.
    const int sibling = down ? count - 1 : i;
    contentCells_[std::size_t(position)].cell->Object().SetSiblingIndex(first + std::size_t(sibling));
    ShowCell(position);
  }
  // The padding grows by what the staying cell lost in distance: from 900 to 700 adds 200. At the
  // start of the page it is set to 0, which also removes rounding errors.
  KeepRoomAbove(passedItems_ > 0 ? roomAbove_ + before - distanceFromTop() : 0);
  return true;
}

void ScrollViewContentController::KeepRoomAbove(float room) {
  // Only the difference is added, so the layout's own top padding survives.
  const float more = room - std::exchange(roomAbove_, room);
  auto* layout = Content().Get<engine::LayoutGroup>();
  if (more == 0 || !layout) return;
  engine::Padding padding = layout->GetPadding();
  padding.top += more;
  layout->SetPadding(padding);
}

void ScrollViewContentController::ToFirstItem() {
  passedItems_ = 0;
  KeepRoomAbove(0);
}

int ScrollViewContentController::PositionOf(int index) {
  const auto position = [&] {
    const int at = index - passedItems_;
    return at >= 0 && at < CellCount() ? at : -1;
  };
  if (position() >= 0 || !CellsMoveOn() || index < 0 || index >= passedItems_ + ItemsLeft()) return position();
  // Aims to bring the item to the middle of the cells. For index 60 with 20 cells in one column
  // and 30 passed items this is 20; MoveOn moves at most 19, and the next round moves the last
  // one.
  const auto toMiddle = [&] { return index - passedItems_ - CellCount() / 2; };
  while (std::abs(toMiddle()) >= Columns() && MoveOn(toMiddle())) {
  }
  // FollowScrolling balances the cells around the scrolled position and would otherwise move them
  // back.
  scrollRect_->ScrollTo(DistanceTo(position()));
  return position();
}

}  // namespace corvane
