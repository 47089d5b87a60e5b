#pragma once

#include <vector>

#include "engine/drawing/Texture.h"

namespace engine {

/// A film that begins again and again; all pictures have the same size. Takes long: for workers.
std::vector<std::uint8_t> WriteGif(const std::vector<Pixels>& frames, double secondsAFrame);

/// Mixed from the nearest four pixels.
Pixels Scaled(const Pixels& picture, int width, int height);

}  // namespace engine
