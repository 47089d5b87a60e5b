#pragma once

#include <cstdint>

#include "foundation/DateTime.h"

namespace corvane::realm {

/// Returns the time in the realm, which testers can change. Only for the realm's thread.
DateTime Now();
/// Returns 0 if the date has passed.
double SecondsUntil(DateTime date);
std::int32_t TimeOffset();  ///< in seconds
void SetTimeOffset(std::int32_t seconds);

}  // namespace corvane::realm
