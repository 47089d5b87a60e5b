#include "engine/ui/Pointer.h"

#include "engine/scene/Component.h"

namespace engine {

bool IsPointerListener(const Component& component) {
  const auto is = [&]<class Listener>(const Listener*) { return dynamic_cast<const Listener*>(&component) != nullptr; };
  return is(static_cast<PressListener*>(nullptr)) || is(static_cast<ClickListener*>(nullptr)) ||
         is(static_cast<DragListener*>(nullptr)) || is(static_cast<WheelListener*>(nullptr));
}

}  // namespace engine
