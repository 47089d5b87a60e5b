#pragma once

#include <span>
#include <string_view>

namespace corvane {

struct MessageClass;

/// What the generated code tells the registries.
struct Domains {
  static const std::span<const std::span<const MessageClass* const>* const> All;
  static const std::string_view Fingerprint;
};

}  // namespace corvane
