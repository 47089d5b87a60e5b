#include "engine/drawing/Bitmap.h"

namespace engine {

namespace {

// Two pixels at once: their eight channels, with room for a product of two.
using Bytes [[gnu::vector_size(8)]] = std::uint8_t;
using Pair [[gnu::vector_size(16)]] = std::uint16_t;

inline Pair Load(const Premultiplied* two) {
  Bytes bytes;
  std::memcpy(&bytes, two, sizeof bytes);
  return __builtin_convertvector(bytes, Pair);
}
inline void Store(Premultiplied* two, Pair pair) {
  const Bytes bytes = __builtin_convertvector(pair, Bytes);
  std::memcpy(two, &bytes, sizeof bytes);
}

/// a * b / 255, rounded.
inline Pair Times(Pair a, Pair b) {
  const Pair product = a * b + 128;
  return (product + (product >> 8)) >> 8;
}

/// Puts `work(a, b)` in the place of every two of `result`.
template <class Work>
inline void InPairs(Premultiplied* result, const Premultiplied* a, const Premultiplied* b, int count, Work work) {
  int i = 0;
  for (; i + 2 <= count; i += 2) Store(result + i, work(Load(a + i), Load(b + i)));
  if (i == count) return;
  const Premultiplied lastA[] = {a[i], 0}, lastB[] = {b[i], 0};
  Premultiplied last[2];
  Store(last, work(Load(lastA), Load(lastB)));
  result[i] = last[0];
}

}  // namespace

Premultiplied Premultiply(Color color) {
  const Premultiplied opaque[] = {color.r | color.g << 8 | color.b << 16 | 0xff000000u, 0};
  Premultiplied result[2];
  Store(result, Times(Load(opaque), Pair{} + color.a));
  return result[0];
}

void FillRow(Premultiplied* target, Premultiplied color, std::size_t count) {
  using Four [[gnu::vector_size(16)]] = Premultiplied;
  const Four four = Four{} + color;
  for (; count >= 4; count -= 4, target += 4) std::memcpy(target, &four, sizeof four);
  for (; count > 0; --count) *target++ = color;
}

void BlendRow(Premultiplied* target, const Premultiplied* colors, int count, Blend blend) {
  if (blend == Blend::Add)
    InPairs(target, target, colors, count, [](Pair under, Pair color) {
      const Pair sum = under + color;
      return sum > 255 ? Pair{} + 255 : sum;
    });
  else
    InPairs(target, target, colors, count, [](Pair under, Pair color) {
      const Pair alpha = __builtin_shuffle(color, Pair{3, 3, 3, 3, 7, 7, 7, 7});
      return color + Times(under, 255 - alpha);
    });
}

void TintRow(Premultiplied* result, const Premultiplied* colors, const Premultiplied* tints, int count) {
  InPairs(result, colors, tints, count, Times);
}

void SampleRow(Premultiplied* result, const Bitmap& bitmap, std::int64_t x, std::int64_t y, std::int64_t stepX,
               std::int64_t stepY, int count) {
  const std::int64_t endX = std::int64_t{bitmap.Width()} << 16, endY = std::int64_t{bitmap.Height()} << 16;
  const Premultiplied* const first = bitmap.Row(0);
  for (int i = 0; i < count; ++i, x += stepX, y += stepY) {
    const std::int64_t atX = std::clamp<std::int64_t>(x, -65536, endX - 1);
    const std::int64_t atY = std::clamp<std::int64_t>(y, -65536, endY - 1);
    const Premultiplied* const upper = first + (atY >> 16) * bitmap.Stride() + (atX >> 16);
    const auto right = static_cast<std::uint16_t>(atX >> 8 & 255), down = static_cast<std::uint16_t>(atY >> 8 & 255);
    // From the upper two texels to the lower two, then from the left to the right.
    const Pair column =
        (Load(upper) * static_cast<std::uint16_t>(256 - down) + Load(upper + bitmap.Stride()) * down) >> 8;
    const Pair weighted =
        column * (Pair{1, 1, 1, 1} * static_cast<std::uint16_t>(256 - right) + Pair{0, 0, 0, 0, 1, 1, 1, 1} * right);
    const Pair mixed = (weighted + __builtin_shuffle(weighted, Pair{4, 5, 6, 7, 0, 1, 2, 3})) >> 8;
    Premultiplied both[2];
    Store(both, mixed);
    result[i] = both[0];
  }
}

void Bitmap::Resize(int width, int height) {
  width_ = width;
  height_ = height;
  texels_.resize(std::size_t(width + 2) * std::size_t(height + 2));
}

void Bitmap::Take(const Pixels& pixels, Texture::Rows rows, int level) {
  if (level > 0) rows = {0, pixels.height};
  Resize(pixels.width, pixels.height);
  for (int y = rows.first; y < rows.end; ++y) {
    const std::uint8_t* byte = &pixels.data[std::size_t(y) * std::size_t(width_) * 4];
    Premultiplied* const row = Writable(y);
    for (int x = 0; x < width_; ++x, byte += 4) row[x] = Premultiply({byte[0], byte[1], byte[2], byte[3]});
  }
  Surround(rows);
  for (; level > 0; --level) *this = Halved();
}

void Bitmap::Surround(Texture::Rows rows) {
  for (int y = rows.first; y < rows.end; ++y) {
    Writable(y)[-1] = Row(y)[0];
    Writable(y)[width_] = Row(y)[width_ - 1];
  }
  if (rows.first == 0) std::copy_n(Row(0) - 1, Stride(), Writable(-1) - 1);
  if (rows.end == height_) std::copy_n(Row(height_ - 1) - 1, Stride(), Writable(height_) - 1);
}

Bitmap Bitmap::Halved() const {
  Bitmap half;
  half.Resize(std::max(1, width_ / 2), std::max(1, height_ / 2));
  for (int y = 0; y < half.height_; ++y)
    for (int x = 0; x < half.width_; ++x) {
      const Pair sum = Load(Row(y * 2) + x * 2) + Load(Row(y * 2 + 1) + x * 2);  // of the columns
      Premultiplied both[2];
      Store(both, (sum + __builtin_shuffle(sum, Pair{4, 5, 6, 7, 0, 1, 2, 3}) + 2) >> 2);
      half.Writable(y)[x] = both[0];
    }
  half.Surround({0, half.height_});
  return half;
}

}  // namespace engine
