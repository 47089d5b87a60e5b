#pragma once

#include "engine/drawing/Texture.h"

namespace engine {

/// Stands for the part of a frame that was painted before the first use of this texture. Meshes say how many pixels
/// away a corner takes it from; a draw list has the usual coordinates, in parts of the display.
const Texture& Beneath();

}  // namespace engine
