#pragma once

#include <cstdint>
#include <functional>

#include "foundation/DateTime.h"

namespace corvane {

/// The game server's time, which every timer of the game reads: set by the server and carried on by the clock of the
/// process, so that changing the device's date does nothing. It stands still until the first synchronisation, and from
/// going to the background until the next one.
struct ClientTime {
  static DateTime CurrentTime();
  /// Asks the server. The callback hears whether it answered.
  static void SyncClientTime(std::function<void(bool success)> callback = nullptr);
  /// The server said so.
  static void Set(DateTime now);
  static void OnBackgrounded();

  /// The next midnight.
  static DateTime NextRolloverTime();
  static TimeSpan TimeTillNextRollover() { return NextRolloverTime() - CurrentTime(); }

  /// By how much testers have moved the server's time.
  static std::int32_t DEBUG_GetOffsetSeconds();
};

}  // namespace corvane
