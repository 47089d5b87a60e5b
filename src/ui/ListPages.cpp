#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "ui/PageDotController.h"
#include "ui/ScrollViewContentController.h"
#include "ui/TextLabelExtensions.h"

// The pages of a list.

namespace corvane {

int ScrollViewContentController::CellPageSize() const {
  return (cellsPerPage_ > 0 ? cellsPerPage_ : maximumCells_) + additionalCells_;
}

int ScrollViewContentController::ItemsLeft() const {
  return std::max(0, DataSource()->NumberOfCellsInTable() - FirstItem());
}

int ScrollViewContentController::IndexAt(int position) const {
  const bool pageable = dynamic_cast<IScrollViewContentControllerDataSource_Pageable*>(DataSource());
  return pageable ? position : FirstItem() + position;
}

int ScrollViewContentController::PageCount() const {
  return (DataSource()->NumberOfCellsInTable() + cellsPerPage_ - 1) / cellsPerPage_;
}

void ScrollViewContentController::UpdatePage() {
  const int pages = PageCount();
  currentPageIndex_ = std::clamp(currentPageIndex_, 0, std::max(0, pages - 1));
  if (pageForwardsBtn_) pageForwardsBtn_->Object().SetActive(currentPageIndex_ < pages - 1);
  if (pageBackwardsBtn_) pageBackwardsBtn_->Object().SetActive(currentPageIndex_ > 0);
  NullSafeSetTextFromLoc(pageText_, "paging_text", {std::int64_t{currentPageIndex_ + 1}, std::int64_t{pages}});
  if (auto* pageable = dynamic_cast<IScrollViewContentControllerDataSource_Pageable*>(DataSource())) {
    pageable->PageUpdated(currentPageIndex_);
    if (dotController_) dotController_->SetPage(currentPageIndex_, pages);
  }
}

void ScrollViewContentController::TurnTo(int page) {
  if (cellsPerPage_ < 1 || !DataSource()) return;
  page = std::clamp(page, 0, std::max(0, PageCount() - 1));
  if (std::exchange(currentPageIndex_, page) == page) return;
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
  currentPageIndex_ = index / cellsPerPage_;
  RecreateAllCells();
}

void ScrollViewContentController::AppendWhileScrolling() {
  // Where pages are turned, they don't run into each other.
  if (cellsPerPage_ < 1 || creating_ || pageForwardsBtn_ || !scrollRect_->Vertical() || !DataSource()) return;
  const float hidden = scrollRect_->Hidden().y;
  const double depth = hidden > 0 ? scrollRect_->Scrolled().y / hidden : 1;
  if (RoundHalfEven(depth * CellCount() / cellsPerPage_) < CellCount() / cellsPerPage_) return;
  const int more = std::min(ItemsLeft() - CellCount(), cellsPerPage_);
  if (more < 1) return;
  additionalCells_ += more;
  AppendCells(more, true);
}

}  // namespace corvane
