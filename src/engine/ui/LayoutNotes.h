#pragma once

#include <cstdint>

#include "engine/Geometry.h"

namespace engine {

enum class Axis : std::uint8_t { Horizontal, Vertical };

/// The minimum and preferred size along one axis, and the share of remaining room.
struct Wish {
  float minimum = 0;
  float preferred = 0;
  float flexible = 0;
  bool byPlace = false;  ///< true if the size comes from the object's Place, because no component sets it
};

/// Layout data of an object.
struct LayoutNotes {
  Rect where;                // in the parent's units from its lower left corner
  bool arrange = true;       // children must be placed again
  bool arrangeBelow = true;  // children of an object below must be placed again
  bool placed = false;       // placed by a group instead of its Place
  bool widthKnown = false;
  bool heightKnown = false;
  float heightForWidth = 0;
  Wish width;
  Wish height;
};

}  // namespace engine
