#pragma once

#include <source_location>
#include <string_view>
#include <type_traits>

namespace corvane {

/// Checks assumptions. A failed check is logged, and the program continues with the caller's fallback.
class PowerDebug {
 public:
  using Where = std::source_location;

  /// Returns the condition.
  static bool Verify(bool condition, std::string_view message = "Unexplained", Where where = Where::current()) {
    return condition || Fail(message, where);
  }
  /// Builds the message only if the check fails.
  template <class Builder>
  requires std::is_invocable_v<Builder>
  static bool Verify(bool condition, const Builder& message, std::source_location where = Where::current()) {
    return condition || Fail(message(), where);
  }

 private:
  static bool Fail(std::string_view message, const Where& where);  ///< always returns false
};

}  // namespace corvane
