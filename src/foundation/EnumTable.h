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

// One constexpr table holds the names of an enum and is read in both directions:
//   constexpr std::pair<Rarity, std::string_view> rarityNames[] = {{Rarity::Common, "Common"}, ...};
template <class Names>
using EnumOf = std::remove_cvref_t<decltype(std::begin(std::declval<const Names&>())->first)>;

/// Returns the name of a value, or an empty text.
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

/// Reads a name from a data file. Case matters, surrounding blanks do not. Also accepts a decimal number, and several
/// names with commas between them, whose values are combined. Throws ArgumentError for unknown names.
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
      throw ArgumentError("Unknown enum member '" + std::string(text) + "'");
    result = static_cast<Number>(result | number);

    if (comma == rest.size()) return static_cast<EnumOf<Names>>(result);
    rest.remove_prefix(comma + 1);
  }
}

}  // namespace corvane
