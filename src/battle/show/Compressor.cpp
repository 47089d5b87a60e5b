/*
 * Packs text for recordings and unpacks it again. UTF-8 becomes UTF-16 with the low byte first,
 * then repeats of three or more bytes are replaced by references to earlier data; unpacking runs
 * both stages backwards. The two directions share no state, only the byte format behind the
 * constants below, so a change to the format must be made in the encoder and the decoder together.
 */
#include "battle/show/Compressor.h"

#include <algorithm>
#include <cstdint>
#include <vector>

#include "foundation/Errors.h"

namespace corvane {
namespace {

constexpr std::uint32_t HLOG = 14;
constexpr std::uint32_t HSIZE = 1 << HLOG;
// Control bytes below 32 announce 1 to 32 literals; higher ones begin a reference.
constexpr std::size_t MAX_LIT = 32;
// A reference stores the distance less one in 13 bits, five of them in the control byte.
constexpr std::size_t MAX_OFF = 8192;
// The longest length a reference can express: 2 + 7 + 255.
constexpr std::size_t MAX_REF = 264;

// The slot is only a hint, since different bytes can share it; the caller compares the real bytes.
// The mask of 31 keeps the shift valid when the unsigned subtraction wraps.
std::uint32_t SlotOf(std::uint32_t h) { return (h ^ h << 5) >> ((24 - HLOG - 5 * h) & 31) & (HSIZE - 1); }

// Writes the pending `count` bytes that end before `end`. It must run before a reference is
// written, so that the output keeps the order of the input.
void WriteLiterals(std::string& out, std::string_view input, std::size_t end, std::size_t& count) {
  if (count == 0) return;
  out += static_cast<char>(count - 1);
  out += input.substr(end - count, count);
  count = 0;
}

// The lead byte takes the top bits and each further byte six more: 0x20AC becomes E2 82 AC.
void AppendUtf8(std::string& out, std::uint32_t code) {
  if (code < 0x80) {
    out += static_cast<char>(code);
    return;
  }
  const int more = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
  constexpr std::uint32_t leads[] = {0, 0xC0, 0xE0, 0xF0};
  out += static_cast<char>(leads[more] | code >> 6 * more);
  for (int i = more - 1; i >= 0; --i) out += static_cast<char>(0x80 | (code >> 6 * i & 0x3F));
}

}  // namespace

std::string Compressor::CompressBytes(std::string_view input) {
  const std::size_t size = input.size();
  if (size < 2) throw ArgumentError("Fewer than two bytes cannot be compressed.");
  const auto byte = [&](std::size_t at) { return static_cast<std::uint32_t>(static_cast<unsigned char>(input[at])); };
  std::vector<std::uint32_t> positions(HSIZE);  // 0 marks empty slots, so no match can start at the first byte
  std::string out;
  out.reserve(size / 2);
  std::uint32_t h = byte(0) << 8 | byte(1);
  std::size_t literals = 0;
  for (std::size_t i = 0; i < size;) {
    if (i + 2 < size) {
      // On entry the low two bytes of `h` are those at `i` and `i + 1`; this adds the third.
      h = h << 8 | byte(i + 2);
      std::uint32_t& slot = positions[SlotOf(h)];
      const std::size_t ref = slot;
      slot = static_cast<std::uint32_t>(i);
      const std::size_t off = i - ref - 1;
      if (ref > 0 && off < MAX_OFF && i + 4 < size && input.substr(ref, 3) == input.substr(i, 3)) {
        // Stopping two bytes before the end keeps `byte(i)` and `byte(i + 1)` valid after the
        // match.
        const std::size_t longest = std::min(size - i - 2, MAX_REF);
        std::size_t length = 3;
        while (length < longest && input[ref + length] == input[i + length]) ++length;
        WriteLiterals(out, input, i, literals);
        // Length 10 with `off` 300 gives code 8 and the bytes 225, 1, 44. The code is at least 1,
        // so the control byte cannot look like a literal run.
        const std::size_t code = length - 2;
        out += static_cast<char>((off >> 8) + (std::min<std::size_t>(code, 7) << 5));
        if (code >= 7) out += static_cast<char>(code - 7);
        out += static_cast<char>(off & 255);
        i += length;
        // Enters the last two positions of the match and restores `h` for the next round.
        h = byte(i - 2) << 16 | byte(i - 1) << 8 | byte(i);
        positions[SlotOf(h)] = static_cast<std::uint32_t>(i - 2);
        h = h << 8 | byte(i + 1);
        positions[SlotOf(h)] = static_cast<std::uint32_t>(i - 1);
        continue;
      }
    }
    ++i;
    if (++literals == MAX_LIT) WriteLiterals(out, input, i, literals);
  }
  WriteLiterals(out, input, size, literals);
  return out;
}

std::string Compressor::DecompressBytes(std::string_view input, std::size_t limit) {
  if (input.empty()) throw FormatError("There is nothing to decompress.");
  std::string out;
  std::size_t at = 0;
  const auto next = [&]() -> std::size_t {
    if (at == input.size()) throw FormatError("The compressed data ends too early.");
    return static_cast<unsigned char>(input[at++]);
  };
  while (at < input.size()) {
    const std::size_t control = next();
    std::size_t length = control < MAX_LIT ? control + 1 : control >> 5;
    if (control >= MAX_LIT) {
      if (length == 7) length += next();
      length += 2;
    }
    // `out` never exceeds `limit`, so the subtraction cannot wrap.
    if (length > limit - out.size()) throw FormatError("The compressed data is too large.");
    if (control < MAX_LIT) {
      if (length > input.size() - at) throw FormatError("The compressed data ends too early.");
      out += input.substr(at, length);
      at += length;
    } else {
      const std::size_t distance = ((control & 31) << 8) + next() + 1;
      if (distance > out.size()) throw FormatError("The compressed data refers to text before its start.");
      // Distance 1 with length 5 repeats the last byte five times, which a block copy would not
      // do.
      for (; length > 0; --length) out += out[out.size() - distance];  // the source can overlap with the new bytes
    }
  }
  return out;
}

// Empty text yields no units, so CompressBytes throws.
std::string Compressor::CompressStringToBytes(std::string_view text) {
  std::string units;
  units.reserve(text.size() * 2);
  const auto add = [&](std::uint32_t unit) {
    units += static_cast<char>(unit & 255);
    units += static_cast<char>(unit >> 8);
  };
  for (std::size_t i = 0; i < text.size();) {
    const auto lead = static_cast<unsigned char>(text[i++]);
    const int more = lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : lead >= 0xC0 ? 1 : 0;
    std::uint32_t code = more > 0 ? lead & (0x3F >> more) : lead;
    for (int k = 0; k < more && i < text.size(); ++k) code = code << 6 | (static_cast<unsigned char>(text[i++]) & 0x3F);
    if (code >= 0x10000) {
      // 0x1F600 becomes D83D DE00; the cap keeps the first half below 0xDC00.
      code = std::min(code, 0x10FFFFu) - 0x10000;
      add(0xD800 + (code >> 10));
      code = 0xDC00 + (code & 0x3FF);
    }
    add(code);
  }
  return CompressBytes(units);
}

std::string Compressor::DecompressBytesToString(std::string_view bytes) {
  const std::string units = DecompressBytes(bytes);
  if (units.size() % 2 != 0) throw FormatError("The compressed text ends inside a character.");
  const auto unit = [&](std::size_t at) {
    return static_cast<std::uint32_t>(static_cast<unsigned char>(units[at]) | static_cast<unsigned char>(units[at + 1])
                                                                                  << 8);
  };
  std::string text;
  text.reserve(units.size() / 2);
  for (std::size_t i = 0; i < units.size(); i += 2) {
    std::uint32_t code = unit(i);
    if (code >= 0xD800 && code < 0xE000) {
      const bool isPair = code < 0xDC00 && i + 2 < units.size() && (unit(i + 2) & 0xFC00) == 0xDC00;
      // Half a pair on its own becomes the replacement character.
      code = isPair ? 0x10000 + ((code & 0x3FF) << 10) + (unit(i + 2) & 0x3FF) : 0xFFFD;
      if (isPair) i += 2;
    }
    AppendUtf8(text, code);
  }
  return text;
}

}  // namespace corvane
