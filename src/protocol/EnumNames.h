#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

namespace corvane {

/// The members of one enum of the protocol, spelled as JSON and tables spell them.
struct EnumNames {
  struct Member {
    std::string_view name;
    std::uint8_t value;
  };
  std::string_view enumName;
  std::span<const Member> members;

  /// Empty when no member has the value.
  std::string_view Find(std::uint8_t value) const;
  std::optional<std::uint8_t> Find(std::string_view name) const;
};

/// An enum of the protocol: the generated headers give each its `NamesOf`.
template <class E>
concept WireEnum = requires(E value) {
  { NamesOf(value) } -> std::same_as<const EnumNames&>;
};

/// The member's name; empty for a value that came from outside and has none.
template <WireEnum E>
std::string_view ToText(E value) {
  return NamesOf(value).Find(static_cast<std::uint8_t>(value));
}

/// `FromText<QxEquipment_SlotType>("Ring")`; nothing for an unknown name.
template <WireEnum E>
std::optional<E> FromText(std::string_view name) {
  const std::optional<std::uint8_t> value = NamesOf(E{}).Find(name);
  return value ? std::optional(static_cast<E>(*value)) : std::nullopt;
}

/// Whether a member has this value: what comes from outside may hold any byte.
template <WireEnum E>
bool IsKnown(E value) {
  return !ToText(value).empty();
}

}  // namespace corvane
