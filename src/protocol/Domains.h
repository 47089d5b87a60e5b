#pragma once

#include <span>
#include <string_view>

namespace corvane {

struct MessageClass;

/// Registers the generated classes.
struct Domains {
  /// The classes of each domain. Each list ends with null.
  static const std::span<const MessageClass* const* const> All;
  static const std::string_view Fingerprint;
};

}  // namespace corvane
