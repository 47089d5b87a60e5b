#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/Geometry.h"
#include "engine/drawing/Texture.h"

namespace engine {

/// Packs small white pictures into few textures, so that many of them are drawn at once.
class GlyphAtlas {
 public:
  struct Place {
    const Texture* texture = nullptr;
    Rect uv;
  };
  /// `coverage` has one byte per pixel, with rows from the top.
  Place Add(int width, int height, std::span<const std::uint8_t> coverage);

 private:
  struct Shelf {  // a row of pictures with similar heights
    Texture* page;
    int y, height, used;
  };
  Shelf& ShelfFor(int width, int height);

  std::vector<std::unique_ptr<Texture>> pages_;
  std::vector<Shelf> shelves_;
  int freeRow_ = 0;  // on the last page
};

}  // namespace engine
