#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/drawing/DrawList.h"
#include "engine/drawing/TextureCopies.h"

namespace engine {

/// Four bytes in one number, red lowest; the colours are multiplied with alpha, which makes blending and filtering
/// exact at the edges of a picture.
using Premultiplied = std::uint32_t;

Premultiplied Premultiply(Color color);
/// Into `to`, which has room for all rows of the picture.
void Premultiply(const Pixels& from, Texture::Rows rows, std::vector<Premultiplied>& to);

/// Paints draw lists into memory by the rules of a graphics card: a pixel belongs to the triangle that covers its
/// centre, and neighbours share no pixel. Only tilted rectangles are better than that: their edges are smooth.
class Rasteriser {
 public:
  Rasteriser(int width, int height);

  /// On black.
  void Paint(const DrawList& list);
  Pixels Picture() const;

 private:
  struct Bitmap {
    int width = 0;
    int height = 0;
    std::vector<Premultiplied> pixels;
  };
  struct Area {  // pixels from low up to, not including, high
    int left, top, right, bottom;
  };
  struct Surface;

  void PaintQuad(const Vertex& a, const Vertex& b, const Vertex& c, const Vertex& d);
  void PaintPolygon(std::span<const Vertex> corners, const Surface& surface);
  void PaintTilted(std::span<const Vertex, 4> corners, const Surface& surface);
  void PaintRow(const Surface& surface, int y, int left, int right, const std::uint8_t* coverage);
  const Premultiplied* FetchTexels(const Surface& surface, int y, int left, int count);

  int width_;
  int height_;
  std::vector<Premultiplied> target_;
  std::vector<Premultiplied> row_;
  std::vector<std::uint8_t> coverage_;
  TextureCopies<Bitmap> bitmaps_;

  // of the run being painted
  const Bitmap* bitmap_ = nullptr;
  Area clip_{};
  Blend blend_ = Blend::Normal;
};

}  // namespace engine
