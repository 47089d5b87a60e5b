#pragma once

#include <cstdint>

#include "engine/Geometry.h"

namespace engine {

enum class Axis : std::uint8_t { Horizontal, Vertical };

/// What an object asks for along one axis: at least so much, best so much, and its share of what is left over.
struct Wish {
  float minimum = 0;
  float preferred = 0;
  float flexible = 0;
  bool byPlace = false;  ///< nothing on the object asks: its own Place says how large it is
};

/// What the layout remembers with every object.
struct LayoutNotes {
  Rect where;                // in the parent's units, from its lower left corner
  bool arrange = true;       // its children must be placed anew
  bool arrangeBelow = true;  // or those of an object beneath it
  bool placed = false;       // by a group, not by its own Place
  bool widthKnown = false;
  bool heightKnown = false;
  float heightForWidth = 0;
  Wish width;
  Wish height;
};

}  // namespace engine
