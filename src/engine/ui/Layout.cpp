#include "engine/ui/Layout.h"

#include "engine/scene/SceneObject.h"

namespace engine {

// Places by anchors alone, until the elements bring the whole of it.

void Layout::MarkChanged(const SceneObject&) {}
void Layout::MarkMoved(const SceneObject&) {}

void Layout::Ensure(const SceneObject& object) {
  if (object.Parent()) Ensure(*object.Parent());
  PutByPlace(object, object.Parent() ? Where(*object.Parent()).Size() : Vec2{});
}

void Layout::PutByPlace(const SceneObject& child, Vec2 room) {
  const Place& place = child.place_;
  const Vec2 span = (place.anchorMax - place.anchorMin) * room;
  const Vec2 size = span + place.size;
  const Vec2 corner = place.anchorMin * room + span * place.pivot + place.position - size * place.pivot;
  Put(child, {corner.x, corner.y, size.x, size.y});
}

void Layout::Put(const SceneObject& child, Rect where) { child.layout_.where = where; }
const Rect& Layout::Where(const SceneObject& object) { return object.layout_.where; }

Rect Layout::CanvasRect(const SceneObject& object) {
  const Rect& where = Where(object);
  Rect rect{0, 0, where.width, where.height};
  for (const SceneObject* at = &object; at->parent_; at = at->parent_) {
    const Vec2 pivot = Where(*at).Size() * at->place_.pivot, scale = at->place_.scale;
    rect = {Where(*at).x + pivot.x + (rect.x - pivot.x) * scale.x,
            Where(*at).y + pivot.y + (rect.y - pivot.y) * scale.y, rect.width * scale.x, rect.height * scale.y};
  }
  return rect;
}

}  // namespace engine
