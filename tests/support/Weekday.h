#pragma once

#include "foundation/Clock.h"
#include "foundation/TimeTools.h"

namespace corvane {

/// Skips to the next noon of that weekday, since opening times and prices depend on it.
inline void SkipTo(DayOfWeek day) {
  const DateTime now = Clock::UtcNow();
  Clock::Skip(TimeTools::GetNextDateForDayOfWeek(now, day, 12) - now);
}

}  // namespace corvane
