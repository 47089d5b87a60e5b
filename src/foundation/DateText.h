#pragma once

#include <array>
#include <string>
#include <string_view>

#include "foundation/DateTime.h"

namespace corvane {

/// Names and patterns for the dates of a language.
struct DateNames {
  std::array<std::string, 12> months, shortMonths;
  std::array<std::string, 7> weekdays, shortWeekdays;  ///< starting with Sunday
  std::array<std::string, 2> halfDays;                 ///< AM and PM
  std::string shortDate, longDate, shortTime, longTime;
};

/// The format is a pattern such as "d MMM yyyy, HH:mm" or a single letter: d or D for the date, t or T for the time, g,
/// G or F for both. Empty means G. Throws FormatError for other letters.
std::string DateText(DateTime date, std::string_view form, const DateNames& names);

}  // namespace corvane
