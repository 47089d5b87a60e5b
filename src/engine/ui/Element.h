#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Layout.h"

namespace engine {

class Canvas;
class Graphic;

/// Properties that objects pass on to everything below them.
struct Surroundings {
  float opacity = 1;
  Color tint{};       ///< multiplied with all colours
  bool grey = false;  ///< removes the hue of plain colours, but not of pictures
  bool taps = true;   ///< false if pointers pass through
  Rect clip{};        ///< in pixels from the top left
};

/// Base of components that take part in layout, drawing or input on a canvas.
class Element : public Component {
 public:
  Element* AsElement() final { return this; }

  /// Returns false if the component does not influence the size of its object. Heights depend on a given width.
  virtual bool GetWish(Axis, float /*width*/, Wish&) const { return false; }
  /// Can change the combined wish of all components. Returns true if it did.
  virtual bool CorrectWish(Axis, Wish&) const { return false; }
  /// Changes the size from the object's Place.
  virtual void FitSize(Vec2&) const {}
  /// Places children with `Layout::Put`. Others use their own Place. Also called while disabled.
  virtual void ArrangeChildren(Vec2 /*size*/) {}
  /// If true, layout groups ignore the object.
  virtual bool IgnoresGroups() const { return false; }
  /// Changes the properties of the object and everything below it. `pixels` is the object's rectangle on the display.
  virtual void Enter(Surroundings&, Rect /*pixels*/) const {}
  /// If false, pointers go to the objects around it.
  virtual bool HearsPointers() const { return true; }
  virtual Graphic* AsGraphic() { return nullptr; }
  virtual Canvas* AsCanvas() { return nullptr; }

 protected:
  /// Requests a new layout and picture.
  void SizeChanged();
  /// Requests a new picture.
  static void LookChanged();
};

}  // namespace engine
