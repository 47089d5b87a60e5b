#pragma once

#include "engine/ui/Element.h"

namespace engine {

/// Hides everything below its object that is outside its rectangle, also from taps.
class Mask : public Element {
 public:
  void Enter(Surroundings& surroundings, Rect pixels) const override;
};

}  // namespace engine
