#pragma once

#include "foundation/Clock.h"
#include "foundation/TimeTools.h"

namespace corvane {

/// Until the next noon of that day. What is open and what things cost depends on the day of the week.
inline void SkipTo(DayOfWeek day) {
  const DateTime now = Clock::UtcNow();
  Clock::Skip(TimeTools::GetNextDateForDayOfWeek(now, day, 12) - now);
}

}  // namespace corvane
