#pragma once

#include <cstdint>
#include <functional>

#include "foundation/DateTime.h"

namespace corvane {

/// The game server's time, used by all timers. Changes of the device's date have no effect on it, because the process
/// clock advances it. It stands still before the first synchronisation.
struct ClientTime {
  static DateTime CurrentTime();
  /// Requests the time from the server. The callback receives whether it answered.
  static void SyncClientTime(std::function<void(bool success)> callback = nullptr, bool belongsToLogin = false);
  /// Called when the server sends its time.
  static void Set(DateTime now);

  /// Returns the next midnight.
  static DateTime NextRolloverTime();
  static TimeSpan TimeTillNextRollover() { return NextRolloverTime() - CurrentTime(); }

  /// The shift of the server's clock set by testers.
  static std::int32_t DEBUG_GetOffsetSeconds();
};

}  // namespace corvane
