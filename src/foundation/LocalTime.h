#pragma once

#include "foundation/DateTime.h"

namespace corvane {

/// What the clock on the player's wall shows at that moment. Only for texts: all else counts in UTC.
DateTime LocalTime(DateTime date);

}  // namespace corvane
