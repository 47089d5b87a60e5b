#pragma once

#include <string>
#include <string_view>

namespace corvane {

/// Compression of recorded battles: text in UTF-16, little-endian, as an LZF stream without header.
class Compressor {
 public:
  /// Limits the size of unpacked texts, because recordings can come from other players.
  static constexpr std::size_t largestSize = 64 << 20;

  /// Throws ArgumentError for less than two bytes.
  static std::string CompressBytes(std::string_view input);
  /// Throws FormatError if the data is invalid or exceeds the limit.
  static std::string DecompressBytes(std::string_view input, std::size_t limit = largestSize);

  static std::string CompressStringToBytes(std::string_view text);
  static std::string DecompressBytesToString(std::string_view bytes);
};

}  // namespace corvane
