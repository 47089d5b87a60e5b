#pragma once

#include "foundation/DateTime.h"

namespace corvane {

/// The clock of the process. A realm inside the tests reads the same one. Tests can skip ahead. Any thread.
class Clock {
 public:
  /// Seconds since the process started. Pauses, the time scale of the game and a sleeping device do not stop them.
  static double Seconds();
  static DateTime UtcNow();
  static void Skip(TimeSpan span);
};

}  // namespace corvane
