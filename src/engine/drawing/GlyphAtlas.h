#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/Geometry.h"
#include "engine/drawing/Texture.h"

namespace engine {

/// Small white pictures side by side on few textures, so that what shows many of them is drawn in one go.
class GlyphAtlas {
 public:
  struct Place {
    const Texture* texture = nullptr;
    Rect uv;
  };
  /// `coverage` has one byte a pixel, rows from the top.
  Place Add(int width, int height, std::span<const std::uint8_t> coverage);

 private:
  struct Shelf {  // a row of pictures of about the same height
    Texture* page;
    int y, height, used;
  };
  Shelf& ShelfFor(int width, int height);

  std::vector<std::unique_ptr<Texture>> pages_;
  std::vector<Shelf> shelves_;
  int freeRow_ = 0;  // of the last page
};

}  // namespace engine
