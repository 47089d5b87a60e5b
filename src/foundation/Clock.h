#pragma once

#include "foundation/DateTime.h"

namespace corvane {

/// The one clock of the process, also for the realm when it runs inside the tests. Any thread.
/// Tests skip ahead, so that nobody has to wait for minutes to pass.
class Clock {
 public:
  /// Real time since the process started; no pause and no time scale touches it.
  static double Seconds();
  static DateTime UtcNow();
  static void Skip(TimeSpan span);
};

}  // namespace corvane
