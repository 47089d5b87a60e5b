#pragma once

#include <filesystem>

#include "assets/Bundle.h"

namespace corvane::content {

/// Converts the folder `content/` and writes the folders `builtin/` and `bundles/` to `target`. Does not touch
/// unchanged bundles. Throws Error with the file name if something is wrong.
void Pack(const std::filesystem::path& content, const std::filesystem::path& target,
          Bundle::Packing packing = Bundle::Packing::Quick);

}  // namespace corvane::content
