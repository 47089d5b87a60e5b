/*
 * Keeps the rectangle of each scene object up to date with as little work as possible. The Mark
 * methods only set flags in the objects' LayoutNotes and walk up through the parents, and nothing
 * is calculated until Ensure runs. Ensure goes down from the root: Arrange lets the elements of an
 * object place its children, gives the others the rectangle of their Place, and descends only
 * where a flag is set. Sizes flow the other way, as groups and fitters call WishedWidth and
 * WishedHeight, which ask the components through Ask and cache the answer in the notes.
 */
#include "engine/ui/Layout.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"

namespace engine {

namespace {

bool arranging = false;  // true while children are placed, which may read sizes

// With y pointing up, positive angles turn counterclockwise: {1, 0} turned by 90 degrees becomes
// {0, 1}.
Vec2 Turned(Vec2 v, float degrees) {
  if (degrees == 0) return v;
  const float angle = degrees * 0.017453293f, c = std::cos(angle), s = std::sin(angle);
  return {v.x * c - v.y * s, v.x * s + v.y * c};
}

}  // namespace

const std::vector<std::unique_ptr<SceneObject>>& Layout::ChildrenOf(const SceneObject& object) {
  return object.children_;
}
const std::vector<std::unique_ptr<Component>>& Layout::ComponentsOf(const SceneObject& object) {
  return object.components_;
}
const Rect& Layout::Where(const SceneObject& object) { return object.layout_.where; }
bool Layout::PlacedByGroup(const SceneObject& object) { return object.layout_.placed; }

void Layout::MarkChanged(const SceneObject& object) {
  // Sizes of parents may depend on this one, up to the first that nobody requested. The direct parent is always
  // included, because the object may be new there.
  bool concerned = true;
  object.layout_.arrange = true;
  for (const SceneObject* at = &object; at; at = at->parent_) {
    LayoutNotes& notes = at->layout_;
    // Once sizes no longer matter, the walk only has to announce work below. An object that
    // already has the flag is taken as a sign that those above it were told earlier.
    if (!concerned && notes.arrangeBelow) break;
    if (concerned) {
      // An ancestor with neither size known was not asked since it was last marked, so nothing
      // above it was built on its size and the sizes further up stay valid.
      concerned = at == &object || notes.widthKnown || notes.heightKnown;
      notes.widthKnown = notes.heightKnown = false;
      // A different size of this object can move its siblings too, so the parent has to place all
      // its children again.
      if (at->parent_) at->parent_->layout_.arrange = true;
    }
    notes.arrangeBelow = true;
  }
  Canvas::Repaint();
}

// MarkChanged deals with the ancestors, while the recursion discards the cached sizes of the
// object and everything below it, inactive children included.
void Layout::MarkTreeChanged(const SceneObject& object) {
  const std::function<void(const SceneObject&)> forget = [&](const SceneObject& one) {
    LayoutNotes& notes = one.layout_;
    notes.widthKnown = notes.heightKnown = false;
    notes.arrange = notes.arrangeBelow = true;
    for (const auto& child : one.children_) forget(*child);
  };
  MarkChanged(object);
  forget(object);
}

// Leaves the cached sizes alone, so no component is asked for its wish again because of a mere
// movement. The parent still has to place its children again, because the position is part of
// their rectangles.
void Layout::MarkMoved(const SceneObject& object) {
  if (object.parent_) object.parent_->layout_.arrange = true;
  for (const SceneObject* at = &object; at && !at->layout_.arrangeBelow; at = at->parent_)
    at->layout_.arrangeBelow = true;
  if (object.ActiveInTree()) Canvas::Repaint();  // hidden animations must not cause a new picture
}

void Layout::Ensure(const SceneObject& object) {
  // Elements that read a size while they place children come back here. They get the current state
  // instead of starting a second pass inside the first.
  if (arranging) return;
  const SceneObject* asleep = nullptr;  // first inactive object from the root down; the layout skips it
  const SceneObject* root = &object;
  for (const SceneObject* at = &object; at; root = at, at = at->parent_)
    if (!at->active_) asleep = at;
  if (!root->layout_.arrangeBelow && !asleep) return;

  arranging = true;
  if (root->layout_.arrangeBelow) {
    PutByPlace(*root, {});
    Arrange(*root);
  }
  if (asleep) {
    // Arrange passes over inactive children, so the pass from the root never reaches this object.
    // The path from the topmost inactive object down to it is completed separately, parents first,
    // because each rectangle depends on the size of the parent.
    std::vector<const SceneObject*> path;
    for (const SceneObject* at = &object; at != asleep->parent_; at = at->parent_) path.push_back(at);
    for (auto at = path.rbegin(); at != path.rend(); ++at) {
      if (!(*at)->active_) PutByPlace(**at, (*at)->parent_ ? (*at)->parent_->layout_.where.Size() : Vec2{});
      if ((*at)->layout_.arrangeBelow || (*at)->layout_.arrange) Arrange(**at);
    }
  }
  arranging = false;
}

void Layout::Arrange(const SceneObject& object) {
  LayoutNotes& notes = object.layout_;
  // Both flags are cleared before the work, so that marks set while children are being placed are
  // kept for later.
  notes.arrangeBelow = false;
  if (std::exchange(notes.arrange, false)) {
    // Groups set this flag again through Put. Children that still lack it after all elements had
    // their turn are placed by their own Place.
    for (const auto& child : object.children_) child->layout_.placed = false;
    for (const auto& component : object.components_)
      if (Element* element = component->AsElement()) element->ArrangeChildren(notes.where.Size());
    for (const auto& child : object.children_)
      if (child->active_ && !child->layout_.placed) PutByPlace(*child, notes.where.Size());
  }
  for (const auto& child : object.children_)
    if (child->active_ && (child->layout_.arrange || child->layout_.arrangeBelow)) Arrange(*child);
}

// Rectangles are relative to the parent, so a mere shift leaves everything below valid. Only a new
// size makes the object place its own children again.
void Layout::Put(const SceneObject& child, Rect where) {
  LayoutNotes& notes = child.layout_;
  if (notes.where.Size() != where.Size()) notes.arrange = true;
  notes.where = where;
  notes.placed = true;
}

// Along one axis, with room 200, anchors 0 and 1, size -20, pivot 0.5 and position 0, the span is
// 200, the size 180 and the corner 100 - 90 = 10. The corner is calculated after FitSize, so a
// fitted object grows or shrinks around its pivot.
void Layout::PutByPlace(const SceneObject& child, Vec2 room) {
  const Place& place = child.place_;
  const Vec2 span = (place.anchorMax - place.anchorMin) * room;
  Vec2 size = span + place.size;
  for (const auto& component : child.components_)
    if (const Element* element = component->AsElement(); element && element->Enabled()) element->FitSize(size);
  const Vec2 corner = place.anchorMin * room + span * place.pivot + place.position - size * place.pivot;
  Put(child, {corner.x, corner.y, size.x, size.y});
  // Put has just set this flag, which is reserved for groups.
  child.layout_.placed = false;
}

const Wish& Layout::WishedWidth(const SceneObject& object) {
  LayoutNotes& notes = object.layout_;
  if (!std::exchange(notes.widthKnown, true)) notes.width = Ask(object, Axis::Horizontal, 0);
  return notes.width;
}

// Only the height for the latest width is kept. A call with another width overwrites the Wish that
// an earlier returned reference points to.
const Wish& Layout::WishedHeight(const SceneObject& object, float width) {
  LayoutNotes& notes = object.layout_;
  if (!std::exchange(notes.heightKnown, true) || notes.heightForWidth != width) {
    notes.height = Ask(object, Axis::Vertical, width);
    notes.heightForWidth = width;
  }
  return notes.height;
}

Vec2 Layout::PreferredSize(const SceneObject& object) {
  const float width = WishedWidth(object).preferred;
  return {width, WishedHeight(object, width).preferred};
}

// Works in two passes: the largest values of all wishes are merged first, then elements may
// correct the sum, so a correction does not depend on the order of the components. If no element
// claims a size, the Place supplies it, but a flexible share set by a correction remains.
Wish Layout::Ask(const SceneObject& object, Axis axis, float width) {
  Wish sum;
  bool said = false;
  const auto eachElement = [&](auto ask) {
    for (const auto& component : object.components_)
      if (const Element* element = component->AsElement(); element && element->Enabled()) ask(*element);
  };
  eachElement([&](const Element& element) {
    Wish wish;
    if (!element.GetWish(axis, width, wish)) return;
    said = true;
    sum.minimum = std::max(sum.minimum, wish.minimum);
    sum.preferred = std::max(sum.preferred, wish.preferred);
    sum.flexible = std::max(sum.flexible, wish.flexible);
  });
  eachElement([&](const Element& element) { said |= element.CorrectWish(axis, sum); });
  if (!said) {
    sum.minimum = std::max(0.0f, axis == Axis::Horizontal ? object.place_.size.x : object.place_.size.y);
    sum.byPlace = true;
  }
  // Callers can rely on preferred never being below minimum: 80 and 50 become 80 and 80.
  sum.preferred = std::max(sum.preferred, sum.minimum);
  return sum;
}

// Carries the four corners up parent by parent, scaling and then turning them around each pivot,
// until it reaches the canvas. The bounding box is taken only at the end, since boxing at each
// step would enlarge it with every rotation.
Rect Layout::CanvasRect(const SceneObject& object) {
  const Vec2 size = object.layout_.where.Size();
  Vec2 corners[] = {{0, 0}, {size.x, 0}, {0, size.y}, size};
  for (const SceneObject* at = &object; at->parent_ && !Canvas::On(*at); at = at->parent_) {
    const Rect& where = at->layout_.where;
    const Vec2 pivot = where.Size() * at->place_.pivot;
    for (Vec2& corner : corners)
      corner = Vec2{where.x, where.y} + pivot + Turned((corner - pivot) * at->place_.scale, at->place_.rotation);
  }
  const auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
  const auto [low, high] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
  return {left, low, right - left, high - low};
}

}  // namespace engine
