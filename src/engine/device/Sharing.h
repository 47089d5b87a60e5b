#pragma once

#include <filesystem>
#include <string>

namespace engine {

/// Lets the player send a file with a text to others. Where the system has no way for that, the file opens and the text
/// can be pasted.
void ShareFile(const std::filesystem::path& file, const std::string& text);

}  // namespace engine
