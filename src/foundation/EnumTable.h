#pragma once

#include <algorithm>
#include <charconv>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "foundation/Errors.h"
#include "foundation/TextTools.h"

namespace corvane {

// An enum's names stand in one constexpr table of pairs, which is read both ways:
//   constexpr std::pair<Rarity, std::string_view> rarityNames[] = {{Rarity::Common, "Common"}, ...};
template <class Names>
using EnumOf = std::remove_cvref_t<decltype(std::begin(std::declval<const Names&>())->first)>;

/// The declared name; empty when no member has that value.
template <class Names>
constexpr std::string_view convertToString(EnumOf<Names> value, const Names& names) {
  for (const auto& [member, name] : names)
    if (member == value) return name;
  return {};
}

template <class Names>
constexpr std::optional<EnumOf<Names>> FindEnum(std::string_view text, const Names& names) {
  for (const auto& [member, name] : names)
    if (name == text) return member;
  return std::nullopt;
}

template <class Names>
constexpr std::optional<EnumOf<Names>> FindEnumIgnoringCase(std::string_view text, const Names& names) {
  for (const auto& [member, name] : names)
    if (EqualsIgnoringCase(name, text)) return member;
  return std::nullopt;
}

/// The member that a data file names: exact case, blanks around it ignored. A decimal number is taken as it is, and
/// several names joined by commas as their union. Throws ArgumentError for an unknown name.
template <class Names>
EnumOf<Names> convertToEnum(std::string_view text, const Names& names) {
  using Number = std::underlying_type_t<EnumOf<Names>>;
  Number result = 0;
  for (std::string_view rest = text;;) {
    const std::size_t comma = std::min(rest.find(','), rest.size());
    std::string_view name = rest.substr(0, comma);
    name.remove_prefix(std::min(name.find_first_not_of(" \t\r\n"), name.size()));
    name.remove_suffix(name.size() - (name.find_last_not_of(" \t\r\n") + 1));

    Number number{};
    const char* end = name.data() + name.size();
    if (const auto member = FindEnum(name, names))
      number = static_cast<Number>(*member);
    else if (const auto read = std::from_chars(name.data(), end, number); read.ec != std::errc() || read.ptr != end)
      throw ArgumentError("No member is called '" + std::string(text) + "'");
    result = static_cast<Number>(result | number);

    if (comma == rest.size()) return static_cast<EnumOf<Names>>(result);
    rest.remove_prefix(comma + 1);
  }
}

}  // namespace corvane
