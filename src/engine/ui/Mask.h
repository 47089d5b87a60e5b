#pragma once

#include "engine/ui/Element.h"

namespace engine {

/// Nothing beneath it shows or can be tapped outside its box.
class Mask : public Element {
 public:
  void Enter(Surroundings& surroundings, Rect pixels) const override;
};

}  // namespace engine
