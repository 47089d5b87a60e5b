#pragma once

#include <cstdint>
#include <vector>

#include "engine/Geometry.h"

union SDL_Event;

namespace engine {

class Input;

/// Turns the window system's pointer, key and text events into ours.
class EventReader {
 public:
  /// `window` is the size in the window's own units, `pixels` the one of the picture. False when it was another event.
  bool Read(const SDL_Event& event, Vec2 window, Vec2 pixels, Input& input);

 private:
  int PointerOf(std::int64_t finger);

  std::vector<std::int64_t> fingers_;  // now down, each at the place of its pointer number
};

}  // namespace engine
