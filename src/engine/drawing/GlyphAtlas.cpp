/*
 * Packs pictures side by side on shelves, which are strips across square page textures. Add asks
 * ShelfFor for a strip with room, advances its used width and writes the coverage to all four
 * channels. ShelfFor returns a reference into shelves_, which holds only until the next shelf is
 * added.
 */
#include "engine/drawing/GlyphAtlas.h"

namespace engine {

namespace {
constexpr int pageSize = 1024;
constexpr int gap = 1;  // keeps neighbours out of enlarged and rotated pictures
}  // namespace

GlyphAtlas::Place GlyphAtlas::Add(int width, int height, std::span<const std::uint8_t> coverage) {
  Shelf& shelf = ShelfFor(width + gap, height + gap);
  const int left = shelf.used, top = shelf.y;
  shelf.used += width + gap;

  Pixels& page = shelf.page->Change(top, height);
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x)
      std::fill_n(&page.data[std::size_t((top + y) * page.width + left + x) * 4], 4,
                  coverage[std::size_t(y * width + x)]);
  const float scaleX = 1 / float(page.width), scaleY = 1 / float(page.height);
  return {shelf.page, {float(left) * scaleX, float(top) * scaleY, float(width) * scaleX, float(height) * scaleY}};
}

GlyphAtlas::Shelf& GlyphAtlas::ShelfFor(int width, int height) {
  // A shelf may be up to a quarter plus 2 rows too high: a height of 20 accepts shelves of 20 to
  // 27.
  for (Shelf& shelf : shelves_)
    if (shelf.height >= height && shelf.height <= height + height / 4 + 2 &&
        shelf.used + width <= shelf.page->GetPixels().width)
      return shelf;

  if (pages_.empty() || freeRow_ + height > pages_.back()->GetPixels().height) {
    // A picture larger than a normal page gets a page of its own size.
    const int size = std::max({pageSize, width, height});
    pages_.push_back(std::make_unique<Texture>(
        Pixels{size, size, std::vector<std::uint8_t>(std::size_t(size) * std::size_t(size) * 4)}));
    freeRow_ = 0;
  }
  // The spare eighth lets slightly higher pictures share the shelf: 20 rows take 22, unless the
  // page ends sooner.
  const int taken = std::min(height + height / 8, pages_.back()->GetPixels().height - freeRow_);
  shelves_.push_back({pages_.back().get(), freeRow_, taken, 0});
  freeRow_ += taken;
  return shelves_.back();
}

}  // namespace engine
