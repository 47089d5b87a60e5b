#pragma once

#include <bit>
#include <cstdint>
#include <cstring>

namespace corvane {

/// Compares eight characters at once. The lowest set bit of a result marks the first match. Higher bits are unreliable.
class EightBytes {
 public:
  explicit EightBytes(const char* at) { std::memcpy(&bytes_, at, 8); }

  std::uint64_t Equal(char c) const { return Zero(bytes_ ^ (Ones * static_cast<unsigned char>(c))); }
  std::uint64_t Below(unsigned char limit) const { return (bytes_ - Ones * limit) & ~bytes_ & HighBits; }
  std::uint64_t NotAscii() const { return bytes_ & HighBits; }

  static int First(std::uint64_t mask) { return std::countr_zero(mask) / 8; }

 private:
  static_assert(std::endian::native == std::endian::little, "the first character must be the lowest byte");
  static constexpr std::uint64_t Ones = 0x0101010101010101u;
  static constexpr std::uint64_t HighBits = Ones << 7;
  static std::uint64_t Zero(std::uint64_t bytes) { return (bytes - Ones) & ~bytes & HighBits; }

  std::uint64_t bytes_;
};

}  // namespace corvane
