#pragma once

#include "foundation/DateTime.h"

namespace corvane {

/// Converts a UTC date to the player's time zone. Use it only for texts; everything else is in UTC.
DateTime LocalTime(DateTime date);

}  // namespace corvane
