/*
 * Draws white discs whose edge fades in the alpha channel, and keeps one texture for each radius.
 */
#include "engine/ui/Shapes.h"

namespace engine {

const Texture& DiscTexture(int radius) {
  static std::map<int, std::unique_ptr<Texture>> discs;
  std::unique_ptr<Texture>& disc = discs[radius];
  if (disc) return *disc;

  const int side = radius * 2;
  Pixels pixels{side, side, std::vector<std::uint8_t>(static_cast<std::size_t>(side * side * 4), 255)};
  const float r = static_cast<float>(radius);
  for (int y = 0; y < side; ++y)
    for (int x = 0; x < side; ++x) {
      const float distance = std::hypot(static_cast<float>(x) + 0.5f - r, static_cast<float>(y) + 0.5f - r);
      // Cover falls from 1 to 0 across one pixel around the edge. A distance of exactly r gives
      // 0.5, stored as 128.
      const float cover = std::clamp(r - distance + 0.5f, 0.0f, 1.0f);
      pixels.data[static_cast<std::size_t>((y * side + x) * 4 + 3)] = static_cast<std::uint8_t>(cover * 255 + 0.5f);
    }
  disc = std::make_unique<Texture>(std::move(pixels));
  return *disc;
}

}  // namespace engine
