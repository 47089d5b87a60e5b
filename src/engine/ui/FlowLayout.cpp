/*
 * Places children in rows from left to right and starts a new row when the width is used up. Flow
 * does the work for both the wished height and the final placement, so the two agree. Its
 * rectangles count from the upper left corner inside the padding, with y negative downwards.
 */
#include "engine/ui/FlowLayout.h"

namespace engine {

std::vector<Rect> FlowLayout::Flow(const std::vector<const SceneObject*>& children, float width) const {
  std::vector<Rect> places;
  std::size_t rowStart = 0;
  float x = 0, top = 0, rowHeight = 0;
  const auto endRow = [&] {
    // `x` includes the gap after the last child, which must not count for the alignment.
    const float before = Aligned(Axis::Horizontal, width, x - spacing_.x);
    for (; rowStart < places.size(); ++rowStart) {
      Rect& place = places[rowStart];
      place.x += before;
      place.y = top - rowHeight + Aligned(Axis::Vertical, rowHeight, place.height);
    }
    top -= rowHeight + spacing_.y;
    x = rowHeight = 0;
  };
  for (const SceneObject* child : children) {
    const Wish& wish = Layout::WishedWidth(*child);
    const float own = std::max(wish.minimum, std::min(wish.preferred, width));
    const float height = Layout::WishedHeight(*child, own).preferred;
    // The first child of a row stays even if it is too wide. With width 100, spacing 10 and
    // children of 40, 50 and 30, the second ends exactly at 100 and the third wraps.
    if (x > 0 && x + own > width + 0.01f) endRow();
    places.push_back({x, 0, own, height});
    x += own + spacing_.x;
    rowHeight = std::max(rowHeight, height);
  }
  endRow();
  return places;
}

bool FlowLayout::GetWish(Axis axis, float width, Wish& wish) const {
  const std::vector<const SceneObject*> children = OwnChildren();
  if (axis == Axis::Vertical) {
    float low = 0;
    for (const Rect& place : Flow(children, width - padding_.left - padding_.right)) low = std::min(low, place.y);
    // `low` is zero or negative: paddings of 10 and a lowest edge of -50 give 70.
    wish.minimum = wish.preferred = padding_.top + padding_.bottom - low;
    return true;
  }
  for (const SceneObject* child : children) {
    const Wish& own = Layout::WishedWidth(*child);
    // The minimum is the widest child alone, the preferred width is all children in one row.
    wish.minimum = std::max(wish.minimum, own.minimum);
    wish.preferred += own.preferred + (wish.preferred > 0 ? spacing_.x : 0);
  }
  wish.minimum += padding_.left + padding_.right;
  wish.preferred += padding_.left + padding_.right;
  return true;
}

void FlowLayout::PlaceAll(const std::vector<const SceneObject*>& children, Vec2 size) const {
  const std::vector<Rect> places = Flow(children, size.x - padding_.left - padding_.right);
  for (std::size_t i = 0; i < children.size(); ++i)
    Layout::Put(*children[i],
                {padding_.left + places[i].x, size.y - padding_.top + places[i].y, places[i].width, places[i].height});
}

}  // namespace engine
