/*
 * Turns milliseconds or seconds since 1970 into dates, with range and NaN checks before the
 * arithmetic.
 */
#include "foundation/TimeTools.h"

#include "foundation/Errors.h"

namespace corvane {

DateTime TimeTools::JavaMillisecondsToDateTime(std::int64_t milliseconds) {
  // Limits the count so that its ticks stay within MaxTicks.
  constexpr std::int64_t most = DateTime::MaxTicks / TimeSpan::TicksPerMillisecond;
  if (milliseconds > most || milliseconds < -most)
    throw OverflowError("No date exists " + std::to_string(milliseconds) + " ms from 1970");
  return javaStartDate + TimeSpan::FromMilliseconds(milliseconds);
}

DateTime TimeTools::FromDouble(double seconds) {
  if (std::isnan(seconds)) throw ArgumentError("Cannot make a date from NaN");
  // Rounding comes before truncation: 1.0006 seconds give 1001 ms, not 1000.
  return JavaMillisecondsToDateTime(TruncateToInt64(RoundHalfEven(seconds * 1000)));
}

}  // namespace corvane
