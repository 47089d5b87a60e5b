/*
 * Stores and restores the scrolled position, keeps a list at its bottom if wanted, and scrolls to
 * items at once or over several frames. Targets go through PositionOf, which may move cells to
 * reach an item, and DistanceTo then measures where that cell lies. A position is therefore only
 * valid until cells move again. The animations are routines that disable the view through
 * HeldView, whose destructor gives control back at every exit.
 */
#include "engine/Templates.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/Mask.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Tween.h"
#include "foundation/Logger.h"
#include "ui/lists/ScrollViewContentController.h"

// Scrolling of lists.

namespace corvane {

using engine::ScrollView;
using engine::Vec2;

namespace {

/// Prevents the player from scrolling during an animation.
class HeldView {
 public:
  // Keeps the earlier state because holds are nested: Slide runs inside Enter, and when it ends
  // the view must stay disabled until Enter is done.
  explicit HeldView(ScrollView& view) : view_(&view), wasEnabled_(view.Enabled()) { view.SetEnabled(false); }
  ~HeldView() {
    if (view_) view_->SetEnabled(wasEnabled_);
  }
  HeldView(const HeldView&) = delete;

 private:
  engine::Ref<ScrollView> view_;
  bool wasEnabled_;
};

/// Enlarges a new cell to its full height and fades it in.
class GrowingCell {
 public:
  explicit GrowingCell(engine::SceneObject& cell)
      : cell_(&cell),
        mask_(&cell.Add<engine::Mask>()),
        layout_(&cell.GetOrAdd<engine::LayoutElement>()),
        minimum_(layout_->Minimum()),
        preferred_(layout_->Preferred()),
        height_(cell.Size().y),
        cover_(&engine::Templates::Build("BlankOverlay", &cell)) {
    cover_->SetActive(true);
  }
  // Also undoes everything if the routine ends early. If the cell itself is gone, nothing is left
  // to restore.
  ~GrowingCell() {
    if (!cell_) return;
    layout_->SetMinimum(minimum_);
    layout_->SetPreferred(preferred_);
    cell_->Remove(*mask_);
    cover_->Destroy();
  }
  GrowingCell(const GrowingCell&) = delete;

  void Show(float part) {
    constexpr engine::Color dark{0, 0, 0, 128}, light{255, 255, 255, 64}, clear{0, 0, 0, 0};
    layout_->SetMinimum({minimum_.x, part * height_});
    layout_->SetPreferred({preferred_.x, part * height_});
    // The fade is faster than the growth: its factor reaches 1 at 0.8 of the full height.
    if (auto* cover = cover_->Get<engine::Image>()) cover->SetColor(engine::Lerp(dark, light, clear, 1.25f * part));
  }

