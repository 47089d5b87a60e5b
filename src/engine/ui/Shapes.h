#pragma once

#include "engine/drawing/DrawList.h"

namespace engine {

/// A white disc of that radius in pixels with a soft edge; its quarters are the corners of rounded boxes.
const Texture& DiscTexture(int radius);

}  // namespace engine
