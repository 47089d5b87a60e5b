#pragma once

#include <memory>
#include <vector>

#include "engine/Geometry.h"
#include "engine/ui/LayoutNotes.h"

namespace engine {

class Component;
class SceneObject;

/// Sizes and places of all that lies on a canvas. Wishes go up, places come down, once a frame and only where
/// something changed, or earlier for who reads a size.
class Layout {
 public:
  /// The scene calls this when the place, parent, children, components or active flag of an object changed; an element
  /// when it would like another size. Costs next to nothing the second time.
  static void MarkChanged(const SceneObject& object);
  /// For what changes the sizes that all beneath the object ask for: texts measure other widths at another scale.
  static void MarkTreeChanged(const SceneObject& object);
  /// For what changes no size: position, scale and rotation.
  static void MarkMoved(const SceneObject& object);
  /// Does what is outstanding in the object's whole tree.
  static void Ensure(const SceneObject& object);

  /// In units of the canvas, from its lower left corner; for turned objects the box around them.
  static Rect CanvasRect(const SceneObject& object);

  /// What the object would like to measure, by its components, else by its own Place. A height is asked for a width,
  /// since texts wrap.
  static const Wish& WishedWidth(const SceneObject& object);
  static const Wish& WishedHeight(const SceneObject& object, float width);
  static Vec2 PreferredSize(const SceneObject& object);

  /// For groups: puts a child there, in the parent's units from its lower left corner, whatever its Place says.
  static void Put(const SceneObject& child, Rect where);
  /// Where the object lies in its parent. Of layout that is done.
  static const Rect& Where(const SceneObject& object);
  static bool PlacedByGroup(const SceneObject& object);

  // Without the copies that other loops need: who lays out and paints changes nothing while it looks.
  static const std::vector<std::unique_ptr<SceneObject>>& ChildrenOf(const SceneObject& object);
  static const std::vector<std::unique_ptr<Component>>& ComponentsOf(const SceneObject& object);

 private:
  static void Arrange(const SceneObject& object);
  static void PutByPlace(const SceneObject& child, Vec2 room);
  static Wish Ask(const SceneObject& object, Axis axis, float width);
};

}  // namespace engine
