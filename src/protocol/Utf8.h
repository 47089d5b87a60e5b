#pragma once

#include <string>
#include <string_view>

namespace corvane {

/// Whether the text is well-formed; quick for the common ASCII.
bool IsUtf8(std::string_view text);
/// The text with U+FFFD for everything that is not.
std::string MendUtf8(std::string_view text);

}  // namespace corvane
