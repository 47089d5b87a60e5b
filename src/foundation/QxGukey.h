#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <string_view>

namespace corvane {

/// A 128-bit key for players, heroes, items, guilds, regions, missions and replays. Its text form has 32 lower-case
/// hexadecimal digits, first half first.
struct QxGukey {
  static constexpr std::size_t ByteLength = 16;
  using Bytes = std::array<std::uint8_t, ByteLength>;

  std::uint64_t c0 = 0;
  std::uint64_t c1 = 0;

  constexpr QxGukey() = default;
  constexpr QxGukey(std::uint64_t first, std::uint64_t second) : c0(first), c1(second) {}
  /// Reads the text form in lower or upper case. Throws ArgumentError for other texts.
  explicit QxGukey(std::string_view text);
  /// Reads the 16 big-endian bytes of the network protocol.
  explicit QxGukey(std::span<const std::uint8_t, ByteLength> bytes);

  /// Takes all 128 bits from a cryptographic source.
  static QxGukey NewRandom();
  static bool IsGukey(std::string_view text);

  std::string ToString() const;
  Bytes ToBytes() const;
  constexpr std::int32_t GetHashCode() const {
    const std::uint64_t x = c0 ^ c1;
    return static_cast<std::int32_t>(static_cast<std::uint32_t>(x ^ (x >> 32)));
  }

  constexpr bool IsEmpty() const { return c0 == 0 && c1 == 0; }
  constexpr bool operator==(const QxGukey&) const = default;
};

}  // namespace corvane

template <>
struct std::hash<corvane::QxGukey> {
  std::size_t operator()(const corvane::QxGukey& k) const noexcept { return k.c0 ^ (k.c1 * 0x9E3779B97F4A7C15u); }
};
