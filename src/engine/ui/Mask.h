#pragma once

#include "engine/ui/Element.h"

namespace engine {

/// Clips its object's children to its rectangle. The hidden parts cannot be tapped.
class Mask : public Element {
 public:
  void Enter(Surroundings& surroundings, Rect pixels) const override;
};

}  // namespace engine
