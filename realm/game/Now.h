#pragma once

#include <cstdint>

#include "foundation/DateTime.h"

namespace corvane::realm {

/// What time it is in the realm. Testers move it away from the clock that all share. On the realm's loop only.
DateTime Now();
/// 0 if the date has passed.
double SecondsUntil(DateTime date);
std::int32_t TimeOffset();  ///< in seconds
void SetTimeOffset(std::int32_t seconds);

}  // namespace corvane::realm
