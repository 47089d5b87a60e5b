#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

namespace corvane {

/// Splits a text and drops empty pieces: "a,,b" gives two.
std::vector<std::string_view> Split(std::string_view text, char separator);
/// Keeps empty pieces: "a,,b" gives three, an empty text gives one.
std::vector<std::string_view> SplitAll(std::string_view text, char separator);

std::string ReplaceAll(std::string text, std::string_view from, std::string_view to);

/// Changes ASCII letters only, like EqualsIgnoringCase.
std::string LowerCase(std::string_view text);
constexpr bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
  const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + ('a' - 'A')) : c; };
  return std::equal(a.begin(), a.end(), b.begin(), b.end(), [&](char x, char y) { return lower(x) == lower(y); });
}

}  // namespace corvane
