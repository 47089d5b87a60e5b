#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>

#include "engine/drawing/Texture.h"

namespace corvane {

/// Stores pixels without compression. The bundle compresses them better than PNG and ten times as fast to read.
std::string StorePicture(const engine::Pixels& pixels);

/// Reads this format, PNG, JPEG and WebP. Throws FormatError for other data.
engine::Pixels ReadPicture(std::span<const std::uint8_t> data);

/// Creates a texture. `again` must return the complete data again. In this format the beginning of the data is enough,
/// because the pixels are only read when needed.
std::shared_ptr<const engine::Texture> ReadTexture(std::span<const std::uint8_t> data,
                                                   std::function<engine::Pixels()> again);

}  // namespace corvane
