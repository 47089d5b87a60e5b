#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace corvane {
struct MessageClass;
}

namespace corvane::realm {

/// A fault that affects the next requests.
struct Fault {
  enum class Kind : std::uint8_t {
    Refuse,  ///< answered with `reason`; nothing happens
    Delay,   ///< answered after `seconds`
    Drop,    ///< neither executed nor answered
    Garble,  ///< executed, but the answer is unreadable
    HangUp,  ///< the connection is closed; see `reason`
    Twice,   ///< executed once, answered twice
    Push,    ///< an empty message of the class `push` is sent before the answer
  };
  static constexpr int Always = -1;

  Kind kind = Kind::Refuse;
  /// Affected class, such as `&QxStore_PurchaseOfferRequest::Class`; null for any.
  const MessageClass* request = nullptr;
  int times = 1;
  /// For `Refuse`, the reason in the answer. For `HangUp`, "done" closes the connection after the request was executed,
  /// "answered" after it was answered, and any other text without executing it.
  std::string reason = "refused";
  double seconds = 0;
  const MessageClass* push = nullptr;

  /// Parses "delay=20:QxPerformance_PingRequest:3": kind, value, class and number of times. Only the kind is required.
  /// Throws FormatError if a part is invalid.
  static Fault Parse(std::string_view text);
};

}  // namespace corvane::realm
