#pragma once

#include <string>

namespace engine {

/// Returns false if the system has no clipboard.
bool CopyToClipboard(const std::string& text);

}  // namespace engine
