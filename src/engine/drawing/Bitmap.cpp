/*
 * Blends, tints, scales and stores rows of premultiplied pixels, two at a time in vectors with 16
 * bits per channel. Bitmap::Take copies changed rows of a picture, halved `level` times if asked,
 * and surrounds them with a border that repeats the edge texels. SampleRow depends on this border:
 * it reads each texel together with its right and lower neighbours and does not treat edges
 * separately. Positions in it are fixed-point numbers with 16 bits after the point.
 */
#include "engine/drawing/Bitmap.h"

namespace engine {

namespace {

// The eight channels of two pixels, wide enough for a product.
using Bytes [[gnu::vector_size(8)]] = std::uint8_t;
using Pair [[gnu::vector_size(16)]] = std::uint16_t;

// Copying the bytes allows any alignment of the pixels.
inline Pair Load(const Premultiplied* two) {
  Bytes bytes;
  std::memcpy(&bytes, two, sizeof bytes);
  return __builtin_convertvector(bytes, Pair);
}
inline void Store(Premultiplied* two, Pair pair) {
  const Bytes bytes = __builtin_convertvector(pair, Bytes);
  std::memcpy(two, &bytes, sizeof bytes);
}

/// Returns a * b / 255, rounded.
inline Pair Times(Pair a, Pair b) {
  // Avoids a division and stays within 16 bits, as 255 * 255 + 128 is 65153. For 200 * 128 the sum
  // is 25728, and the result is 100.
  const Pair product = a * b + 128;
  return (product + (product >> 8)) >> 8;
}

/// Applies `work` to pairs of pixels.
template <class Work>
inline void InPairs(Premultiplied* result, const Premultiplied* a, const Premultiplied* b, int count, Work work) {
  int i = 0;
  for (; i + 2 <= count; i += 2) Store(result + i, work(Load(a + i), Load(b + i)));
  if (i == count) return;
  // An odd last pixel is paired with an empty one, so that nothing beyond the row is read or
  // written.
  const Premultiplied lastA[] = {a[i], 0}, lastB[] = {b[i], 0};
  Premultiplied last[2];
  Store(last, work(Load(lastA), Load(lastB)));
  result[i] = last[0];
}

}  // namespace

Premultiplied Premultiply(Color color) {
  // With a full alpha, multiplying all four channels by `color.a` leaves exactly `color.a` in the
  // alpha channel.
  const Premultiplied opaque[] = {color.r | color.g << 8 | color.b << 16 | 0xff000000u, 0};
  Premultiplied result[2];
  Store(result, Times(Load(opaque), Pair{} + color.a));
  return result[0];
}

void PremultiplyRow(std::uint8_t* pixels, std::size_t count) {
  auto* const colors = reinterpret_cast<Premultiplied*>(pixels);
  InPairs(colors, colors, colors, static_cast<int>(count), [](Pair color, Pair) {
    const Pair alpha = __builtin_shuffle(color, Pair{3, 3, 3, 3, 7, 7, 7, 7});
    // Alpha is replaced by 255 before the product, so it keeps its value. Otherwise an alpha of
    // 128 would become 64.
    return Times(color | Pair{0, 0, 0, 255, 0, 0, 0, 255}, alpha);
  });
}

void FillRow(Premultiplied* target, Premultiplied color, std::size_t count) {
  using Four [[gnu::vector_size(16)]] = Premultiplied;
  const Four four = Four{} + color;
  for (; count >= 4; count -= 4, target += 4) std::memcpy(target, &four, sizeof four);
  for (; count > 0; --count) *target++ = color;
}

void BlendRow(Premultiplied* target, const Premultiplied* colors, int count, Blend blend) {
  if (blend == Blend::Add)
    return InPairs(target, target, colors, count, [](Pair under, Pair color) {
      // Up to 510, which still fits into 16 bits. It must be limited before Store, which keeps
      // only the lower 8 bits.
      const Pair sum = under + color;
      return sum > 255 ? Pair{} + 255 : sum;
    });
  const auto over = [](Pair under, Pair color) {
    const Pair alpha = __builtin_shuffle(color, Pair{3, 3, 3, 3, 7, 7, 7, 7});
    // Stays within 255 only if no channel of `color` exceeds its alpha, as is the case for
    // premultiplied colors.
    return color + Times(under, 255 - alpha);
  };
  // Fast paths for opaque and fully transparent pixels.
  int i = 0;
  for (; i + 4 <= count; i += 4) {
    // The highest byte is alpha, and after the AND it is full only if it is full in all four
    // pixels.
    const Premultiplied all = colors[i] & colors[i + 1] & colors[i + 2] & colors[i + 3];
    if (all >= opaqueBlack)
      std::memcpy(target + i, colors + i, 4 * sizeof *colors);
    else if ((colors[i] | colors[i + 1] | colors[i + 2] | colors[i + 3]) != 0)
      InPairs(target + i, target + i, colors + i, 4, over);
  }
  InPairs(target + i, target + i, colors + i, count - i, over);
}

void TintRow(Premultiplied* result, const Premultiplied* colors, const Premultiplied* tints, int count) {
  InPairs(result, colors, tints, count, Times);
}

/// Interpolates between two rows of texels.
inline Pair Mixed(Pair upper, Pair lower, Pair down) { return (upper * (256 - down) + lower * down) >> 8; }

/// `next` returns two neighbouring texels for each pixel, which are interpolated by the pixel's position.
template <class Next>
int MixNeighbours(Premultiplied* result, std::int64_t x, std::int64_t stepX, int count, Next next) {
  // The lower 16 bits are the position between texels. The conversion wraps as needed.
  const auto part = [](std::int64_t at) { return static_cast<std::uint16_t>(at); };
  // Holds the position of the first pixel in the first four channels and that of the second in the
  // others. Each step moves both by two pixels and wraps at a whole texel.
  Pair right = Pair{1, 1, 1, 1} * part(x) + Pair{0, 0, 0, 0, 1, 1, 1, 1} * part(x + stepX);
  const std::uint16_t more = part(stepX * 2);
  int i = 0;
  for (; i + 2 <= count; i += 2, right += more) {
    const Pair one = next(), other = next();
    // Each of `one` and `other` holds a left and a right texel. The shuffles collect the two left
    // ones and the two right ones. An odd last pixel is left to the caller.
    Store(result + i, Mixed(__builtin_shuffle(one, other, Pair{0, 1, 2, 3, 8, 9, 10, 11}),
                            __builtin_shuffle(one, other, Pair{4, 5, 6, 7, 12, 13, 14, 15}), right >> 8));
  }
  return i;
}

void SampleRow(Premultiplied* result, const Bitmap& bitmap, std::int64_t x, std::int64_t y, std::int64_t stepX,
               std::int64_t stepY, int count) {
  const std::int64_t endX = std::int64_t{bitmap.Width()} << 16, endY = std::int64_t{bitmap.Height()} << 16;
  const Premultiplied* const first = bitmap.Row(0);
  const int stride = bitmap.Stride();
  const auto isInside = [&](std::int64_t i) {
    // From -1 up to just below the size, a texel and its next neighbour lie within the bitmap and
    // its border. Positions change evenly, so checking both ends of the row is enough.
    const std::int64_t atX = x + stepX * i, atY = y + stepY * i;
    return atX >= -65536 && atX < endX && atY >= -65536 && atY < endY;
  };
  int done = 0;
  if (count > 1 && isInside(0) && isInside(count - 1)) {
    static thread_local std::array<Premultiplied, 2048> row;
    // Counts the texels from the first to the last position, plus the right neighbour. From 0 in 5
    // steps of half a texel, the last position is 2, which gives 4.
    const std::int64_t texels = ((x + stepX * (count - 1)) >> 16) - (x >> 16) + 2;
    if (stepY == 0 && stepX > 0 && texels <= count + 2 && texels <= std::ssize(row)) {
      // Fast path for enlarged pictures that are not rotated: each texel is mixed with the one below it only once.
      const Premultiplied* const upper = first + (y >> 16) * stride + (x >> 16);
      const Pair down = Pair{} + static_cast<std::uint16_t>(y >> 8 & 255);
      InPairs(row.data(), upper, upper + stride, static_cast<int>(texels),
              [down](Pair above, Pair below) { return Mixed(above, below, down); });
      // `row` begins at the texel of `x`, so only the fraction of `x` remains.
      std::int64_t at = x & 65535;
      done = MixNeighbours(result, x, stepX, count, [&] {
        const Pair both = Load(row.data() + (at >> 16));
        at += stepX;
        return both;
      });
    } else {
      std::int64_t atX = x, atY = y;
      Pair down = Pair{} + static_cast<std::uint16_t>(y);
      const auto moreDown = static_cast<std::uint16_t>(stepY);
      done = MixNeighbours(result, x, stepX, count, [&] {
        const Premultiplied* const upper = first + (atY >> 16) * stride + (atX >> 16);
        const Pair both = Mixed(Load(upper), Load(upper + stride), down >> 8);
        atX += stepX, atY += stepY, down += moreDown;
        return both;
      });
    }
  }
  for (int i = done; i < count; ++i) {
    // Handles the odd last pixel, or the whole row if an end lies outside. Clamped positions show
    // the repeated edge.
    const std::int64_t atX = std::clamp<std::int64_t>(x + stepX * i, -65536, endX - 1);
    const std::int64_t atY = std::clamp<std::int64_t>(y + stepY * i, -65536, endY - 1);
    const Premultiplied* const upper = first + (atY >> 16) * stride + (atX >> 16);
    const Pair column = Mixed(Load(upper), Load(upper + stride), Pair{} + static_cast<std::uint16_t>(atY >> 8 & 255));
    const Pair right = Pair{} + static_cast<std::uint16_t>(atX >> 8 & 255);
    Premultiplied both[2];
    Store(both, Mixed(column, __builtin_shuffle(column, Pair{4, 5, 6, 7, 4, 5, 6, 7}), right));
    result[i] = both[0];
  }
}

void Bitmap::Resize(int width, int height) {
  width_ = width;
  height_ = height;
  texels_.resize(std::size_t(width + 2) * std::size_t(height + 2));
}

void Bitmap::Take(const Pixels& pixels, Texture::Rows rows, int level) {
  // Must come first, because it converts `rows` to the smaller level. `half` holds only these
  // rows, hence the offset below.
  const Bitmap half = level > 0 ? Halved(pixels, rows, level) : Bitmap();
  const auto* const first = reinterpret_cast<const Premultiplied*>(pixels.data.data());
  Resize(std::max(1, pixels.width >> level), std::max(1, pixels.height >> level));
  for (int y = rows.first; y < rows.end; ++y)
    std::memcpy(Writable(y), level > 0 ? half.Row(y - rows.first) : first + std::size_t(y) * std::size_t(width_),
                std::size_t(width_) * sizeof *first);
  Surround(rows);
}

Bitmap Bitmap::Halved(const Pixels& pixels, Texture::Rows& rows, int level) {
  const auto* const first = reinterpret_cast<const Premultiplied*>(pixels.data.data());
  const int height = pixels.height >> level;
  Bitmap half;
  if (height > 0 && pixels.width >> level > 0) {
    // Widens the range to whole blocks: at level 2, rows 5 to 8 of 16 become rows 1 and 2, made
    // from source rows 4 to 11.
    rows = {std::min(rows.first >> level, height - 1), std::min(((rows.end - 1) >> level) + 1, height)};
    half.TakeHalf(first + (std::size_t(rows.first) << level) * std::size_t(pixels.width), pixels.width,
                  (rows.end - rows.first) << level, pixels.width);
    --level;
  } else {  // one side reached a single texel first
    // Copies the picture first because TakeHalf reads the border if a side is only one texel long.
    half.Take(pixels, {0, pixels.height}, 0);
    rows = {0, std::max(1, height)};
  }
  for (; level > 0; --level) {
    Bitmap next;
    next.TakeHalf(half.Row(0), half.width_, half.height_, half.Stride());
    half = std::move(next);
  }
  return half;
}

void Bitmap::Surround(Texture::Rows rows) {
  for (int y = rows.first; y < rows.end; ++y) {
    Writable(y)[-1] = Row(y)[0];
    Writable(y)[width_] = Row(y)[width_ - 1];
  }
  // The sides must be done before, since these copies of whole rows also fill the corners.
  if (rows.first == 0) std::copy_n(Row(0) - 1, Stride(), Writable(-1) - 1);
  if (rows.end == height_) std::copy_n(Row(height_ - 1) - 1, Stride(), Writable(height_) - 1);
}

void Bitmap::TakeHalf(const Premultiplied* first, int width, int height, int stride) {
  Resize(std::max(1, width / 2), std::max(1, height / 2));
  for (int y = 0; y < height_; ++y) {
    const Premultiplied* upper = first + std::size_t(y) * 2 * std::size_t(stride);
    Premultiplied* const row = Writable(y);
    const auto columns = [&] {  // sums of two columns
      const Pair sum = Load(upper) + Load(upper + stride);
      upper += 2;
      return sum;
    };
    const auto mixed = [](Pair one, Pair other) {
      // Adds four texels and rounds their mean: 10, 11, 12 and 14 give 49 >> 2, which is 12.
      return (__builtin_shuffle(one, other, Pair{0, 1, 2, 3, 8, 9, 10, 11}) +
              __builtin_shuffle(one, other, Pair{4, 5, 6, 7, 12, 13, 14, 15}) + 2) >>
             2;
    };
    int x = 0;
    for (; x + 2 <= width_; x += 2) {
      const Pair one = columns();
      Store(row + x, mixed(one, columns()));
    }
    if (x == width_) continue;
    // An odd last texel is mixed with itself as a pair, and only the first result is used.
    const Pair last = columns();
    Premultiplied both[2];
    Store(both, mixed(last, last));
    row[x] = both[0];
  }
  Surround({0, height_});
}

}  // namespace engine
