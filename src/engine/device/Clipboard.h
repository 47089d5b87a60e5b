#pragma once

#include <string>

namespace engine {

/// Lets the player paste the text anywhere. False when the system has no clipboard.
bool CopyToClipboard(const std::string& text);

}  // namespace engine
