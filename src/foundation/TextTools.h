#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

namespace corvane {

/// The pieces of a text between separators, without empty ones: "a,,b" has two.
std::vector<std::string_view> Split(std::string_view text, char separator);
/// With the empty ones: "a,,b" has three, and an empty text one.
std::vector<std::string_view> SplitAll(std::string_view text, char separator);

std::string ReplaceAll(std::string text, std::string_view from, std::string_view to);

/// This and the next one are for names in plain English letters.
std::string LowerCase(std::string_view text);
constexpr bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
  const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + ('a' - 'A')) : c; };
  return std::equal(a.begin(), a.end(), b.begin(), b.end(), [&](char x, char y) { return lower(x) == lower(y); });
}

}  // namespace corvane
