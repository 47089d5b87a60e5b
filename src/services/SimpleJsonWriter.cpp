/*
 * Builds a JSON object member by member in `text_`, which holds the content without the outer
 * braces. The call operator chooses a `Member` or `Number` by type, and these append their value
 * to what `Begin` returns. Nested records use a writer of their own.
 */
#include "services/SimpleJsonWriter.h"

#include <charconv>
#include <cmath>

#include "foundation/TimeTools.h"

namespace corvane {

// Writes the name unescaped. Callers must decide about omitting a value before this call, or a
// name without a value would remain.
std::string& SimpleJsonWriter::Begin(std::string_view name) {
  if (!text_.empty()) text_ += ',';
  return ((text_ += '"') += name) += "\":";
}

/// Escapes only what the service expects to be escaped.
void SimpleJsonWriter::Member(std::string_view name, const std::string& text) {
  constexpr std::string_view special = "\"\\\b\t\n\f\r", letters = "\"\\btnfr", digits = "0123456789abcdef";
  std::string& out = Begin(name) += '"';
  for (const char c : text) {
    const auto code = static_cast<unsigned char>(c);
    if (const std::size_t which = special.find(c); which != special.npos)
      (out += '\\') += letters[which];
    else if (code < 0x20)
      ((out += "\\u00") += digits[code >> 4]) += digits[code & 15];
    else
      out += c;
  }
  out += '"';
}

void SimpleJsonWriter::Number(std::string_view name, std::int64_t number) {
  if (number != 0) Begin(name) += std::to_string(number);
}

void SimpleJsonWriter::Member(std::string_view name, double number) {
  // JSON has no form for infinity or NaN.
  if (number == 0 || !std::isfinite(number)) return;
  constexpr int digits = 15;
  char text[64];
  const auto write = [&](double value, std::chars_format format, int precision) {
    return std::string_view(text, std::to_chars(text, std::end(text), value, format, precision).ptr);
  };
  // The digits decide the position of the point: 9.9999999999999999 is 10.
  const std::string_view rounded = write(number, std::chars_format::scientific, digits - 1);
  // `rounded` points into `text`, which the next `write` overwrites, so both parts are copied
  // first.
  const std::size_t e = rounded.find('e');
  std::string mantissa(rounded.substr(0, e)), exponent(rounded.substr(e + 1));
  const int power = std::stoi(exponent);
  // 1234.5 has the power 3 and is written with 11 decimals, which shrink to "1234.5". 1e20 is
  // beyond the limit and becomes "1E+20".
  const bool isFixed = power >= -5 && power < digits;
  if (isFixed) mantissa = write(number, std::chars_format::fixed, digits - 1 - power);
  // Only zeros after a point may go; 100000000000000 has no point and must keep its zeros.
  if (mantissa.find('.') != std::string::npos) {
    mantissa.erase(mantissa.find_last_not_of('0') + 1);
    if (mantissa.back() == '.') mantissa.pop_back();
  }
  Begin(name) += isFixed ? mantissa : mantissa + 'E' + exponent;
}

void SimpleJsonWriter::Member(std::string_view name, DateTime date) {
  Number(name, TimeTools::GetUnixTimeStampUTC(date));
}

void SimpleJsonWriter::Member(std::string_view name, const std::vector<std::optional<std::int32_t>>& numbers) {
  std::string& out = Begin(name) += '[';
  // Absent numbers become null and zeros stay, so positions are kept: [3,null,0].
  for (const auto& number : numbers)
    (out += &number == numbers.data() ? "" : ",") += number ? std::to_string(*number) : "null";
  out += ']';
}

}  // namespace corvane
