#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>

#include "engine/drawing/Texture.h"

namespace corvane {

/// The form in which bundles hold pictures: plain pixels, which the bundle then packs smaller than a PNG and unpacks
/// ten times as fast.
std::string StorePicture(const engine::Pixels& pixels);

/// Reads that form, PNG, JPEG and WebP; throws FormatError for anything else.
engine::Pixels ReadPicture(std::span<const std::uint8_t> data);

/// The same to be drawn; `again` reads it once more. Of the form above the beginning is enough: then the pixels are
/// read once they are wanted.
std::shared_ptr<const engine::Texture> ReadTexture(std::span<const std::uint8_t> data,
                                                   std::function<engine::Pixels()> again);

}  // namespace corvane
