#pragma once

#include <string_view>

namespace corvane {

/// Switches texts for developers, which this build does not have.
struct DebugOverlay {
  /// Stores "on" and "off" and tells the player. Returns false for unknown texts.
  static bool ShowTextToType(std::string_view text);
};

}  // namespace corvane
