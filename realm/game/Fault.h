#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace corvane {
struct MessageClass;
}

namespace corvane::realm {

/// What shall go wrong with the requests that arrive next.
struct Fault {
  enum class Kind : std::uint8_t {
    Refuse,  ///< answered with `reason`, nothing done
    Delay,   ///< answered after `seconds`
    Drop,    ///< neither done nor answered
    Garble,  ///< done, but the answer cannot be read
    HangUp,  ///< the connection ends instead
    Twice,   ///< done, and answered once more
    Push,    ///< an empty message of the class `push` comes before the answer
  };
  static constexpr int Always = -1;

  Kind kind = Kind::Refuse;
  const MessageClass* request = nullptr;  ///< the class it is for, `&QxStore_PurchaseOfferRequest::Class`; null: any
  int times = 1;
  std::string reason = "refused";
  double seconds = 0;
  const MessageClass* push = nullptr;

  /// Reads "delay=20:QxPerformance_PingRequest:3": kind, value, class and times, where all but the kind may be missing.
  /// Throws FormatError, also for a class that does not travel this way.
  static Fault Parse(std::string_view text);
};

}  // namespace corvane::realm
