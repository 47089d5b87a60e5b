#pragma once

#include <charconv>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace corvane {

// Numbers in files, messages and tables look the same in every language, with "." as the decimal mark.

/// Removes surrounding blanks, tabs and line ends.
std::string_view Trim(std::string_view text);

/// Replaces each backslash followed by "n" with a line feed, because files cannot contain line feeds in texts.
std::string WithLineFeeds(std::string_view text);

/// Reads a whole decimal number. Allows a sign and surrounding blanks. Empty if the text is invalid or the number does
/// not fit.
template <class T>
std::optional<T> ParseInteger(std::string_view text) {
  text = Trim(text);
  if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
  T value{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return value;
}

/// Reads a decimal number. Allows a sign, a fraction, an exponent, surrounding blanks, "NaN" and "Infinity".
std::optional<double> ParseDouble(std::string_view text);
std::optional<float> ParseFloat(std::string_view text);

/// Reads "true" or "false" in any case. Allows surrounding blanks.
std::optional<bool> ParseBool(std::string_view text);

/// Writes at most 15 significant digits: 0.25, 5, 1E+15.
std::string ToText(double value);
/// Writes at most 7 significant digits.
std::string ToText(float value);
/// Writes enough digits to read the same number again.
std::string ToExactText(float value);
/// Appends the number like ToText.
void AppendText(std::string& out, double value, int digits = 15);

}  // namespace corvane
