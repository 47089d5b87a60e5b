#pragma once

#include <charconv>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace corvane {

// Numbers as files, messages and tables write them: the same in every language, "." before the fraction.

/// Without the blanks, tabs and line ends around it.
std::string_view Trim(std::string_view text);

/// With a line feed wherever a file had to write a backslash and an n.
std::string WithLineFeeds(std::string_view text);

/// A whole decimal number with an optional sign, blanks around allowed. Nothing when it is not one or does not fit.
template <class T>
std::optional<T> ParseInteger(std::string_view text) {
  text = Trim(text);
  if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
  T value{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return value;
}

/// A decimal number with an optional sign, fraction and exponent, blanks around allowed; "NaN" and "Infinity" too.
std::optional<double> ParseDouble(std::string_view text);
std::optional<float> ParseFloat(std::string_view text);

/// "true" or "false" in any letter case, blanks around allowed.
std::optional<bool> ParseBool(std::string_view text);

/// At most 15 significant digits: 0.25, 5, 1E+15.
std::string ToText(double value);
/// At most 7 significant digits.
std::string ToText(float value);
/// As many as it takes to read the same number again.
std::string ToExactText(float value);
/// The same, appended.
void AppendText(std::string& out, double value, int digits = 15);

}  // namespace corvane
