#pragma once

#include <cstdint>
#include <vector>

#include "engine/drawing/DrawList.h"
#include "engine/drawing/Texture.h"

namespace engine {

/// Four bytes in one number, red lowest; the colours are multiplied with alpha, which makes blending and filtering
/// exact at the edges of a picture.
using Premultiplied = std::uint32_t;
inline constexpr Premultiplied opaqueBlack = 0xff000000;

Premultiplied Premultiply(Color color);

/// The copy that a display makes of a texture. Around it lies one more texel that repeats the nearest, so that whoever
/// mixes neighbours need not look for the edge.
class Bitmap {
 public:
  /// How often a texture is halved at most.
  static constexpr int highestLevel = 6;

  int Width() const { return width_; }
  int Height() const { return height_; }
  int Stride() const { return width_ + 2; }
  /// From -1 to the height.
  const Premultiplied* Row(int y) const { return &texels_[std::size_t(y + 1) * std::size_t(Stride()) + 1]; }

  /// Takes those rows of a texture anew, halved so many times.
  void Take(const Pixels& pixels, Texture::Rows rows, int level);
  /// Only those rows of it; they become the rows of the halved texture which the result holds.
  static Bitmap Halved(const Pixels& pixels, Texture::Rows& rows, int level);

 private:
  Premultiplied* Writable(int y) { return const_cast<Premultiplied*>(Row(y)); }
  void Resize(int width, int height);
  void Surround(Texture::Rows rows);
  /// A side of a single texel must be followed by its repetition.
  void TakeHalf(const Premultiplied* first, int width, int height, int stride);

  int width_ = 0;
  int height_ = 0;
  std::vector<Premultiplied> texels_;
};

// Rows of pixels.
/// Four bytes each, as `Pixels` have them.
void PremultiplyRow(std::uint8_t* pixels, std::size_t count);
void FillRow(Premultiplied* target, Premultiplied color, std::size_t count);
void BlendRow(Premultiplied* target, const Premultiplied* colors, int count, Blend blend);
/// Each colour times the one at its place in `tints`. The result may replace either.
void TintRow(Premultiplied* result, const Premultiplied* colors, const Premultiplied* tints, int count);
/// The colours at evenly spaced places of the bitmap, in 65536ths of a texel, each mixed from the nearest four.
void SampleRow(Premultiplied* result, const Bitmap& bitmap, std::int64_t x, std::int64_t y, std::int64_t stepX,
               std::int64_t stepY, int count);

}  // namespace engine
