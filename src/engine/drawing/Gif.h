#pragma once

#include <vector>

#include "engine/drawing/Texture.h"

namespace engine {

/// Creates an endless animation from pictures of equal size. Slow, so use a worker thread.
std::vector<std::uint8_t> WriteGif(const std::vector<Pixels>& frames, double secondsAFrame);

/// Scales with bilinear interpolation.
Pixels Scaled(const Pixels& picture, int width, int height);

}  // namespace engine
