/*
 * Writes numbers from decimal digits instead of binary values. A number is held as 0.DIGITS times
 * ten to the power of `point_`, without trailing zeros: 1200 is "12" with point 4, 0.05 is "5"
 * with point -1, and zero has no digits. `Format` chooses between a standard form and a custom
 * pattern. Both round a copy first and then build the whole part and the decimals from its digits.
 */
#include "foundation/DecimalNumber.h"

#include <charconv>

#include "foundation/Errors.h"
#include "foundation/NumberText.h"

namespace corvane {
namespace {

/// Finds the end of the first section of a pattern. Separators in quotes do not count.
std::size_t SectionEnd(std::string_view pattern) {
  std::size_t at = 0;
  for (; at < pattern.size() && pattern[at] != ';'; ++at) {
    const char c = pattern[at];
    // Skips the escaped character. This or an unclosed quote can push `at` beyond the end, so the
    // result is clamped.
    if (c == '\\') ++at;
    if (c == '\'' || c == '"') at = std::min(pattern.find(c, at + 1), pattern.size());
  }
  return std::min(at, pattern.size());
}

}  // namespace

DecimalNumber::DecimalNumber(std::int64_t value) : digits_(std::to_string(value)), negative_(value < 0) {
  // Removing the sign from the text also works for the smallest 64-bit value, which has no
  // positive counterpart.
  if (negative_) digits_.erase(0, 1);
  if (value != 0) point_ = static_cast<int>(digits_.size());
  digits_.erase(digits_.find_last_not_of('0') + 1);
}

DecimalNumber::DecimalNumber(double value) : DecimalNumber(value, 15) {}
// Seven significant digits hide the noise of the conversion: 0.1f is about 0.100000001 as a double
// but is written as 0.1.
DecimalNumber::DecimalNumber(float value) : DecimalNumber(static_cast<double>(value), 7) {}

DecimalNumber::DecimalNumber(double value, int precision) : precision_(precision), negative_(std::signbit(value)) {
  if (!std::isfinite(value)) {
    special_ = ToText(value);
    return;
  }
  // d.ddde+xx
  char buffer[32];
  // One digit stands before the point, so `precision - 1` decimals give `precision` significant
  // digits. 1234.5 arrives as 1.2345...e+03 and is stored as "12345" with point 4.
  const auto end =
      std::to_chars(buffer, buffer + sizeof buffer, std::abs(value), std::chars_format::scientific, precision - 1).ptr;
  const std::string_view text(buffer, static_cast<std::size_t>(end - buffer));
  const std::size_t exponent = text.find('e');
  digits_ = text[0];
  digits_ += text.substr(2, exponent - 2);
  digits_.erase(digits_.find_last_not_of('0') + 1);
  point_ = digits_.empty() ? 0 : 1 + *ParseInteger<int>(text.substr(exponent + 1));
}

std::string DecimalNumber::Format(std::string_view form, const NumberSigns& signs) const {
  if (!special_.empty()) return special_;
  if (form.empty()) return Plain(signs);
  // Clearing bit 0x20 makes "n0" and "N0" the same form.
  const auto letter = static_cast<char>(form[0] & ~0x20);
  // A standard form is one letter with at most two digits after it. Anything else, such as "0.##",
  // is a custom pattern.
  if (letter < 'A' || letter > 'Z' || form.size() > 3 || form.find_first_not_of("0123456789", 1) != form.npos)
    return BySections(form, signs);

  // -1 means that no count was given, which must stay distinct from 0: "N" writes two decimals,
  // "N0" none.
  const int places = ParseInteger<int>(form.substr(1)).value_or(-1);
  const int decimals = places < 0 ? 2 : places;
  const auto fixed = [&](const DecimalNumber& number, const NumberSigns* groups) {
    const DecimalNumber rounded = number.Rounded(decimals);
    std::string text = rounded.WholePart(1, groups);
    if (decimals > 0) text += signs.decimalMark + rounded.Decimals(decimals, decimals);
    return rounded.Signed(std::move(text));
  };
  switch (letter) {
    case 'N':
      return fixed(*this, &signs);
    case 'F':
      return fixed(*this, nullptr);
    case 'P': {
      DecimalNumber percent = *this;
      // Moving the point by two multiplies by 100 without a rounding error: 0.256 becomes 25.6,
      // and "P0" writes 26. Zero has to keep its point at 0.
      if (!digits_.empty()) percent.point_ += 2;
      return fixed(percent, &signs) + signs.percent;
    }
    case 'G':
      if (places <= 0) return Plain(signs);
      break;
    case 'D':
      // Floats and doubles carry a precision above 0, so they are refused here.
      if (precision_ == 0) return Signed(WholePart(std::max(places, 1), nullptr));
      break;
  }
  throw FormatError("Unknown number format '" + std::string(form) + "'.");
}

std::string DecimalNumber::Plain(const NumberSigns& signs) const {
  // Very large or small values switch to the exponent form. As a double, 0.0001 has point -3 and
  // stays plain, while 0.00001 has point -4 and becomes "1E-05".
  if (precision_ != 0 && (point_ > precision_ || point_ <= -4)) {
    std::string text = digits_.substr(0, 1);
    if (digits_.size() > 1) text += signs.decimalMark + digits_.substr(1);
    const int exponent = point_ - 1;
    text += exponent < 0 ? "E-" : "E+";
    if (std::abs(exponent) < 10) text += '0';
    return Signed(text + std::to_string(std::abs(exponent)));
  }
  std::string text = WholePart(1, nullptr);
  const std::string decimals = Decimals(0, 1000);
  return Signed(decimals.empty() ? text : text + signs.decimalMark + decimals);
}

/// Chooses from "positive;negative;zero". The first section replaces missing or empty ones.
std::string DecimalNumber::BySections(std::string_view pattern, const NumberSigns& signs) const {
  const std::string_view first = pattern.substr(0, SectionEnd(pattern));
  std::string_view section = first;
  // Counts the sections to skip: two for zero, one for negative numbers, none for the rest. With
  // "0;(0)" the value -5 uses "(0)" and gives "(5)".
  for (int i = digits_.empty() ? 2 : negative_; i > 0; --i) {
    pattern.remove_prefix(std::min(section.size() + 1, pattern.size()));
    section = pattern.substr(0, SectionEnd(pattern));
  }
  if (section.empty()) return Pattern(first, signs);
  DecimalNumber number = *this;
  number.negative_ &= section.data() == first.data();  // the other sections contain the sign themselves
  return number.Pattern(section, signs);
}

/// Puts the digits into the places of the pattern and copies all other characters.
std::string DecimalNumber::Pattern(std::string_view pattern, const NumberSigns& signs) const {
  const std::size_t point = std::min(pattern.find('.'), pattern.size());
  const std::string_view whole = pattern.substr(0, point);
  const std::string_view decimals = pattern.substr(point);
  const auto count = [](std::string_view text, std::string_view what) {
    return static_cast<int>(std::count_if(text.begin(), text.end(), [&](char c) { return what.find(c) != what.npos; }));
  };

  DecimalNumber number = *this;
  // Must happen before rounding, so that the decimals of the percentage are the ones rounded.
  if (pattern.find('%') != pattern.npos && !digits_.empty()) number.point_ += 2;
  number = number.Rounded(count(decimals, "0#"));
  // Places from the first 0 onwards must be filled, so "#,##0" needs one whole digit. In the
  // decimals the last 0 sets the minimum: "0.0#" writes at least one decimal and at most two.
  const std::size_t firstZero = std::min(whole.find('0'), whole.size());
  const std::string wholePart =
      number.WholePart(count(whole.substr(firstZero), "0#"), whole.find(',') == whole.npos ? nullptr : &signs);
  const std::size_t lastZero = decimals.rfind('0');
  const int fewest = lastZero == decimals.npos ? 0 : count(decimals.substr(0, lastZero + 1), "0#");
  const std::string decimalPart = number.Decimals(fewest, count(decimals, "0#"));

  std::string text;
  // The whole part is written in one piece at its first place, and later places add nothing. That
  // way 1234 keeps all its digits even with the pattern "0".
  bool wholeWritten = false, decimalsWritten = false;
  for (std::size_t i = 0; i < pattern.size(); ++i) {
    const char c = pattern[i];
    if (c == '.' && i == point) {
      if (!wholeWritten) text += wholePart;
      wholeWritten = true;
      // Without decimals the mark is dropped too, so "0.##" writes 3 and not "3.".
      if (!decimalPart.empty()) text += signs.decimalMark + decimalPart;
      decimalsWritten = true;
    } else if (c == '0' || c == '#') {
      if (!wholeWritten && !decimalsWritten) text += wholePart;
      wholeWritten = true;
    } else if (c == '\'' || c == '"') {
      const std::size_t end = std::min(pattern.find(c, i + 1), pattern.size());
      text += pattern.substr(i + 1, end - i - 1);
      i = end;
    } else if (c == '%') {
      text += signs.percent;
    } else if (c == '\\' && i + 1 < pattern.size()) {
      text += pattern[++i];
    } else if (c != ',') {
      text += c;
    }
  }
  return number.Signed(std::move(text));
}

DecimalNumber DecimalNumber::Rounded(int decimals) const {
  DecimalNumber number = *this;
  // Number of leading digits that survive. A negative count means that the value is too small to
  // round up, so it becomes zero.
  const int kept = point_ + decimals;
  if (kept >= static_cast<int>(digits_.size())) return number;
  // Works on the digits without the sign, so halves move away from zero.
  const bool up = kept >= 0 && digits_[static_cast<std::size_t>(kept)] >= '5';
  number.digits_.resize(static_cast<std::size_t>(std::max(kept, 0)));
  if (up) {
    std::string& digits = number.digits_;
    while (!digits.empty() && digits.back() == '9') digits.pop_back();
    // All kept digits were nines or none were kept, so the carry becomes a new leading digit.
    // 9.996 with two decimals turns into "1" with point 2, which is 10.00.
    if (digits.empty()) {
      digits = "1";
      ++number.point_;
    } else {
      ++digits.back();
    }
  }
  // Restores the stored form: no trailing zeros, and point 0 for zero.
  number.digits_.erase(number.digits_.find_last_not_of('0') + 1);
  if (number.digits_.empty()) number.point_ = 0;
  return number;
}

std::string DecimalNumber::WholePart(int fewestDigits, const NumberSigns* groups) const {
  std::string text = digits_.substr(0, static_cast<std::size_t>(std::max(point_, 0)));
  // Puts back the trailing zeros that storage leaves out: "12" with point 4 becomes "1200".
  if (point_ > 0) text.resize(static_cast<std::size_t>(point_), '0');
  if (static_cast<int>(text.size()) < fewestDigits)
    text.insert(0, static_cast<std::size_t>(fewestDigits) - text.size(), '0');
  if (!groups) return text;
  // Works from right to left, so an inserted mark does not shift the positions still to come. With
  // sizes 3 and 2, 1234567 gets marks at 4 and 2 and becomes 12,34,567. `otherGroups` must be
  // above 0 for the loop to end.
  int at = static_cast<int>(text.size()) - groups->lastGroup;
  for (; at > 0; at -= groups->otherGroups) text.insert(static_cast<std::size_t>(at), groups->groupMark);
  return text;
}

std::string DecimalNumber::Decimals(int fewest, int most) const {
  std::string text;
  // A negative point stands for zeros between the decimal mark and the first digit: "5" with point
  // -1 gives "05".
  if (point_ < 0 && !digits_.empty()) text.assign(static_cast<std::size_t>(-point_), '0');
  if (point_ < static_cast<int>(digits_.size())) text += digits_.substr(static_cast<std::size_t>(std::max(point_, 0)));
  // Cuts without rounding, so callers with a real limit pass a number that is already rounded.
  if (static_cast<int>(text.size()) > most) text.resize(static_cast<std::size_t>(most));
  if (static_cast<int>(text.size()) < fewest) text.resize(static_cast<std::size_t>(fewest), '0');
  return text;
}

}  // namespace corvane
