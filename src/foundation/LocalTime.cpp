#include "foundation/LocalTime.h"

#include <algorithm>
#include <ctime>

#include "foundation/TimeTools.h"

namespace corvane {

DateTime LocalTime(DateTime date) {
  const std::time_t seconds = TimeTools::GetUnixTimeStampUTCSeconds(date);
  std::tm local{};
  if (!localtime_r(&seconds, &local)) return date;
  // Unset dates are at the limits of the range.
  const std::int64_t ticks = date.ticks + TimeSpan::FromSeconds(local.tm_gmtoff).ticks;
  return {std::clamp<std::int64_t>(ticks, 0, DateTime::MaxTicks)};
}

}  // namespace corvane
