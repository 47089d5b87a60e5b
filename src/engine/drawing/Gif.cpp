/*
 * Writes pictures as an endlessly repeating GIF with giflib, and resizes pictures with bilinear
 * interpolation. WriteGif opens a handle whose output goes through Append into a vector, writes
 * the header and the repetition, and then calls Put for each frame. Check turns error results into
 * exceptions, while smart pointers release the library's objects.
 */
#include "engine/drawing/Gif.h"

#include <gif_lib.h>

#include <algorithm>

#include "foundation/Errors.h"
#include "foundation/Numbers.h"

namespace engine {
namespace {

constexpr int colours = 256;

// Called by giflib with each piece of output. UserData is the vector given to EGifOpen, and
// returning less than `count` would signal an error.
int Append(GifFileType* gif, const GifByteType* bytes, int count) {
  auto& file = *static_cast<std::vector<std::uint8_t>*>(gif->UserData);
  file.insert(file.end(), bytes, bytes + count);
  return count;
}

void Check(int result) {
  if (result == GIF_ERROR) throw corvane::Error("Cannot write a GIF");
}

struct Closes {
  // Closing still writes through Append, so the vector must outlive the handle.
  void operator()(GifFileType* gif) const { EGifCloseFile(gif, nullptr); }
};
struct Frees {
  void operator()(ColorMapObject* map) const { GifFreeMapObject(map); }
};

void RepeatForEver(GifFileType* gif) {
  // Sub-block 1 with a 16-bit count of 0, which means without end.
  constexpr std::uint8_t times[] = {1, 0, 0};
  Check(EGifPutExtensionLeader(gif, APPLICATION_EXT_FUNC_CODE));
  Check(EGifPutExtensionBlock(gif, 11, "NETSCAPE2.0"));
  Check(EGifPutExtensionBlock(gif, sizeof times, times));
  Check(EGifPutExtensionTrailer(gif));
}

// Gives the frame its own palette of up to 256 colours and drops alpha. The quantizer wants red,
// green and blue in separate arrays.
void Put(GifFileType* gif, const Pixels& frame, double seconds) {
  const std::size_t count = frame.data.size() / 4;
  std::vector<GifByteType> parts[3], indices(count);
  for (std::size_t part = 0; part < 3; ++part) {
    parts[part].resize(count);
    for (std::size_t i = 0; i < count; ++i) parts[part][i] = frame.data[i * 4 + part];
  }
  const std::unique_ptr<ColorMapObject, Frees> map(GifMakeMapObject(colours, nullptr));
  int used = colours;
  Check(GifQuantizeBuffer(static_cast<unsigned>(frame.width), static_cast<unsigned>(frame.height), &used,
                          parts[0].data(), parts[1].data(), parts[2].data(), indices.data(), map->Colors));

  // Delays are in 1/100 s, so that 0.04 seconds become 4. The extension must precede the image it
  // applies to.
  GraphicsControlBlock control{DISPOSE_DO_NOT, false, corvane::RoundToInt32(seconds * 100), NO_TRANSPARENT_COLOR};
  GifByteType extension[4];
  Check(EGifPutExtension(gif, GRAPHICS_EXT_FUNC_CODE, static_cast<int>(EGifGCBToExtension(&control, extension)),
                         extension));
  Check(EGifPutImageDesc(gif, 0, 0, frame.width, frame.height, false, map.get()));
  for (int row = 0; row < frame.height; ++row)
    Check(EGifPutLine(gif, indices.data() + std::size_t(row) * std::size_t(frame.width), frame.width));
}

}  // namespace

std::vector<std::uint8_t> WriteGif(const std::vector<Pixels>& frames, double secondsAFrame) {
  std::vector<std::uint8_t> file;
  if (frames.empty()) return file;
  std::unique_ptr<GifFileType, Closes> gif(EGifOpen(&file, Append, nullptr));
  if (!gif) throw corvane::Error("Cannot write a GIF");
  // Extensions need GIF89, and the version must be set before the screen descriptor, which writes
  // the header.
  EGifSetGifVersion(gif.get(), true);
  // The first frame sets the size of the whole picture. A common palette is not needed, because
  // Put writes one per frame.
  Check(EGifPutScreenDesc(gif.get(), frames[0].width, frames[0].height, 8, 0, nullptr));
  RepeatForEver(gif.get());
  for (const Pixels& frame : frames) Put(gif.get(), frame, secondsAFrame);
  // Otherwise the last bytes would be written only after the return value was formed.
  gif.reset();  // completes the data
  return file;
}

Pixels Scaled(const Pixels& picture, int width, int height) {
  // Also ensures that the clamp below has a valid range.
  if (picture.width <= 0 || picture.height <= 0 || width <= 0 || height <= 0) return {};
  Pixels scaled{width, height, std::vector<std::uint8_t>(std::size_t(width) * std::size_t(height) * 4)};
  struct Between {
    std::size_t low, high;
    float share;  // weight of the second pixel
  };
  // Maps pixel centres. From 4 to 2 pixels, pixel 0 lands at 0.5, half way between 0 and 1. From 2
  // to 4, it lands at -0.25 and is clamped to 0.
  const auto at = [](int i, int count, int available) {
    const float place =
        (static_cast<float>(i) + 0.5f) * static_cast<float>(available) / static_cast<float>(count) - 0.5f;
    const float inside = std::clamp(place, 0.0f, static_cast<float>(available - 1));
    const auto low = static_cast<std::size_t>(inside);
    return Between{low, std::min(low + 1, static_cast<std::size_t>(available - 1)), inside - static_cast<float>(low)};
  };
  std::uint8_t* out = scaled.data.data();
  for (int y = 0; y < height; ++y) {
    const Between row = at(y, height, picture.height);
    for (int x = 0; x < width; ++x) {
      const Between column = at(x, width, picture.width);
      for (std::size_t part = 0; part < 4; ++part) {
        const auto value = [&](std::size_t line, std::size_t place) {
          return static_cast<float>(picture.data[(line * std::size_t(picture.width) + place) * 4 + part]);
        };
        // The result stays between the inputs, so adding 0.5 rounds without exceeding 255.
        const auto mix = [](float a, float b, float share) { return a + (b - a) * share; };
        *out++ = static_cast<std::uint8_t>(
            mix(mix(value(row.low, column.low), value(row.low, column.high), column.share),
                mix(value(row.high, column.low), value(row.high, column.high), column.share), row.share) +
            0.5f);
      }
    }
  }
  return scaled;
}

}  // namespace engine
