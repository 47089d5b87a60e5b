#pragma once

#include <string_view>

namespace corvane {

/// The switch of a layer of developers' texts, which no part of this build writes to.
struct DebugOverlay {
  /// "on" and "off" are kept and told to the player. False for what is neither that nor one of its topics.
  static bool ShowTextToType(std::string_view text);
};

}  // namespace corvane
