#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "engine/drawing/Texture.h"

namespace corvane {

/// The form in which bundles hold pictures: plain pixels, which the bundle then packs smaller than a PNG and unpacks
/// ten times as fast.
std::string StorePicture(const engine::Pixels& pixels);

/// Reads that form, PNG, JPEG and WebP; throws FormatError for anything else.
engine::Pixels ReadPicture(std::span<const std::uint8_t> data);

}  // namespace corvane
