#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace corvane {

/// The signs that a language uses in numbers.
struct NumberSigns {
  std::string decimalMark = ".";
  std::string groupMark = ",";
  int lastGroup = 3;
  int otherGroups = 3;
  std::string percent = "%";  ///< includes the space before it, if the language has one
};

/// A number as decimal digits. All formats are based on them: 12.5 is written as 13 without decimals, 0.1f as 0.1.
class DecimalNumber {
 public:
  explicit DecimalNumber(std::int64_t value);
  explicit DecimalNumber(double value);  ///< keeps 15 digits
  explicit DecimalNumber(float value);   ///< keeps 7 digits

  /// Formats are N2 and F2 (two decimals, with and without groups), D3 (a whole number with at least three digits), P0
  /// (per cent), and patterns such as #,##0.0#. Empty gives the plain form. Throws FormatError for other formats.
  std::string Format(std::string_view form, const NumberSigns& signs) const;

 private:
  DecimalNumber(double value, int precision);

  std::string Plain(const NumberSigns& signs) const;
  std::string BySections(std::string_view pattern, const NumberSigns& signs) const;
  std::string Pattern(std::string_view pattern, const NumberSigns& signs) const;
  DecimalNumber Rounded(int decimals) const;
  std::string WholePart(int fewestDigits, const NumberSigns* groups) const;
  std::string Decimals(int fewest, int most) const;
  std::string Signed(std::string text) const { return negative_ && !digits_.empty() ? '-' + text : text; }

  std::string digits_;  // without leading and trailing zeros; empty for 0
  int point_ = 0;       // number of digits before the decimal mark; may be negative or larger than the number of digits
  int precision_ = 0;   // number of significant digits; 0 for whole numbers
  bool negative_ = false;
  std::string special_;  // "NaN", "Infinity" or "-Infinity"
};

}  // namespace corvane
