#include "protocol/Utf8.h"

#include <cstdint>
#include <cstring>

namespace corvane {

namespace {

/// Returns the length of the valid character at the start of the text, which must not be empty. Returns 0 for invalid
/// UTF-8 and sets `broken` to the number of bytes to replace with one U+FFFD.
std::size_t CharacterLength(std::string_view text, std::size_t& broken) {
  const auto byte = [&](std::size_t i) { return static_cast<std::uint8_t>(text[i]); };
  const std::uint8_t first = byte(0);
  broken = 1;
  if (first < 0x80) return 1;
  const std::size_t length = first >= 0xC2 && first < 0xE0   ? 2
                             : first >= 0xE0 && first < 0xF0 ? 3
                             : first >= 0xF0 && first < 0xF5 ? 4
                                                             : 0;
  for (; broken < length; ++broken) {
    if (broken == text.size()) return 0;
    // The range of the second byte excludes overlong forms, surrogates and values above U+10FFFF.
    std::uint8_t low = 0x80, high = 0xBF;
    if (broken == 1) {
      if (first == 0xE0) low = 0xA0;
      if (first == 0xED) high = 0x9F;
      if (first == 0xF0) low = 0x90;
      if (first == 0xF4) high = 0x8F;
    }
    if (byte(broken) < low || byte(broken) > high) return 0;
  }
  return length;
}

std::size_t AsciiLength(std::string_view text) {
  std::size_t at = 0;
  for (std::uint64_t eight; at + sizeof eight <= text.size(); at += sizeof eight) {
    std::memcpy(&eight, text.data() + at, sizeof eight);
    if (eight & 0x8080808080808080) break;
  }
  while (at < text.size() && static_cast<std::uint8_t>(text[at]) < 0x80) ++at;
  return at;
}

}  // namespace

bool IsUtf8(std::string_view text) {
  for (std::size_t broken; text.remove_prefix(AsciiLength(text)), !text.empty();) {
    const std::size_t length = CharacterLength(text, broken);
    if (length == 0) return false;
    text.remove_prefix(length);
  }
  return true;
}

std::string MendUtf8(std::string_view text) {
  std::string result;
  result.reserve(text.size() + 8);
  for (std::size_t broken; !text.empty();) {
    const std::size_t length = CharacterLength(text, broken);
    if (length > 0)
      result += text.substr(0, length);
    else
      result += "\xEF\xBF\xBD";
    text.remove_prefix(length > 0 ? length : broken);
  }
  return result;
}

}  // namespace corvane
