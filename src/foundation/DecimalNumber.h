#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace corvane {

/// How a language writes numbers.
struct NumberSigns {
  std::string decimalMark = ".";
  std::string groupMark = ",";
  int lastGroup = 3;
  int otherGroups = 3;
  std::string percent = "%";  ///< with the blank before it, where there is one
};

/// A number as its decimal digits, which is how all its written forms are made: 12.5 is written as 13 without decimals,
/// and 0.1f as 0.1.
class DecimalNumber {
 public:
  explicit DecimalNumber(std::int64_t value);
  explicit DecimalNumber(double value);  ///< 15 digits
  explicit DecimalNumber(float value);   ///< 7 digits

  /// N2 and F2 (with and without groups, two decimals), D3 (a whole number of at least three digits), P0 (per cent),
  /// or a pattern such as #,##0.0#; empty for the plain form. Throws FormatError for any other.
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

  std::string digits_;  // without zeros at either end; empty for 0
  int point_ = 0;       // so many digits stand before the decimal mark; may lie outside the digits
  int precision_ = 0;   // of a whole number 0
  bool negative_ = false;
  std::string special_;  // "NaN", "Infinity"
};

}  // namespace corvane
