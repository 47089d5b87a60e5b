#pragma once

#include <cstdint>

#include "foundation/DateTime.h"

namespace corvane::realm {

/// A player's progress in the calendars of login rewards.
struct Calendars {
  std::uint8_t newPlayer = 0, month = 0, lapsed = 0;  ///< rewards received
  DateTime lastVisit;                                 ///< unset before the first login
  DateTime returned;                                  ///< date of the return after a long absence
};

}  // namespace corvane::realm
