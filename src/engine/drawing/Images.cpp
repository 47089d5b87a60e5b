/*
 * Converts between encoded images and tightly packed RGBA rows. Reading recognises the format from
 * the content, decodes it with SDL_image and converts whatever layout results, while writing goes
 * through libpng's simplified interface. Failures of either library become exceptions.
 */
#include <SDL_image.h>
#include <png.h>

#include "engine/drawing/Display.h"
#include "foundation/Errors.h"

namespace engine {

Pixels ReadImage(std::span<const std::uint8_t> bytes) {
  using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;
  const std::unique_ptr<SDL_RWops, int (*)(SDL_RWops*)> source(
      SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), SDL_RWclose);
  // These checks put the stream back to where it was, so the loader still starts at the first
  // byte.
  if (!source || !(IMG_isPNG(source.get()) || IMG_isJPG(source.get()) || IMG_isWEBP(source.get())))
    throw corvane::FormatError("Not a PNG, JPEG or WebP image");
  // The 0 leaves the stream open, because `source` closes it.
  const Surface loaded(IMG_Load_RW(source.get(), 0), SDL_FreeSurface);
  if (!loaded) throw corvane::FormatError(std::string("Broken image: ") + IMG_GetError());
  // RGBA32 means the byte order R, G, B, A in memory on every processor.
  const Surface converted(SDL_ConvertSurfaceFormat(loaded.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
  if (!converted) throw corvane::FormatError(std::string("Unusable image: ") + SDL_GetError());

  Pixels pixels{converted->w, converted->h, {}};
  const std::size_t rowBytes = std::size_t(converted->w) * 4;
  pixels.data.resize(rowBytes * std::size_t(converted->h));
  // Rows are copied one by one because a surface may pad them, which makes its pitch larger than
  // rowBytes.
  for (std::size_t y = 0; y < std::size_t(converted->h); ++y)
    std::memcpy(pixels.data.data() + y * rowBytes,
                static_cast<const std::uint8_t*>(converted->pixels) + y * std::size_t(converted->pitch), rowBytes);
  return pixels;
}

std::vector<std::uint8_t> WritePng(const Pixels& pixels) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = static_cast<png_uint_32>(pixels.width);
  image.height = static_cast<png_uint_32>(pixels.height);
  image.format = PNG_FORMAT_RGBA;
  image.flags = PNG_IMAGE_FLAG_FAST;
  // This is an upper bound for the encoded size. The call below replaces `size` by the real one,
  // to which the buffer then shrinks.
  std::vector<std::uint8_t> png(PNG_IMAGE_PNG_SIZE_MAX(image));
  png_alloc_size_t size = png.size();
  if (!png_image_write_to_memory(&image, png.data(), &size, 0, pixels.data.data(), 0, nullptr))
    throw corvane::Error(std::string("Cannot write a PNG: ") + image.message);
  png.resize(size);
  return png;
}

}  // namespace engine
