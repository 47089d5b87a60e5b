/*
 * Intersects the clip with its own rectangle, so nested masks can only narrow it.
 */
#include "engine/ui/Mask.h"

namespace engine {

void Mask::Enter(Surroundings& surroundings, Rect pixels) const {
  surroundings.clip = surroundings.clip.Intersected(pixels);
}

}  // namespace engine
