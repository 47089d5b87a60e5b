#pragma once

#include <memory>
#include <vector>

#include "engine/Geometry.h"
#include "engine/ui/LayoutNotes.h"

namespace engine {

class Component;
class SceneObject;

/// Calculates sizes and positions on a canvas once per frame, only where something changed, and earlier if code reads a
/// size. Wishes are collected from children to parents, positions are assigned from parents to children.
class Layout {
 public:
  /// Called by the scene when place, parent, children, components or active flag of an object change, and by elements
  /// that want another size. Repeated calls are cheap.
  static void MarkChanged(const SceneObject& object);
  /// For changes that affect the sizes of everything below the object, such as a new scale for texts.
  static void MarkTreeChanged(const SceneObject& object);
  /// For changes of position, scale and rotation, which do not affect sizes.
  static void MarkMoved(const SceneObject& object);
  /// Completes the layout of the object's whole tree.
  static void Ensure(const SceneObject& object);

  /// In canvas units from the lower left corner. For rotated objects it is the bounding box.
  static Rect CanvasRect(const SceneObject& object);

  /// Returns the size that the object's components want, or that of its Place. Heights depend on a width, because texts
  /// wrap.
  static const Wish& WishedWidth(const SceneObject& object);
  static const Wish& WishedHeight(const SceneObject& object, float width);
  static Vec2 PreferredSize(const SceneObject& object);

  /// For layout groups: places a child in the parent, in units from the lower left corner. Replaces its own Place.
  static void Put(const SceneObject& child, Rect where);
  /// Returns the rectangle of the object in its parent. The layout must be complete.
  static const Rect& Where(const SceneObject& object);
  static bool PlacedByGroup(const SceneObject& object);

  // Avoids the copy of `Children`. Only for loops that change nothing.
  static const std::vector<std::unique_ptr<SceneObject>>& ChildrenOf(const SceneObject& object);
  static const std::vector<std::unique_ptr<Component>>& ComponentsOf(const SceneObject& object);

 private:
  static void Arrange(const SceneObject& object);
  static void PutByPlace(const SceneObject& child, Vec2 room);
  static Wish Ask(const SceneObject& object, Axis axis, float width);
};

}  // namespace engine
