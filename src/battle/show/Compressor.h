#pragma once

#include <string>
#include <string_view>

namespace corvane {

/// The packing of recorded battles: text in UTF-16, little-endian, as a bare LZF stream.
class Compressor {
 public:
  /// What a packed text may grow to. Recorded battles come from other players, too.
  static constexpr std::size_t largestSize = 64 << 20;

  /// Throws ArgumentError for fewer than two bytes.
  static std::string CompressBytes(std::string_view input);
  /// Throws FormatError for what is no such stream, or would grow beyond the limit.
  static std::string DecompressBytes(std::string_view input, std::size_t limit = largestSize);

  static std::string CompressStringToBytes(std::string_view text);
  static std::string DecompressBytesToString(std::string_view bytes);
};

}  // namespace corvane
