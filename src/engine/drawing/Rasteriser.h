#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/drawing/Bitmap.h"
#include "engine/drawing/DrawList.h"
#include "engine/drawing/TextureCopies.h"

namespace engine {

/// Paints draw lists into memory by the rules of a graphics card: a pixel belongs to the triangle that covers its
/// centre, and neighbours share no pixel. Only tilted rectangles are better than that: their edges are smooth.
class Rasteriser {
 public:
  Rasteriser(int width, int height);

  /// On black.
  void Paint(const DrawList& list);
  Pixels Picture() const;

 private:
  struct Area {  // pixels from low up to, not including, high
    int left, top, right, bottom;
  };
  struct Surface;

  void PaintQuad(std::span<const Vertex> vertices, std::span<const std::uint32_t> indices, std::size_t at);
  void PaintBox(Vec2 corner, Vec2 opposite, const Surface& surface);
  void PaintPolygon(std::span<const Vertex> corners, const Surface& surface);
  void PaintTilted(std::span<const Vertex, 4> corners, const Surface& surface);
  void PaintRow(const Surface& surface, int y, int left, int right, const Premultiplied* coverage);
  void FillGradient(const Surface& surface, int y, int left, int count);
  const Premultiplied* FetchTexels(const Surface& surface, int y, int left, int count);

  int width_;
  int height_;
  std::vector<Premultiplied> target_;
  std::vector<Premultiplied> row_;
  std::vector<Premultiplied> tints_;
  std::vector<Premultiplied> coverage_;  // the same in all four channels
  TextureCopies<Bitmap> bitmaps_;
  Bitmap beneath_;

  // of the run being painted
  const Bitmap* bitmap_ = nullptr;
  Area clip_{};
  Blend blend_ = Blend::Normal;
};

}  // namespace engine