 private:
  engine::Ref<engine::SceneObject> cell_;
  engine::Ref<engine::Mask> mask_;
  // Must be declared before the sizes, because their initialisers read it.
  engine::Ref<engine::LayoutElement> layout_;
  Vec2 minimum_, preferred_;
  float height_;
  engine::Ref<engine::SceneObject> cover_;
};

}  // namespace

// --- stored position ---

void ScrollViewContentController::RememberScrolled() {
  const float below = scrollRect_->Hidden().y - scrollRect_->Scrolled().y;
  // While dragging, the player counts as having left the bottom beyond 30 units or a tenth of the
  // content, whichever is less: 20 units for a height of 200, 30 for 1000.
  if (scrollRect_->Dragging())
    userDraggedAwayFromBottom_ = below > std::min(30.0f, 0.1f * Content().Size().y);
  else if (!creating_)
    scrolled_ = scrollRect_->Scrolled();
  // Waits until the list is at rest, so that it doesn't work against a drag or a list still
  // rolling.
  if (snapToBottom_ && !userDraggedAwayFromBottom_ && !scrollRect_->Dragging() && scrollRect_->Velocity() == Vec2{} &&
      below > 0) {
    // The last items may have no cells yet; without this, the bottom of the content would not be
    // the end of the list.
    if (CellsMoveOn()) PositionOf(passedItems_ + ItemsLeft() - 1);
    scrollRect_->SetNormalizedPosition({0, 0});
  }
}

void ScrollViewContentController::RestoreScrolled() {
  if (snapToBottom_) return;
  if (startAtTop_)
    scrollRect_->ScrollTo({});
  else if (scrolled_ != Vec2{})
    scrollRect_->ScrollTo(std::exchange(scrolled_, {}));
}

// --- scrolling to an item ---

Vec2 ScrollViewContentController::DistanceTo(int position) const {
  const auto cornerOf = [this](int at) {
    const engine::Rect& where = engine::Layout::Where(contentCells_.at(static_cast<std::size_t>(at)).cell->Object());
    return Vec2{where.x, where.Top()};
  };
  // The corners are only right after the layout has placed new or moved cells.
  engine::Layout::Ensure(Content());
  const Vec2 first = cornerOf(0), own = cornerOf(position);
  // Top() grows upwards and the scrolled distance downwards, hence the reversed y. Tops of 900 and
  // 700 with 200 of room above give 400. Without the room, passed items would be left out.
  return {own.x - first.x, first.y - own.y + roomAbove_};
}

void ScrollViewContentController::ScrollToIndex(int index) {
  OnceCreated([this, index] {
    const int position = PositionOf(index);
    if (position < 0 && index == 0) return;  // the list is empty
    if (position < 0)
      return Logger::Warning("ScrollToIndex called with out of range parameter: " + std::to_string(index));
    if (!scrollRect_->Horizontal() && !scrollRect_->Vertical())
      return Logger::Error("ScrollToIndex not supported for unknown layout type", Logger::LocalAndRemote);
    Vec2 distance = DistanceTo(position);
    // In a grid, divide the distance by the rows, so that the last ones need no space below.
    if (scrollRect_->Vertical() && Content().Get<engine::GridLayout>()) {
      // With 3 columns and 20 cells from the start, the last row is 19 / 3 = 6. Index 10 is in row
      // 3 and scrolls half of the hidden height; the last row scrolls all of it.
      const int lastRow = (passedItems_ + CellCount() - 1) / Columns(), row = index / Columns();
      distance.y = scrollRect_->Hidden().y * static_cast<float>(row) / static_cast<float>(std::max(lastRow, 1));
    }
    scrollRect_->ScrollTo(distance);
  });
}

int ScrollViewContentController::FirstShownIndex() const {
  const Vec2 scrolled = scrollRect_->Scrolled();
  int position = 0;
  for (; position < CellCount() - 1; ++position) {
    // A cell with no more than 1 unit still visible counts as scrolled away. If none qualifies,
    // the last cell is taken.
    const Vec2 end = DistanceTo(position) + contentCells_[static_cast<std::size_t>(position)].cell->Object().Size();
    if (scrollRect_->Vertical() ? end.y > scrolled.y + 1 : end.x > scrolled.x + 1) break;
  }
  // Counts from the start of the whole list, whereas PositionOf expects an index within the page.
  return FirstItem() + passedItems_ + position;
}

void ScrollViewContentController::ScrollToCell(const engine::SceneObject* cell) {
  if (cell && cell->Get<ScrollViewContentCell>()) ScrollToIndex(passedItems_ + static_cast<int>(cell->SiblingIndex()));
}

engine::RoutineHandle ScrollViewContentController::ScrollToIndexIE(int index, int frames) {
  // Two scrolling routines would pull the content to different goals, so the earlier one is
  // stopped.
  scrolling_.Stop();
  return scrolling_ = Run(Slide(index, frames));
}

engine::RoutineHandle ScrollViewContentController::ScrollToIndexWithTransition(int index, int framesScroll,
                                                                               int framesTransition) {
  scrolling_.Stop();
  return scrolling_ = Run(Enter(index, framesScroll, framesTransition));
}

engine::RoutineHandle ScrollViewContentController::Transition(int index, int framesToTransition) {
  return Run(Grow(index, framesToTransition));
}

engine::Routine ScrollViewContentController::Slide(int index, int frames) {
  if (creating_) co_await AfterCreation();
  const int position = PositionOf(index);
  if (position < 0) co_return;

  const HeldView held(*scrollRect_);
  engine::SceneObject& content = Content();
  const Vec2 start = scrollRect_->Scrolled(), hidden = scrollRect_->Hidden(), wanted = DistanceTo(position);
  // Limited to the hidden part, so the content never slides past its end: a target at 900 with 700
  // hidden, starting from 200, moves 500. An axis that doesn't scroll stays still.
  const Vec2 way{scrollRect_->Horizontal() ? std::min(wanted.x, hidden.x) - start.x : 0,
                 scrollRect_->Vertical() ? std::min(wanted.y, hidden.y) - start.y : 0};
  // Scrolling right moves the content to the left, and scrolling down moves it up.
  const Vec2 goal = content.GetPlace().position + Vec2{-way.x, way.y};
  const float step = 1 / static_cast<float>(std::max(frames, 1));
  for (float t = 0; t <= 1; t += step) {
    const Vec2 at = content.GetPlace().position, left = goal - at;
    if (left.x * left.x + left.y * left.y < 5) break;
    // Starts from the current position each time, so t is a share of what is left. With 10 frames,
    // 100 units shrink to 90, then to 72, and so on, and the loop usually ends early.
    content.SetPosition(engine::Lerp(at, goal, t));
    co_await engine::NextFrame();
  }
  // Covers the small rest at which the loop stops.
  content.SetPosition(goal);
}

engine::Routine ScrollViewContentController::Enter(int index, int framesScroll, int framesTransition) {
  if (creating_) co_await AfterCreation();
  // Held across both parts, so the player can't scroll between the slide and the growth.
  const HeldView held(*scrollRect_);
  co_await Slide(index, framesScroll);
  // Looked up after the slide, which may have moved cells.
  const int position = PositionOf(index);
  if (position < 0) co_return;
  co_await Grow(index, framesTransition);
  for (engine::Component* component : contentCells_.at(static_cast<std::size_t>(position)).cell->Object().Components())
    if (auto* animation = dynamic_cast<engine::TweenAnimation*>(component)) animation->GetTween().Restart();
}

engine::Routine ScrollViewContentController::Grow(int index, int frames) {
  const int position = PositionOf(index);
  if (frames < 1 || position < 0) co_return;
  const HeldView held(*scrollRect_);
  GrowingCell cell(contentCells_.at(static_cast<std::size_t>(position)).cell->Object());
  // Runs one step more than `frames`, so that both 0 and the full height are shown. 10 frames give
  // 11 steps.
  for (int i = 0; i <= frames; ++i) {
    cell.Show(static_cast<float>(i) / static_cast<float>(frames));
    co_await engine::NextFrame();
  }
}

}  // namespace corvane
