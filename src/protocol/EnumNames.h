#pragma once

#include <concepts>
#include <cstdint>
#include <iterator>
#include <optional>
#include <string_view>

#include "foundation/EnumTable.h"

namespace corvane {

/// An enum of the protocol. Its header gives it a table of names, spelled as JSON and tables spell them.
template <class E>
concept WireEnum = std::is_enum_v<E> && requires(E value) {
  NamesOf(value);
};

/// The member's name; empty for a byte from outside that no member has.
template <WireEnum E>
constexpr std::string_view convertToString(E value) {
  return convertToString(value, NamesOf(value));
}

/// Throws ArgumentError for an unknown name, as the form with a table does.
template <WireEnum E>
E convertToEnum(std::string_view text) {
  return convertToEnum(text, NamesOf(E{}));
}

/// Nothing for an unknown name.
template <WireEnum E>
constexpr std::optional<E> FindEnum(std::string_view text) {
  return FindEnum(text, NamesOf(E{}));
}

/// The names of an enum for those who only have its byte.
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
