/*
 * Converts single numbers, enums, keys, dates, strings and lists to wire bytes and back, with the
 * format picked at compile time from the type. Writing takes two passes: SizeOf and GetSize_uintv
 * give the byte count, then Store and Store_uintv fill a buffer of that size and return the
 * position after their output, so that calls can be chained. Lists are read through WireReader,
 * which checks the count against the bytes left before the list is allocated.
 */
#pragma once

#include "foundation/Errors.h"
#include "protocol/MessageClass.h"
#include "protocol/Wire.h"

// Functions that read and write one field for the generated classes, in big-endian order. The caller must check the
// buffer size.

namespace corvane {

// BigEndian swaps unconditionally, which gives big-endian output only on a little-endian host.
static_assert(std::endian::native == std::endian::little);

template <class T>
concept WireNumber = std::is_arithmetic_v<T> || std::is_enum_v<T>;

template <class T>
inline constexpr std::size_t WireWidth = sizeof(T);
// A date travels as a 32-bit count of seconds, whatever its size in memory.
template <>
inline constexpr std::size_t WireWidth<DateTime> = 4;

template <std::size_t Size>
using WireBits = std::conditional_t<
    Size == 1, std::uint8_t,
    std::conditional_t<Size == 2, std::uint16_t, std::conditional_t<Size == 4, std::uint32_t, std::uint64_t>>>;

template <class Bits>
Bits BigEndian(Bits bits) {
  if constexpr (sizeof(Bits) == 2) return __builtin_bswap16(bits);
  if constexpr (sizeof(Bits) == 4) return __builtin_bswap32(bits);
  if constexpr (sizeof(Bits) == 8) return __builtin_bswap64(bits);
  return bits;
}

template <WireNumber T>
void Load(const std::uint8_t* at, T& value) {
  // Copied with memcpy because `at` may have any alignment.
  WireBits<sizeof(T)> bits;
  std::memcpy(&bits, at, sizeof bits);
  // Any nonzero byte counts as true. A bit_cast to bool would be undefined for bytes other than 0
  // and 1.
  if constexpr (std::is_same_v<T, bool>)
    value = bits != 0;
  else if constexpr (std::is_enum_v<T>)
    value = static_cast<T>(bits);
  else
    value = std::bit_cast<T>(BigEndian(bits));
}
inline void Load(const std::uint8_t* at, QxGukey& key) {
  Load(at, key.c0);
  Load(at + 8, key.c1);
}
void Load(const std::uint8_t* at, DateTime& date);

template <WireNumber T>
std::uint8_t* Store(std::uint8_t* at, T value) {
  WireBits<sizeof(T)> bits;
  // Enums take one byte on the wire, so they need no swap.
  if constexpr (std::is_enum_v<T>)
    bits = static_cast<std::uint8_t>(value);
  else
    bits = BigEndian(std::bit_cast<WireBits<sizeof(T)>>(value));
  std::memcpy(at, &bits, sizeof bits);
  return at + sizeof bits;
}
inline std::uint8_t* Store(std::uint8_t* at, const QxGukey& key) { return Store(Store(at, key.c0), key.c1); }
std::uint8_t* Store(std::uint8_t* at, DateTime date);

// Each byte holds 7 bits: values up to 127 take one byte, up to 16383 two, up to 2097151 three.
// Larger ones take four.
inline std::size_t GetSize_uintv(std::size_t value) {
  if (value > UINTV_MAX) throw ArgumentError("value");
  return value < 1u << 7 ? 1 : value < 1u << 14 ? 2 : value < 1u << 21 ? 3 : 4;
}
// Writes the lowest 7 bits first, unlike the big-endian numbers. For example, 300 becomes AC 02:
// 300 & 0x7F is 0x2C, plus the continuation bit, then 300 >> 7 is 2. The range is not checked here
// but in GetSize_uintv, which must be called first for the buffer size anyway.
inline std::uint8_t* Store_uintv(std::uint8_t* at, std::size_t value) {
  if (value >= 1u << 7) {
    *at++ = static_cast<std::uint8_t>(value | 0x80);
    value >>= 7;
    if (value >= 1u << 7) {
      *at++ = static_cast<std::uint8_t>(value | 0x80);
      value >>= 7;
      if (value >= 1u << 7) {
        *at++ = static_cast<std::uint8_t>(value | 0x80);
        value >>= 7;  // the fourth byte has no continuation bit
      }
    }
  }
  *at++ = static_cast<std::uint8_t>(value);
  return at;
}

inline std::size_t SizeOf(const std::string& text) { return GetSize_uintv(text.size()) + text.size(); }
inline std::uint8_t* Store(std::uint8_t* at, const std::string& text) {
  at = Store_uintv(at, text.size());
  std::memcpy(at, text.data(), text.size());
  return at + text.size();
}

template <class T>
std::size_t SizeOf(const std::vector<T>& list) {
  std::size_t size = GetSize_uintv(list.size());
  if constexpr (requires { T::Class; }) {
    if constexpr (T::fixedSize) return size + list.size() * T::binarySize;
    // The qualified call skips virtual dispatch, since the elements of the vector are exactly of
    // type T.
    for (const T& record : list) size += record.T::GetBinarySize();
  } else if constexpr (std::is_same_v<T, std::string>) {
    for (const T& text : list) size += SizeOf(text);
  } else {
    size += list.size() * WireWidth<T>;
  }
  return size;
}

template <class T>
std::uint8_t* Store(std::uint8_t* at, const std::vector<T>& list) {
  at = Store_uintv(at, list.size());
  for (const T& value : list)
    if constexpr (requires { T::Class; })
      at = value.T::WriteBody(at);
    else
      at = Store(at, value);
  return at;
}

template <class T>
void Read(WireReader& reader, std::vector<T>& list, const char* field) {
  if constexpr (requires { T::Class; }) {
    // Class.size is the smallest body size, so a count that cannot fit into the remaining bytes is
    // rejected before the allocation.
    list = std::vector<T>(reader.Read_Count(T::Class.size, field));
    for (T& record : list) {
      record.T::FromBinary(reader);
      // The remaining records keep their default values.
      if (reader.Failed()) return;
    }
  } else if constexpr (std::is_same_v<T, std::string>) {
    list = std::vector<T>(reader.Read_Count(1, field));
    for (T& text : list) reader.Read_String(text, field);
  } else {
    list = std::vector<T>(reader.Read_Count(WireWidth<T>, field));
    // Read_Count has already checked that these bytes exist. After a failure the list is empty and
    // the loop loads nothing.
    const std::uint8_t* at = reader.Take(list.size() * WireWidth<T>);
    for (std::size_t i = 0; i < list.size(); ++i) Load(at + i * WireWidth<T>, list[i]);
  }
}

}  // namespace corvane
