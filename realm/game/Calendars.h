#pragma once

#include <cstdint>

#include "foundation/DateTime.h"

namespace corvane::realm {

/// How far a player has come in the calendars of gifts.
struct Calendars {
  std::uint8_t newPlayer = 0, month = 0, lapsed = 0;  ///< gifts had so far
  DateTime lastVisit;                                 ///< unset: none since the account was made
  DateTime returned;                                  ///< after a long absence
};

}  // namespace corvane::realm
