#pragma once

#include <cstdint>
#include <vector>

#include "engine/drawing/DrawList.h"
#include "engine/drawing/Texture.h"

namespace engine {

/// Four bytes, red lowest, with colours multiplied by alpha. This makes blending and filtering correct at the edges of
/// pictures.
using Premultiplied = std::uint32_t;
inline constexpr Premultiplied opaqueBlack = 0xff000000;

Premultiplied Premultiply(Color color);

/// A display's copy of a texture. A border of one texel repeats the edge, so that interpolation needs no special cases.
class Bitmap {
 public:
  /// Textures are halved at most this often.
  static constexpr int highestLevel = 6;

  int Width() const { return width_; }
  int Height() const { return height_; }
  int Stride() const { return width_ + 2; }
  /// Accepts -1 to Height(), which includes the border.
  const Premultiplied* Row(int y) const { return &texels_[std::size_t(y + 1) * std::size_t(Stride()) + 1]; }

  /// Copies the rows from a texture and halves them `level` times.
  void Take(const Pixels& pixels, Texture::Rows rows, int level);
  /// Halves only some rows. `rows` becomes the corresponding range of the halved texture.
  static Bitmap Halved(const Pixels& pixels, Texture::Rows& rows, int level);

 private:
  Premultiplied* Writable(int y) { return const_cast<Premultiplied*>(Row(y)); }
  void Resize(int width, int height);
  void Surround(Texture::Rows rows);
  /// If a side has only one texel, the border must follow it in memory.
  void TakeHalf(const Premultiplied* first, int width, int height, int stride);

  int width_ = 0;
  int height_ = 0;
  std::vector<Premultiplied> texels_;
};

// Functions for rows of pixels.
/// Takes four bytes per pixel, as in `Pixels`.
void PremultiplyRow(std::uint8_t* pixels, std::size_t count);
void FillRow(Premultiplied* target, Premultiplied color, std::size_t count);
void BlendRow(Premultiplied* target, const Premultiplied* colors, int count, Blend blend);
/// Multiplies colours with tints. `result` may be one of the inputs.
void TintRow(Premultiplied* result, const Premultiplied* colors, const Premultiplied* tints, int count);
/// Samples evenly spaced points of the bitmap with bilinear interpolation. Positions are in 1/65536 of a texel.
void SampleRow(Premultiplied* result, const Bitmap& bitmap, std::int64_t x, std::int64_t y, std::int64_t stepX,
               std::int64_t stepY, int count);

}  // namespace engine
