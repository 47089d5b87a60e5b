#pragma once

#include "engine/Geometry.h"
#include "engine/scene/Ref.h"

namespace engine {

class Component;
class SceneObject;

/// An event of a finger or the mouse.
struct PointerEvent {
  int pointer = 0;        ///< 0 is the mouse or the first finger
  Vec2 pixels;            ///< from the lower left corner of the display
  Vec2 position;          ///< in canvas units
  Vec2 delta;             ///< since the last event, in canvas units
  Vec2 pressed;           ///< where the press started, in canvas units
  Vec2 scroll;            ///< of the mouse wheel, in notches; positive is up
  Ref<SceneObject> over;  ///< foremost object under the pointer
  /// For releases: the press does not count, because it became a drag or the system interrupted it.
  bool cancelled = false;
};

// Base classes for components that handle pointers. An event goes to the nearest object, from the touched one upward,
// that has an enabled listener of its type, and to all of its listeners. Objects with listeners receive pointers even
// if they draw nothing.

class PressListener {
 public:
  virtual ~PressListener() = default;
  virtual void OnPointerDown(const PointerEvent&) {}
  virtual void OnPointerUp(const PointerEvent&) {}  ///< follows every OnPointerDown, wherever the pointer is
};

/// Called after a press and release on the same object without a drag.
class ClickListener {
 public:
  virtual ~ClickListener() = default;
  virtual void OnPointerClick(const PointerEvent&) = 0;
};

/// Called for all objects from the touched one upward.
class HoverListener {
 public:
  virtual ~HoverListener() = default;
  virtual void OnPointerEnter(const PointerEvent&) {}
  virtual void OnPointerExit(const PointerEvent&) {}
};

/// A drag starts when the pointer has moved further than a trembling finger. Only the latest finger drags an object.
class DragListener {
 public:
  virtual ~DragListener() = default;
  /// If false, a drag in this direction goes to the next listener above.
  virtual bool TakesDrag(Vec2 /*way*/) const { return true; }
  virtual void OnDragPossible(const PointerEvent&) {}  ///< called when a pointer goes down
  virtual void OnDragBegin(const PointerEvent&) {}
  virtual void OnDrag(const PointerEvent&) {}
  virtual void OnDragEnd(const PointerEvent&) {}
};

class WheelListener {
 public:
  virtual ~WheelListener() = default;
  virtual void OnWheel(const PointerEvent&) = 0;
};

/// A tapped object has the focus and receives keys until another object is tapped.
class FocusListener {
 public:
  virtual ~FocusListener() = default;
  virtual void OnFocus() {}
  virtual void OnFocusLost() {}
};

bool HearsPointers(Component& component);
bool IsPointerListener(Component& component);

}  // namespace engine
