#pragma once

#include <concepts>
#include <cstdint>
#include <iterator>
#include <optional>
#include <string_view>

#include "foundation/EnumTable.h"

namespace corvane {

/// An enum of the protocol. Its generated header contains a table of the names that JSON and tables use.
template <class E>
concept WireEnum = std::is_enum_v<E> && requires(E value) {
  NamesOf(value);
};

/// Returns an empty text for unknown values, which may come from the network.
template <WireEnum E>
constexpr std::string_view convertToString(E value) {
  return convertToString(value, NamesOf(value));
}

/// Throws ArgumentError for unknown names.
template <WireEnum E>
E convertToEnum(std::string_view text) {
  return convertToEnum(text, NamesOf(E{}));
}

/// Returns nothing for unknown names.
template <WireEnum E>
constexpr std::optional<E> FindEnum(std::string_view text) {
  return FindEnum(text, NamesOf(E{}));
}

/// The names of an enum whose type is not known at compile time.
struct EnumNames {
  std::string_view (*toText)(std::uint8_t value);
  std::uint8_t (*toValue)(std::string_view name);

  template <WireEnum E>
  static constexpr EnumNames Of() {
    return {[](std::uint8_t value) { return convertToString(static_cast<E>(value)); },
            [](std::string_view name) { return static_cast<std::uint8_t>(convertToEnum<E>(name)); }};
  }
};

}  // namespace corvane
