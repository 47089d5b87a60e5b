#pragma once

#include <span>
#include <string_view>

namespace corvane {

struct MessageClass;

/// What the generated code tells the registries.
struct Domains {
  /// The classes of each domain, with a null behind the last.
  static const std::span<const MessageClass* const* const> All;
  static const std::string_view Fingerprint;
};

}  // namespace corvane
