#pragma once

#include <filesystem>
#include <string>

namespace engine {

/// Lets the player share a file with a text. If the system has no such function, it opens the file and copies the text
/// to the clipboard.
void ShareFile(const std::filesystem::path& file, const std::string& text);

}  // namespace engine
