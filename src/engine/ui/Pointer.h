#pragma once

#include "engine/Geometry.h"
#include "engine/scene/Ref.h"

namespace engine {

class Component;
class SceneObject;

/// A finger or the mouse, as the elements see it.
struct PointerEvent {
  int pointer = 0;        ///< 0 is the mouse or the first finger
  Vec2 pixels;            ///< from the lower left corner of the display
  Vec2 position;          ///< the same in units of the canvas
  Vec2 delta;             ///< since the last event, in units
  Vec2 pressed;           ///< where it went down, in units
  Vec2 scroll;            ///< of the wheel, in notches; up is positive
  Ref<SceneObject> over;  ///< the foremost object beneath it
  /// On the way up: the press was not one after all, because it became a drag or was taken away by the system.
  bool cancelled = false;
};

// What components add to their bases to hear of pointers. Of each kind, the nearest object from the touched one upward
// that has a listener gets the event, and there every enabled listener. An object with a listener is met by pointers
// even where it paints nothing.

class PressListener {
 public:
  virtual ~PressListener() = default;
  virtual void OnPointerDown(const PointerEvent&) {}
  virtual void OnPointerUp(const PointerEvent&) {}  ///< always follows a down, wherever the pointer is by then
};

/// Down and up on the same object, without a drag between them.
class ClickListener {
 public:
  virtual ~ClickListener() = default;
  virtual void OnPointerClick(const PointerEvent&) = 0;
};

/// Told to every object from the touched one upward.
class HoverListener {
 public:
  virtual ~HoverListener() = default;
  virtual void OnPointerEnter(const PointerEvent&) {}
  virtual void OnPointerExit(const PointerEvent&) {}
};

/// A drag begins once the pointer has left the spot where it went down by more than a finger trembles.
class DragListener {
 public:
  virtual ~DragListener() = default;
  /// False leaves a drag that begins in that direction to the next listener above.
  virtual bool TakesDrag(Vec2 /*way*/) const { return true; }
  virtual void OnDragPossible(const PointerEvent&) {}  ///< a pointer went down there
  virtual void OnDragBegin(const PointerEvent&) {}
  virtual void OnDrag(const PointerEvent&) {}
  virtual void OnDragEnd(const PointerEvent&) {}
};

class WheelListener {
 public:
  virtual ~WheelListener() = default;
  virtual void OnWheel(const PointerEvent&) = 0;
};

/// The object that was last tapped keeps the focus, and with it the keys, until another one is tapped.
class FocusListener {
 public:
  virtual ~FocusListener() = default;
  virtual void OnFocus() {}
  virtual void OnFocusLost() {}
};

bool HearsPointers(Component& component);
bool IsPointerListener(Component& component);

}  // namespace engine
