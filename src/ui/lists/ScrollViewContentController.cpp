/*
 * Builds the cells of a scrolling list from a data source and keeps them filled. RecreateAllCells
 * either refills the present cells or releases them and lets MakeCells build new ones, at once or
 * in a routine spread over frames. MakeCells takes each cell from a cache shared by the lists and
 * has the source fill it. creating_ marks a running routine: AppendCells, RemoveCells and
 * ReconfigureAllCells do nothing meanwhile, while SelectCell waits. SetCells has to come first,
 * since nothing is built without a source.
 */
#include "ui/lists/ScrollViewContentController.h"

#include "engine/ui/Button.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/Mask.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "foundation/Clock.h"
#include "foundation/Logger.h"
#include "ui/lists/PageDotController.h"
#include "ui/lists/ScrollViewContentCellCache.h"

namespace corvane {

namespace {

ScrollViewContentCellCache& CellCache() {
  static ScrollViewContentCellCache cache;
  return cache;
}

}  // namespace

void ScrollViewContentController::ClearCache() { CellCache().ClearCache(); }

// --- template and life cycle ---

void ScrollViewContentController::Bind(engine::Binding& bind) {
  using engine::Need;
  engine::ScrollView* own = Object().Get<engine::ScrollView>();
  bind("scrollRect", scrollRect_, own ? Need::Optional : Need::Required);
  if (!scrollRect_) scrollRect_ = own;
  bind("cellTemplate", cellTemplate_);
  bind("emptyIndicator", emptyIndicator_, Need::Optional);
  bind("LoadingDisplayParent", loadingDisplay_, Need::Optional);
  bind("pageBackwardsBtn", pageBackwardsBtn_, Need::Optional);
  bind("pageForwardsBtn", pageForwardsBtn_, Need::Optional);
  bind("pageText", pageText_, Need::Optional);
  bind("dotController", dotController_, Need::Optional);
  bind.Value("MAXIMUM_CELLS", maximumCells_, 310);
  bind.Value("CellsPerPage", cellsPerPage_, 0);
  bind.Value("allowAsynchronousCellLoading", allowAsynchronousCellLoading_, true);
  bind.Value("UseTimeBasedCellCreationLimit", useTimeBasedCellCreationLimit_, true);
  bind.Value("TimeBasedCellCreationMS", timeBasedCellCreationMs_, 30);
  bind.Value("CellsLoadedPerFrame", cellsLoadedPerFrame_, 5);
  bind.Value("layoutCellsWhenLoading", layoutCellsWhenLoading_, true);
  bind.Value("ShowLoadingSpinnerWhenLoading", showLoadingSpinnerWhenLoading_, true);
  bind.Value("RetainCellsInCache", retainCellsInCache_);
  bind.Value("SnapToBottom", snapToBottom_);
  bind.Value("StartAtTop", startAtTop_);
}

void ScrollViewContentController::SetCells(const engine::Prototype<ScrollViewContentCell>& cells,
                                           IScrollViewContentControllerDataSource* source) {
  cellTemplate_.SetClass(cells);
  dataSource_ = source;
  // A source that is a component is watched through its own Life(), so DataSource() turns null
  // once it is gone. Another kind of source is tied only to the life of the list, so it must stay
  // valid for as long as the list uses it.
  const auto* component = dynamic_cast<engine::Component*>(source);
  sourceLife_ = component ? component->Life() : Life();
}

IScrollViewContentControllerDataSource* ScrollViewContentController::DataSource() const {
  return sourceLife_.expired() ? nullptr : dataSource_;
}

engine::SceneObject& ScrollViewContentController::Content() const {
  engine::SceneObject* content = scrollRect_->Content();
  return content ? *content : scrollRect_->Object();
}

void ScrollViewContentController::OnCreated() {
  scrollRect_->Object().GetOrAdd<engine::Mask>();  // cells are always clipped, even if the list cannot scroll
  for (const auto& display : {emptyIndicator_, loadingDisplay_})
    if (display) display->SetActive(false);
  if (pageBackwardsBtn_) pageBackwardsBtn_->onClick.Add(Bound(this, [this] { PageBackwards(); }));
  if (pageForwardsBtn_) pageForwardsBtn_->onClick.Add(Bound(this, [this] { PageForward(); }));
}

void ScrollViewContentController::OnEnabled() {
  if (std::exchange(cutShort_, false)) RecreateAllCells();
}

void ScrollViewContentController::OnStarted() {
  if (showLoadingSpinnerWhenLoading_) ShowSpinner(IsLoading());
  if (!built_) RecreateAllCells();
}

void ScrollViewContentController::OnDisabled() {
  // creating_ must be read first, because CancelCreation resets it and OnEnabled would then not
  // start the creation again.
  cutShort_ = creating_;
  CancelCreation();
  RestoreScrolled();
}

void ScrollViewContentController::OnDestroying() {
  if (retainCellsInCache_) ClearCells();
}

void ScrollViewContentController::OnStep() {
  RememberScrolled();
  // During creation no cell is updated or precached. timed is a raw pointer into the cell, so it
  // is used only while the Ref beside it still holds. Precaching aims at what the next page can
  // need: with 10 cells per page, 10 cells in the list and 14 items left, that is 4 spares, at
  // most one per step.
  if (!creating_) {
    for (const LiveCell& live : contentCells_)
      if (live.timed && live.cell) live.timed->UpdateTimeSensitiveContent();
    // Create the cells of the next page in advance, a few at a time.
    if (cellsPerPage_ > 0 && retainCellsInCache_ && DataSource())
      CellCache().PrecacheCells(cellTemplate_, std::min(cellsPerPage_, ItemsLeft() - CellCount()), 1);
  }
  // Without built_, the indicator would appear before the source has been asked for items.
  if (emptyIndicator_) emptyIndicator_->SetActive(built_ && contentCells_.empty() && !IsLoading());
}

void ScrollViewContentController::OnLateStep() { FollowScrolling(); }

// --- creating cells ---

void ScrollViewContentController::RecreateAllCells(bool requiresSynchronousCellCreation, bool forceClearOldCells,
                                                   std::function<void()> onDone) {
  int progress = 2;  // added to error reports
  try {
    // A running routine would go on adding to contentCells_, so it is stopped before cells are
    // counted or cleared.
    CancelCreation();
    progress = 3;
    if (!DataSource()) {
      Logger::Error("Failed to recreate cells, data source is null", Logger::LocalAndRemote);
    } else {
      UpdatePage();
      if (startAtTop_ || ItemsLeft() == 0) ToFirstItem();
      // If the source has shrunk, the cells may start too far down. When 10 cells start after 25
      // of 30 items, only 5 items are left for them, so they move back until at least 10 are left
      // or MoveOn can go no further.
      while (ItemsLeft() < CellCount() && MoveOn(-1)) {
      }
      built_ = true;
      const int wanted = CellsWanted();
      // With an equal number the cells are refilled in place instead of being released. If no
      // items are wanted there is nothing to clear, so forceClearOldCells makes no difference.
      if (wanted == CellCount() && (wanted == 0 || !forceClearOldCells)) {
        progress = 6;
        ReconfigureAllCells();
      } else {
        progress = 8;
        userDraggedAwayFromBottom_ = false;
        ClearCells();
        if (ActiveAndEnabled() && allowAsynchronousCellLoading_ && !requiresSynchronousCellCreation) {
          progress = 9;
          creation_ = Run(MakeCellsOverFrames(std::move(onDone)));
          // The routine now owns onDone and calls it at its end, so the call below must not be
          // reached with the moved-from function.
          return;
        }
        progress = 10;
        MakeCells(true);
        RestoreScrolled();
      }
    }
    if (onDone) onDone();
  } catch (const std::exception& error) {
    Logger::Error("Failed to recreate scrollview cells", Logger::LocalAndRemote,
                  {{"exception", error.what()}, {"progress", std::to_string(progress)}});
  }
}

void ScrollViewContentController::RecreateAllCellsWithCallback(const std::function<void()>& callback) {
  RecreateAllCells();
  if (callback) callback();
}

engine::Routine ScrollViewContentController::MakeCellsOverFrames(std::function<void()> onDone) {
  SetCreating(true);
  while (!MakeCells(false)) co_await engine::NextFrame();
  SetCreating(false);
  RestoreScrolled();
  co_await engine::EndOfFrame();
  co_await engine::EndOfFrame();
  if (onDone) onDone();
}

bool ScrollViewContentController::MakeCells(bool atOnce) {
  const double start = Clock::Seconds();
  int made = 0;
  // The limit is tested after each cell, so even a tiny limit lets a call add one. made counts new
  // cells only: with a limit of 5, 12 cells from the cache followed by 5 new ones make 17 in one
  // frame.
  const auto spent = [&] {
    return useTimeBasedCellCreationLimit_ ? (Clock::Seconds() - start) * 1000 >= timeBasedCellCreationMs_
                                          : made >= cellsLoadedPerFrame_;
  };
  try {
    for (const int wanted = CellsWanted(); CellCount() < wanted;) {
      made += AddCell();
      ShowCell(CellCount() - 1);
      if (!atOnce && spent()) return CellCount() >= wanted;
    }
  } catch (const std::exception& error) {
    Logger::Exception(error, "failed to create cells in CreateCachedCellsAsync", Logger::LocalAndRemote);
  }
  // Also reached after an exception. Returning true then ends the creation with the cells made so
  // far, instead of letting the routine try again in each frame.
  return true;
}

void ScrollViewContentController::SetCreating(bool creating) {
  creating_ = creating;
  if (auto* layout = Content().Get<engine::LayoutGroup>()) layout->SetEnabled(!creating || layoutCellsWhenLoading_);
  ShowSpinner(creating || (explicitlyLoading_ && showLoadingSpinnerWhenLoading_));
}

void ScrollViewContentController::CancelCreation() {
  if (!creating_) return;
  creation_.Stop();
  SetCreating(false);
}

void ScrollViewContentController::ShowSpinner(bool shown) {
  scrollRect_->SetEnabled(!shown);
  if (loadingDisplay_) loadingDisplay_->SetActive(shown);
}

void ScrollViewContentController::SetIsLoading(bool loading) {
  explicitlyLoading_ = loading;
  if (showLoadingSpinnerWhenLoading_) ShowSpinner(IsLoading());
}

engine::Routine ScrollViewContentController::AfterCreation() {
  const auto created = [this] { return !creating_; };
  co_await engine::Until(created);
}

void ScrollViewContentController::OnceCreated(std::function<void()> action) {
  if (!creating_) return action();
  // The lambda captures nothing, because it is gone when OnceCreated returns while the coroutine
  // may still wait. Its parameters move into the coroutine frame and stay valid there.
  const auto later = [](ScrollViewContentController* list, std::function<void()> action) -> engine::Routine {
    co_await list->AfterCreation();
    action();
  };
  Run(later(this, std::move(action)));
}

// --- single cells ---

bool ScrollViewContentController::AddCell() {
  const auto [cell, made] = CellCache().GetCell(cellTemplate_, Content());
  contentCells_.push_back({&cell, dynamic_cast<IScrollViewCellTimeSensitiveContent*>(&cell)});
  cell.controller = this;
  cell.OnCellSelected.Add([this](ScrollViewContentCell& selected) {
    // The position is looked up at the tap, since a cell reused during scrolling can stand for
    // another item than when it was added.
    const auto live = std::ranges::find(contentCells_, &selected, [](const LiveCell& live) { return live.cell.Get(); });
    if (auto* source = DataSource())
      source->CellSelected(selected, IndexAt(static_cast<int>(live - contentCells_.begin())));
  });
  return made;
}

void ScrollViewContentController::ShowCell(int position) {
  const auto& cell = contentCells_[static_cast<std::size_t>(position)].cell;
  if (!cell) return;
  const bool hasItem = position < ItemsLeft();
  cell->Object().SetName(ClassName(typeid(*cell)) + "-" + std::to_string(passedItems_ + position));
  cell->Object().SetActive(hasItem);
  // An error in the source spoils only this cell; loops over the cells go on with the next.
  try {
    if (hasItem) DataSource()->ConfigureCellForIndex(*cell, IndexAt(position));
  } catch (const std::exception& error) {
    Logger::Exception(error, "failed to configure cells in CreateCachedCellsAsync", Logger::LocalAndRemote);
  }
}

void ScrollViewContentController::Release(ScrollViewContentCell* cell) {
  if (!cell) return;
  if (retainCellsInCache_)
    CellCache().ReturnCell(cellTemplate_, *cell);
  else
    cell->Object().Destroy();
}

void ScrollViewContentController::ClearCells() {
  // contentCells_ is emptied before the first release, so code that runs during a release finds no
  // half-released list.
  for (const LiveCell& live : std::exchange(contentCells_, {})) Release(live.cell.Get());
}

void ScrollViewContentController::ReconfigureAllCells() {
  if (creating_ || !DataSource()) return;
  for (int position = 0; position < CellCount(); ++position) ShowCell(position);
}

void ScrollViewContentController::RefreshCell(int index) {
  // With 20 cells per page, page 2 starts at item 40. If 10 more items are passed, index 57 is at
  // position 7, while index 45 gives -5 and is ignored.
  const int position = index - FirstItem() - passedItems_;
  if (position >= 0 && position < CellCount()) ShowCell(position);
}

void ScrollViewContentController::AppendCells(int cellsToAppend, bool skipReconfigureAll) {
  if (creating_ || !DataSource()) return;
  if (CellsMoveOn()) cellsToAppend = std::min(cellsToAppend, CellPageSize() - CellCount());
  // All or none: with 30 items left and 28 cells, a request for 3 adds nothing.
  if (ItemsLeft() >= CellCount() + cellsToAppend)
    for (int i = 0; i < cellsToAppend; ++i) {
      AddCell();
      if (skipReconfigureAll) ShowCell(CellCount() - 1);
    }
  if (!skipReconfigureAll) ReconfigureAllCells();
}

void ScrollViewContentController::RemoveCells(int cellsToRemove) {
  if (creating_) return;
  if (cellsToRemove > CellCount())
    throw ArgumentError("Cannot remove " + std::to_string(cellsToRemove) + " of " + std::to_string(CellCount()) +
                        " cells");
  // Cells go from the end, whichever items were removed. Refilling gives the remaining cells their
  // new items, so the source must have changed before this call.
  for (int i = 0; i < cellsToRemove; ++i) {
    Release(contentCells_.back().cell.Get());
    contentCells_.pop_back();
  }
  ReconfigureAllCells();
}

void ScrollViewContentController::SelectCell(int index) {
  OnceCreated([this, index] {
    const int position = PositionOf(index);
    if (position < 0) return;
    if (const auto cell = contentCells_[static_cast<std::size_t>(position)].cell) cell->OnContentCellSelected();
  });
}

void ScrollViewContentController::PrecacheCells(int count) {
  if (retainCellsInCache_) CellCache().PrecacheCells(cellTemplate_, count, count);
}

}  // namespace corvane
