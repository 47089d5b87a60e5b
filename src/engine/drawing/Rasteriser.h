#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/drawing/Bitmap.h"
#include "engine/drawing/DrawList.h"
#include "engine/drawing/TextureCopies.h"

namespace engine {

/// Draws into memory by the rules of graphics cards: a pixel belongs to the triangle that covers its centre. In
/// addition, rotated rectangles have smooth edges.
class Rasteriser {
 public:
  Rasteriser(int width, int height);

  /// Starts with black.
  void Paint(const DrawList& list);
  Pixels Picture() const;

 private:
  struct Area {  // the upper limits are exclusive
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
  std::vector<Premultiplied> coverage_;  // same value in all four channels
  TextureCopies<Bitmap> bitmaps_;
  Bitmap beneath_;

  // State of the current run.
  const Bitmap* bitmap_ = nullptr;
  Area clip_{};
  Blend blend_ = Blend::Normal;
};

}  // namespace engine
