#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Layout.h"

namespace engine {

class Canvas;
class Graphic;

/// What an object lends to all beneath it, from the canvas down.
struct Surroundings {
  float opacity = 1;
  Color tint{};       ///< multiplied with all colours
  bool grey = false;  ///< the colours lose their hue first; pictures keep theirs
  bool taps = true;   ///< whether pointers are met here at all
  Rect clip{};        ///< in pixels from the top left
};

/// Base of all that takes part in the layout, the picture or the taps of a canvas.
class Element : public Component {
 public:
  Element* AsElement() final { return this; }

  /// What this component asks for its object; false when it has no say. Heights are asked for a width.
  virtual bool GetWish(Axis, float /*width*/, Wish&) const { return false; }
  /// Has the last word on what all of them ask; true when a size was said.
  virtual bool CorrectWish(Axis, Wish&) const { return false; }
  /// Changes the size that the object's Place gives it.
  virtual void FitSize(Vec2&) const {}
  /// Places children with `Layout::Put`; the others lie where their own Place puts them. Also asked while disabled.
  virtual void ArrangeChildren(Vec2 /*size*/) {}
  /// Groups leave the object alone.
  virtual bool IgnoresGroups() const { return false; }
  /// Changes what holds for the object and all beneath it. `pixels` is the object's own box on the display.
  virtual void Enter(Surroundings&, Rect /*pixels*/) const {}
  /// False while a pointer listener leaves pointers to what is around it.
  virtual bool HearsPointers() const { return true; }
  virtual Graphic* AsGraphic() { return nullptr; }
  virtual Canvas* AsCanvas() { return nullptr; }

 protected:
  /// Another size may be wanted; the picture changes too.
  void SizeChanged();
  /// Only the picture changes.
  static void LookChanged();
};

}  // namespace engine
