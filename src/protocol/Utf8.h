#pragma once

#include <string>
#include <string_view>

namespace corvane {

/// Checks whether the text is valid UTF-8. Fast for ASCII.
bool IsUtf8(std::string_view text);
/// Replaces invalid parts with U+FFFD.
std::string MendUtf8(std::string_view text);

}  // namespace corvane
