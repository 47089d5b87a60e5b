/*
 * Converts 128-bit keys to and from hexadecimal text and bytes, and creates random ones. Both
 * forms put c0 before c1 and the most significant digit or byte first, so reading a written key
 * gives the same key. IsGukey accepts exactly the texts that the text constructor reads without
 * throwing.
 */
#include "foundation/QxGukey.h"

#include <sys/random.h>

#include "foundation/Errors.h"

namespace corvane {
namespace {

int DigitValue(char c) {
  if (c >= '0' && c <= '9') return c - '0';
  // Setting this bit turns "A" to "F" into lower case: "F" (0x46) becomes "f" (0x66), which gives
  // 15.
  const char lower = static_cast<char>(c | 0x20);
  return lower >= 'a' && lower <= 'f' ? lower - 'a' + 10 : -1;
}

std::uint64_t FromHex(std::string_view digits) {
  std::uint64_t value = 0;
  for (const char c : digits) {
    const int digit = DigitValue(c);
    if (digit < 0) throw ArgumentError("The specified string must contain only hexidecimal characters.");
    value = value << 4 | static_cast<unsigned>(digit);
  }
  return value;
}

void ToHex(std::uint64_t value, char* out) {
  // Fills from the last digit backwards and always writes 16, so leading zeros stay: 255 ends in
  // "ff" after 14 zeros.
  for (int i = 15; i >= 0; --i, value >>= 4) out[i] = "0123456789abcdef"[value & 15];
}

std::uint64_t FromBigEndian(const std::uint8_t* bytes) {
  std::uint64_t value = 0;
  for (int i = 0; i < 8; ++i) value = value << 8 | bytes[i];
  return value;
}

}  // namespace

QxGukey::QxGukey(std::string_view text) {
  if (text.size() != 32) throw ArgumentError("The specified string must be exactly 32 characters long.");
  c0 = FromHex(text.substr(0, 16));
  c1 = FromHex(text.substr(16));
}

QxGukey::QxGukey(std::span<const std::uint8_t, ByteLength> bytes)
    : c0(FromBigEndian(bytes.data())), c1(FromBigEndian(bytes.data() + 8)) {}

QxGukey QxGukey::NewRandom() {
  QxGukey key;
  // Fills both halves directly. A short count is treated as an error, so that no key is partly
  // zero.
  if (getrandom(&key, sizeof key, 0) != sizeof key) throw Error("Cannot get random bytes from the system.");
  return key;
}

bool QxGukey::IsGukey(std::string_view text) {
  if (text.size() != 32) return false;
  for (const char c : text)
    if (DigitValue(c) < 0) return false;
  return true;
}

std::string QxGukey::ToString() const {
  std::string text(32, '0');
  ToHex(c0, text.data());
  ToHex(c1, text.data() + 16);
  return text;
}

QxGukey::Bytes QxGukey::ToBytes() const {
  Bytes bytes;
  for (int i = 0; i < 8; ++i) {
    // Shifts by 56 for the first byte down to 0 for the eighth.
    bytes[i] = static_cast<std::uint8_t>(c0 >> (56 - 8 * i));
    bytes[i + 8] = static_cast<std::uint8_t>(c1 >> (56 - 8 * i));
  }
  return bytes;
}

}  // namespace corvane
