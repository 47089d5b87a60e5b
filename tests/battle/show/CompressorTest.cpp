/*
 * Compresses inputs and unpacks them again, compares one small result byte for byte, and feeds the
 * decoder streams it has to refuse. The round trips cover both pairs of functions, the one for
 * text and the one for raw bytes.
 */
#include "battle/show/Compressor.h"

#include <gtest/gtest.h>

#include <random>

#include "foundation/Errors.h"

namespace corvane {
namespace {

using namespace std::string_literals;

TEST(CompressorTest, RestoresTexts) {
  std::string battle;
  // The squares change the digits in each entry, so long repeats are broken by fresh literals. The
  // largest, 4999 * 4999, still fits an int.
  for (int i = 0; i < 5000; ++i) battle += "{\"uniqueID\":\"" + std::to_string(i * i) + "\",\"delay\":0.0},";
  for (const std::string& text : {"a"s, "ab"s, std::string(300, 'x'), "Flügel ☀ 🗡"s, battle})
    EXPECT_EQ(Compressor::DecompressBytesToString(Compressor::CompressStringToBytes(text)), text);
  EXPECT_LT(Compressor::CompressStringToBytes(battle).size(), battle.size() / 2);
}

TEST(CompressorTest, RestoresBytes) {
  std::mt19937 random(5);
  // The size also sets how many byte values occur: size 14 uses one value, size 13 uses seven. The
  // fixed seed makes a failure repeatable.
  for (std::size_t size = 2; size < 700; ++size) {
    std::string bytes;
    while (bytes.size() < size) bytes += static_cast<char>(random() % (size % 7 + 1));
    ASSERT_EQ(Compressor::DecompressBytes(Compressor::CompressBytes(bytes)), bytes);
  }
}

// Counts and distances are stored less one: 03 announces four literals, 02 a distance of three, 01
// the two last bytes.
TEST(CompressorTest, WritesTheExpectedFormat) {
  // Four literals, a match of twelve bytes from three back, and the last two bytes, which are always literals.
  EXPECT_EQ(Compressor::CompressBytes("abcabcabcabcabcabc"),
            "\x03"
            "abca\xE0\x03\x02\x01"
            "bc"s);
}

TEST(CompressorTest, RefusesBrokenStreams) {
  // In turn: no data, six literals announced but three present, a match reaching back before the
  // first byte, and two matches cut short.
  for (const std::string& broken : {""s,
                                    "\x05"
                                    "abc"s,
                                    "\x00"
                                    "a\x20\x01"s,
                                    "\x00"
                                    "a\xE0"s,
                                    "\x00"
                                    "a\x20"s})
    EXPECT_THROW(Compressor::DecompressBytes(broken), FormatError);
  // The limit is one byte below the true size of 1000, so even the smallest excess has to throw.
  EXPECT_THROW(Compressor::DecompressBytes(Compressor::CompressBytes(std::string(1000, 'x')), 999), FormatError);
}

}  // namespace
}  // namespace corvane
