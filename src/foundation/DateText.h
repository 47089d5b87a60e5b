#pragma once

#include <array>
#include <string>
#include <string_view>

#include "foundation/DateTime.h"

namespace corvane {

/// How a language writes dates.
struct DateNames {
  std::array<std::string, 12> months, shortMonths;
  std::array<std::string, 7> weekdays, shortWeekdays;  ///< from Sunday
  std::array<std::string, 2> halfDays;                 ///< before and after noon
  // Patterns of the language's own.
  std::string shortDate, longDate, shortTime, longTime;
};

/// By a pattern such as "d MMM yyyy, HH:mm" or by one letter: d and D for the date, t and T for the time, g, G and F
/// for both, in the language's own order; empty is G. Throws FormatError for another letter.
std::string DateText(DateTime date, std::string_view form, const DateNames& names);

}  // namespace corvane
