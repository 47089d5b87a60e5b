/*
 * Places the children of an object in rows, columns or grids, and tells parents how much room that
 * takes. GetWish adds up the children's wishes on the way up. On the way down, ArrangeChildren
 * passes the final size to PlaceAll, which hands a rectangle to Layout::Put for each child. Both
 * directions use the same list from OwnChildren and the same helpers, Lengths and Across for lines
 * and ColumnsIn for grids, so a change to one of these affects the wished size as well as the
 * placement. Rectangles start at the lower left corner, so columns and grids are filled downwards
 * from their upper edge.
 */
#include "engine/ui/LayoutGroup.h"

#include <numeric>

#include "engine/Binding.h"

namespace engine {

void LayoutGroup::Bind(Binding& bind) {
  padding_.Bind(bind);
  bind.Value("spacing", spacing_, spacing_);
  bind.Value("align", align_, align_, HorizontalAlignNames);
  bind.Value("verticalAlign", verticalAlign_, verticalAlign_, VerticalAlignNames);
  SizeChanged();
}

void LayoutGroup::SetPadding(Padding padding) {
  if (std::exchange(padding_, padding) != padding) SizeChanged();
}

void LayoutGroup::SetSpacing(Vec2 spacing) {
  if (std::exchange(spacing_, spacing) != spacing) SizeChanged();
}

// Reports a change even if both values stay the same, unlike the setters above.
void LayoutGroup::SetAlign(HorizontalAlign horizontal, VerticalAlign vertical) {
  align_ = horizontal;
  verticalAlign_ = vertical;
  SizeChanged();
}

// Leaves out inactive children and those with an element that ignores groups, even if that element
// is disabled. The order of the children is the order of placement.
std::vector<const SceneObject*> LayoutGroup::OwnChildren() const {
  std::vector<const SceneObject*> own;
  for (const auto& child : Layout::ChildrenOf(Object())) {
    bool ignored = !child->ActiveSelf();
    for (const auto& component : Layout::ComponentsOf(*child))
      if (const Element* element = component->AsElement()) ignored |= element->IgnoresGroups();
    if (!ignored) own.push_back(child.get());
  }
  return own;
}

// Layout::Arrange has just cleared the placed flag of every child. A disabled group therefore puts
// its children back where they are, otherwise their own Place would move them. Children with an
// empty rectangle are left to their Place.
void LayoutGroup::ArrangeChildren(Vec2 size) {
  const std::vector<const SceneObject*> children = OwnChildren();
  if (Enabled()) return PlaceAll(children, size);
  for (const SceneObject* child : children) {
    const Rect where = Layout::Where(*child);
    if (!where.IsEmpty()) Layout::Put(*child, where);
  }
}

// Side 0 starts at the left or lower edge, 1 is centered and 2 ends at the far edge: room 100 and
// length 40 give 0, 30 or 60. The vertical value is reversed because y points up. A part longer
// than the room gets a negative start, so when centered it sticks out equally at both ends.
float LayoutGroup::Aligned(Axis axis, float room, float length) const {
  const int side = axis == Axis::Horizontal ? static_cast<int>(align_) : 2 - static_cast<int>(verticalAlign_);
  return (room - length) * static_cast<float>(side) / 2;
}

// --- rows and columns ---

void LineLayout::Bind(Binding& bind) {
  LayoutGroup::Bind(bind);
  bind.Value("expandAlong", expandAlong_, expandAlong_);
  bind.Value("expandAcross", expandAcross_, expandAcross_);
}

void LineLayout::SetExpand(bool along, bool across) {
  expandAlong_ = along;
  expandAcross_ = across;
  SizeChanged();
}

bool LineLayout::GetWish(Axis axis, float width, Wish& wish) const {
  const std::vector<const SceneObject*> children = OwnChildren();
  const bool horizontal = axis == Axis::Horizontal;
  // Used for heights only, since the horizontal wish does not depend on a width. The zero height
  // is never read, because Lengths is called here only for rows.
  const Vec2 inner{width - padding_.left - padding_.right, 0};
  // The height of a child in a row depends on the width it will get, so the widths are distributed
  // first, just as PlaceAll does it.
  const std::vector<float> lengths =
      !horizontal && line_ == Axis::Horizontal ? Lengths(children, inner) : std::vector<float>{};
  for (std::size_t i = 0; i < children.size(); ++i) {
    const SceneObject& child = *children[i];
    const Wish& own = horizontal
                          ? Layout::WishedWidth(child)
                          : Layout::WishedHeight(child, lengths.empty() ? Across(child, inner.x, 0) : lengths[i]);
    // Sizes add up along the line, while across it the largest child decides. Three children of 50
    // with spacing 10 and padding of 5 on both sides want 150 + 20 + 10 = 180.
    if (axis == line_) {
      wish.minimum += own.minimum;
      wish.preferred += own.preferred;
      wish.flexible += own.flexible;
    } else {
      // With expandAcross_, a child without a wish of its own is stretched or squeezed to the
      // room, so the size of its Place must not hold the group open.
      if (!expandAcross_ || !own.byPlace) wish.minimum = std::max(wish.minimum, own.minimum);
      wish.preferred = std::max(wish.preferred, own.preferred);
      wish.flexible = std::max(wish.flexible, own.flexible);
    }
  }
  float edges = horizontal ? padding_.left + padding_.right : padding_.top + padding_.bottom;
  if (axis == line_ && !children.empty())
    edges += static_cast<float>(children.size() - 1) * (horizontal ? spacing_.x : spacing_.y);
  wish.minimum += edges;
  wish.preferred += edges;
  return true;
}

/// Returns the size of each child along the line. Columns need `inner.x`, because heights depend on it.
std::vector<float> LineLayout::Lengths(const std::vector<const SceneObject*>& children, Vec2 inner) const {
  const bool row = line_ == Axis::Horizontal;
  std::vector<Wish> wishes;
  Wish sum;
  for (const SceneObject* child : children) {
    // This is a copy, because the flexible share is changed below and the cached wish must stay as
    // it is.
    Wish wish = row ? Layout::WishedWidth(*child) : Layout::WishedHeight(*child, Across(*child, inner.x, 0));
    // Children with a larger share keep it, so they still grow faster than the others.
    if (expandAlong_) wish.flexible = std::max(wish.flexible, 1.0f);
    wishes.push_back(wish);
    sum.minimum += wish.minimum;
    sum.preferred += wish.preferred;
    sum.flexible += wish.flexible;
  }
  const float gaps = children.empty() ? 0 : static_cast<float>(children.size() - 1) * (row ? spacing_.x : spacing_.y);
  // Minimums of 50 and 100 with preferred sizes of 100 and 200 in a room of 225 give a shrink of
  // 75 / 150 = 0.5, hence 75 and 150. Below a room of 150 both keep their minimum and the line
  // overflows.
  const float room = (row ? inner.x : inner.y) - gaps;
  // With too little room all children shrink evenly down to their minimum. Otherwise flexible ones share the rest.
  const float shrink =
      sum.preferred > sum.minimum ? std::clamp((room - sum.minimum) / (sum.preferred - sum.minimum), 0.0f, 1.0f) : 1.0f;
  // If the room is 400 in the same example, 100 remain. Flexible shares of 1 and 3 receive 25 and
  // 75 of it. Without any share the rest stays empty and is left to the alignment.
  const float share = sum.flexible > 0 ? std::max(0.0f, room - sum.preferred) / sum.flexible : 0;
  std::vector<float> lengths;
  for (const Wish& wish : wishes) lengths.push_back(Lerp(wish.minimum, wish.preferred, shrink) + share * wish.flexible);
  return lengths;
}

/// Returns the size of a child across the line.
float LineLayout::Across(const SceneObject& child, float room, float width) const {
  // The width counts only in rows, where it is the child's length along the line.
  const Wish& wish = line_ == Axis::Horizontal ? Layout::WishedHeight(child, width) : Layout::WishedWidth(child);
  if (expandAcross_ && wish.byPlace) return room;
  if (expandAcross_ || wish.flexible > 0) return std::max(room, wish.minimum);
  // The minimum wins over the room: with minimum 60 and preferred 80, a room of 50 gives 60, 70
  // gives 70 and 100 gives 80.
  return std::max(std::min(wish.preferred, room), wish.minimum);
}

void LineLayout::PlaceAll(const std::vector<const SceneObject*>& children, Vec2 size) const {
  const Vec2 inner{size.x - padding_.left - padding_.right, size.y - padding_.top - padding_.bottom};
  const std::vector<float> lengths = Lengths(children, inner);
  const bool row = line_ == Axis::Horizontal;
  const float spacing = row ? spacing_.x : spacing_.y;
  // The maximum keeps the unsigned subtraction from wrapping around when there are no children.
  const float total = std::accumulate(lengths.begin(), lengths.end(), 0.0f) +
                      spacing * static_cast<float>(std::max<std::size_t>(lengths.size(), 1) - 1);

  // Rows start at the left edge of the aligned block and columns at its upper edge.
  float at =
      row ? padding_.left + Aligned(line_, inner.x, total) : padding_.bottom + Aligned(line_, inner.y, total) + total;
  for (std::size_t i = 0; i < children.size(); ++i) {
    if (row) {
      const float height = Across(*children[i], inner.y, lengths[i]);
      Layout::Put(*children[i], {at, padding_.bottom + Aligned(Axis::Vertical, inner.y, height), lengths[i], height});
      at += lengths[i] + spacing;
    } else {
      const float width = Across(*children[i], inner.x, 0);
      // The length is subtracted before Put, which expects the lower edge. Starting at 100,
      // children of 30 and 20 with spacing 10 get their lower edges at 70 and 40.
      at -= lengths[i];
      Layout::Put(*children[i], {padding_.left + Aligned(Axis::Horizontal, inner.x, width), at, width, lengths[i]});
      at -= spacing;
    }
  }
}

// --- grids ---

void GridLayout::Bind(Binding& bind) {
  LayoutGroup::Bind(bind);
  bind.Value("cellSize", cellSize_, cellSize_);
  bind.Value("columns", columns_, columns_);
}

void GridLayout::SetCellSize(Vec2 size) {
  if (std::exchange(cellSize_, size) != size) SizeChanged();
}

void GridLayout::SetColumns(std::int32_t columns) {
  if (std::exchange(columns_, columns) != columns) SizeChanged();
}

std::size_t GridLayout::ColumnsIn(float width) const {
  if (columns_ > 0) return static_cast<std::size_t>(columns_);
  // One spacing is added because n cells have only n - 1 gaps: width 320 with cells of 100 and
  // spacing 10 gives 330.01 / 110, so 3 columns. The small extra keeps rounding errors from losing
  // a column that fits exactly.
  const float room = width - padding_.left - padding_.right + spacing_.x + 0.01f, each = cellSize_.x + spacing_.x;
  // The result is at least 1, since callers divide by it.
  return each > 0 ? static_cast<std::size_t>(std::clamp(room / each, 1.0f, 10000.0f)) : 1;
}

bool GridLayout::GetWish(Axis axis, float width, Wish& wish) const {
  const std::size_t count = OwnChildren().size();
  const auto length = [&](std::size_t cells, float each, float spacing) {
    return cells ? static_cast<float>(cells) * (each + spacing) - spacing : 0;
  };
  if (axis == Axis::Horizontal) {
    const float edges = padding_.left + padding_.right;
    // Without a fixed number the grid prefers a single row of all children, but is content with
    // one column. With a fixed number it asks for all columns, even if there are fewer children.
    const std::size_t most = columns_ > 0 ? static_cast<std::size_t>(columns_) : count;
    wish.minimum = edges + length(columns_ > 0 ? most : 1, cellSize_.x, spacing_.x);
    wish.preferred = edges + length(most, cellSize_.x, spacing_.x);
  } else {
    // Rounds up, so 7 children in 3 columns take 3 rows.
    const std::size_t columns = ColumnsIn(width), rows = (count + columns - 1) / columns;
    wish.minimum = wish.preferred = padding_.top + padding_.bottom + length(rows, cellSize_.y, spacing_.y);
  }
  return true;
}

void GridLayout::PlaceAll(const std::vector<const SceneObject*>& children, Vec2 size) const {
  const std::size_t columns = ColumnsIn(size.x), rows = (children.size() + columns - 1) / columns;
  // A single row that is not full is aligned by the cells it really has.
  const std::size_t across = std::min(columns, children.size());
  const Vec2 step = cellSize_ + spacing_;
  const Vec2 grid = step * Vec2{static_cast<float>(across), static_cast<float>(rows)} - spacing_;
  const Vec2 inner{size.x - padding_.left - padding_.right, size.y - padding_.top - padding_.bottom};
  const float left = padding_.left + Aligned(Axis::Horizontal, inner.x, grid.x);
  const float top = padding_.bottom + Aligned(Axis::Vertical, inner.y, grid.y) + grid.y;
  // With 3 columns, child 4 lands in column 1 of row 1, both counted from 0. The cell height is
  // subtracted to get from the upper to the lower edge.
  for (std::size_t i = 0; i < children.size(); ++i)
    Layout::Put(*children[i], {left + static_cast<float>(i % columns) * step.x,
                               top - static_cast<float>(i / columns) * step.y - cellSize_.y, cellSize_.x, cellSize_.y});
}

}  // namespace engine
