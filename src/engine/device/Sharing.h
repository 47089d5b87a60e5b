#pragma once

#include <filesystem>
#include <string>

namespace engine {

/// Shares a file with a text. This system has no function for it, so the file is opened and the text copied to the
/// clipboard.
void ShareFile(const std::filesystem::path& file, const std::string& text);

}  // namespace engine
