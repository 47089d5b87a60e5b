#pragma once

#include "engine/drawing/Texture.h"

namespace engine {

/// Represents the part of a frame that was painted before the first use of this texture. In a mesh, `uv` is the
/// distance in pixels from a corner to the point that it shows. In a draw list, `uv` goes from 0 to 1 over the display.
const Texture& Beneath();

}  // namespace engine
