/*
 * Tells whether a component can receive pointers: it must be enabled, its element must not refuse,
 * and it must derive from a suitable listener class.
 */
#include "engine/ui/Pointer.h"

#include "engine/ui/Element.h"

namespace engine {

bool HearsPointers(Component& component) {
  const Element* element = component.AsElement();
  return component.Enabled() && (!element || element->HearsPointers());
}

// Hover and focus listeners alone do not count.
bool IsPointerListener(Component& component) {
  if (!HearsPointers(component)) return false;
  // The null pointers only carry the listener type into the lambda.
  const auto is = [&]<class Listener>(Listener*) { return dynamic_cast<Listener*>(&component) != nullptr; };
  return is(static_cast<PressListener*>(nullptr)) || is(static_cast<ClickListener*>(nullptr)) ||
         is(static_cast<DragListener*>(nullptr)) || is(static_cast<WheelListener*>(nullptr));
}

}  // namespace engine
