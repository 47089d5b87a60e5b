#pragma once

#include <cstdint>
#include <vector>

#include "engine/Geometry.h"

union SDL_Event;

namespace engine {

class Input;

/// Converts SDL's pointer, key and text events.
class EventReader {
 public:
  /// `window` is the size in window units, `pixels` in pixels. Returns false for other events.
  bool Read(const SDL_Event& event, Vec2 window, Vec2 pixels, Input& input);

 private:
  int PointerOf(std::int64_t finger);

  std::vector<std::int64_t> fingers_;  // ids of the fingers that are down, by pointer number
};

}  // namespace engine
