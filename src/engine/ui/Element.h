#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Layout.h"

namespace engine {

/// What an object lends to all beneath it, from the canvas down.
struct Surroundings {
  float opacity = 1;
  bool taps = true;          ///< whether pointers are met here at all
  bool interactable = true;  ///< whether controls react
  Rect clip;                 ///< in pixels from the top left
};

/// Base of all that takes part in the layout, the picture or the taps of a canvas.
class Element : public Component {
 public:
  Element* AsElement() final { return this; }

  /// What this component asks for its object; false when it has no say. A width of 0 comes with the horizontal axis.
  virtual bool GetWish(Axis, float /*width*/, Wish&) const { return false; }
  /// True when it placed the object's children itself, with `Layout::Put`.
  virtual bool ArrangeChildren(Vec2 /*size*/) { return false; }
  /// Changes what holds for the object and all beneath it. `pixels` is the object's own box on the display.
  virtual void Enter(Surroundings&, Rect /*pixels*/) const {}

 protected:
  /// Another size may be wanted; the picture changes too.
  void SizeChanged();
  /// Only the picture changes.
  static void LookChanged();
};

}  // namespace engine
