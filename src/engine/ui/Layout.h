#pragma once

#include "engine/Geometry.h"
#include "engine/ui/LayoutNotes.h"

namespace engine {

class SceneObject;

/// Sizes and places of all that lies on a canvas. Wishes go up, places come down, once a frame and only where
/// something changed, or earlier for who reads a size.
class Layout {
 public:
  /// The scene calls this when the size, anchors, children, components or active flag of an object changed; an element
  /// when it would like another size. Costs next to nothing the second time.
  static void MarkChanged(SceneObject& object);
  /// The same for what changes neither the object's size nor that of others: its position, scale and rotation.
  static void MarkMoved(SceneObject& object);
  /// Does what is outstanding on the object's canvas (or, without one, in its tree). Call before reading a place.
  static void Ensure(const SceneObject& object);

  /// What the object would like to measure, from its components, else from its own Place. A height is asked for a
  /// width, since texts wrap.
  static Wish WishedWidth(const SceneObject& object);
  static Wish WishedHeight(const SceneObject& object, float width);
  static Vec2 PreferredSize(const SceneObject& object);

  /// For groups: puts a child there, in the parent's units from its lower left corner, whatever its Place says.
  static void Put(SceneObject& child, Rect where);

 private:
  static void Arrange(SceneObject& object);
  static void PutByPlace(SceneObject& child, Vec2 parentSize);
};

}  // namespace engine
