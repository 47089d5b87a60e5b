/*
 * Writes a date by walking over a pattern and replacing runs of letters with parts of the date.
 * Single-letter forms are first exchanged for the patterns of the language, then take the same
 * path.
 */
#include "foundation/DateText.h"

#include "foundation/Errors.h"

namespace corvane {
namespace {

// Adds leading zeros but never shortens: 7 with two digits gives "07", 2024 with one digit stays
// "2024".
std::string Padded(int number, std::size_t digits) {
  std::string text = std::to_string(number);
  if (text.size() < digits) text.insert(0, digits - text.size(), '0');
  return text;
}

/// Writes one part of the date, chosen by its pattern letter and the number of repetitions. Empty for other letters.
std::optional<std::string> Part(DateTime date, char letter, std::size_t length, const DateNames& names) {
  // `Weekday` starts at Sunday with 0 and fits the name tables directly. Months count from 1, so
  // they need the shift.
  const auto weekday = static_cast<std::size_t>(date.Weekday());
  const auto month = static_cast<std::size_t>(date.Month() - 1);
  switch (letter) {
    case 'd':
      return length <= 2   ? Padded(date.Day(), length)
             : length == 3 ? names.shortWeekdays[weekday]
                           : names.weekdays[weekday];
    case 'M':
      return length <= 2 ? Padded(date.Month(), length) : length == 3 ? names.shortMonths[month] : names.months[month];
    case 'y':
      return length <= 2 ? Padded(date.Year() % 100, length) : Padded(date.Year(), length);
    case 'H':
      return Padded(date.Hour(), length);
    case 'h':
      // Maps 24 hours to 12 without a 0: hour 0 gives 12, 12 stays 12 and 13 gives 1.
      return Padded((date.Hour() + 11) % 12 + 1, length);
    case 'm':
      return Padded(date.Minute(), length);
    case 's':
      return Padded(date.Second(), length);
    case 't':
      return names.halfDays[date.Hour() >= 12];
    default:
      return std::nullopt;
  }
}

std::string ByPattern(DateTime date, std::string_view pattern, const DateNames& names) {
  std::string text;
  for (std::size_t i = 0; i < pattern.size();) {
    const char c = pattern[i];
    if (c == '\'' || c == '"') {
      // Quoted text is copied without its quotes. If the closing quote is missing, the rest of the
      // pattern counts as quoted, and `i` moves past the end, which stops the loop.
      const std::size_t end = std::min(pattern.find(c, i + 1), pattern.size());
      text += pattern.substr(i + 1, end - i - 1);
      i = end + 1;
      continue;
    }
    const std::size_t length = std::min(pattern.find_first_not_of(c, i), pattern.size()) - i;
    // Characters without a meaning, such as separators, are copied as often as they occur.
    text += Part(date, c, length, names).value_or(std::string(length, c));
    i += length;
  }
  return text;
}

}  // namespace

std::string DateText(DateTime date, std::string_view form, const DateNames& names) {
  // Length decides between the two kinds of form: "d" is the short date of the language, while
  // "dd" is a pattern for the day.
  if (form.size() > 1) return ByPattern(date, form, names);
  const auto both = [&](const std::string& day, const std::string& time) {
    return ByPattern(date, day, names) + ' ' + ByPattern(date, time, names);
  };
  switch (form.empty() ? 'G' : form[0]) {
    case 'd':
      return ByPattern(date, names.shortDate, names);
    case 'D':
      return ByPattern(date, names.longDate, names);
    case 't':
      return ByPattern(date, names.shortTime, names);
    case 'T':
      return ByPattern(date, names.longTime, names);
    case 'g':
      return both(names.shortDate, names.shortTime);
    case 'G':
      return both(names.shortDate, names.longTime);
    case 'F':
      return both(names.longDate, names.longTime);
    default:
      throw FormatError("Unknown date format '" + std::string(form) + "'.");
  }
}

}  // namespace corvane
