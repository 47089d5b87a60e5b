#pragma once

#include <filesystem>

#include "assets/Bundle.h"

namespace corvane::content {

/// Runs the steps over the folder `content/` and writes what ships with the program and the bundles with their manifest
/// to `target`, which then holds `builtin/` and `bundles/`. What has not changed is left alone. Throws Error, naming
/// the file, when something is wrong.
void Pack(const std::filesystem::path& content, const std::filesystem::path& target,
          Bundle::Packing packing = Bundle::Packing::Quick);

}  // namespace corvane::content
