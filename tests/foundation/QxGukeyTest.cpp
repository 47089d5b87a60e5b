/*
 * Checks that a 128-bit key survives the way through text and bytes, and that malformed text is
 * refused.
 */
#include "foundation/QxGukey.h"

#include <gtest/gtest.h>

#include "foundation/Errors.h"

namespace corvane {
namespace {

TEST(QxGukey, SurvivesConversionToTextAndBytes) {
  const QxGukey key(1, 2);
  // The first number comes first and the most significant byte leads, so 1 and 2 end up in bytes 7
  // and 15.
  EXPECT_EQ(key.ToString(), "00000000000000010000000000000002");
  EXPECT_EQ(key.ToBytes()[7], 1);
  EXPECT_EQ(key.ToBytes()[15], 2);
  EXPECT_EQ(QxGukey(std::span<const std::uint8_t, 16>(key.ToBytes())), key);

  const QxGukey random = QxGukey::NewRandom();
  EXPECT_EQ(QxGukey(random.ToString()), random);
  // Upper-case digits are accepted but written in lower case.
  EXPECT_EQ(QxGukey("ABCDEF0123456789abcdef0123456789").ToString(), "abcdef0123456789abcdef0123456789");
}

TEST(QxGukey, RefusesInvalidText) {
  const std::string digits = QxGukey().ToString();
  // Apart from the empty text, these are one digit short, one too long, or of the right length
  // with a wrong character.
  for (const std::string& text :
       {std::string(), digits.substr(1), digits + "0", "g" + digits.substr(1), digits.substr(1) + " "}) {
    EXPECT_FALSE(QxGukey::IsGukey(text)) << text;
    EXPECT_THROW(QxGukey{text}, ArgumentError) << text;
  }
}

// The halves 1 and 2 of the first number combine to 3.
TEST(QxGukey, HashCombinesBothHalves) { EXPECT_EQ(QxGukey((std::uint64_t{1} << 32) + 2, 0).GetHashCode(), 3); }

}  // namespace
}  // namespace corvane
