/*
 * Checks the helpers for numbers, container text, enums and dates against fixed results, including
 * the inputs they must refuse. The two tests about logging create a LogLines before the calls
 * under test and read from it what was reported.
 */
#include "foundation/Utils.h"

#include "foundation/EnumTable.h"
#include "foundation/PowerDebug.h"
#include "foundation/QxGukey.h"
#include "foundation/TimeTools.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

TEST(UtilsTest, WritesRomanNumerals) {
  EXPECT_EQ(ToRoman(1994), "MCMXCIV");
  EXPECT_EQ(ToRoman(3999), "MMMCMXCIX");
  EXPECT_EQ(ToRoman(0), "");
  EXPECT_THROW(ToRoman(4000), ArgumentError);
  EXPECT_THROW(ToRoman(-1), ArgumentError);
}

TEST(UtilsTest, RoundsToAPrecision) {
  // 1.25 has an exact binary form and lies halfway between 1.2 and 1.3, so this pins how a tie is
  // resolved: rounding half up would give 1.3.
  EXPECT_FLOAT_EQ(SetPrecision(1.25f, 1), 1.2f);
  EXPECT_FLOAT_EQ(SetPrecision(1.21f, 1, RoundStyle::Up), 1.3f);
  EXPECT_FLOAT_EQ(SetPrecision(1.29f, 1, RoundStyle::Down), 1.2f);
}

TEST(UtilsTest, DescribesContainers) {
  EXPECT_EQ(ToContentString(std::vector<std::string>{}), "[]");
  EXPECT_EQ(ToContentString(std::map<std::string, int>{{"a", 1}, {"b", 2}}), "[[a, 1], [b, 2]]");
  EXPECT_EQ(ToContentString(std::vector{QxGukey(1, 2)}), "[00000000000000010000000000000002]");
}

TEST(UtilsTest, ACollidingKeyIsReportedAndReplaced) {
  const LogLines lines;
  std::map<std::string, std::shared_ptr<int>> counts;
  LoggedAdd(counts, "heroes", std::make_shared<int>(1), "while loading");
  EXPECT_EQ(lines.Text(), "");
  LoggedAdd(counts, "heroes", std::make_shared<int>(2), "while loading");
  EXPECT_EQ(*counts["heroes"], 2);
  // The report shows the numbers the pointers refer to, not their addresses.
  EXPECT_TRUE(lines.Contain("key:\theroes\nval_new:\t2\nval_old:\t1\nerror_help:\twhile loading\n")) << lines.Text();
}

TEST(UtilsTest, AFailedCheckIsLoggedWithItsMessage) {
  const LogLines lines;
  // The message is passed as a callable so that it is built only when the check fails. ADD_FAILURE
  // fails this test if the callable runs although the condition holds.
  EXPECT_TRUE(PowerDebug::Verify(true, [] { return ADD_FAILURE(), "unused"; }));
  EXPECT_EQ(lines.Text(), "");
  EXPECT_FALSE(PowerDebug::Verify(false, [] { return "three heroes at most"; }));
  EXPECT_TRUE(lines.Contain("Verification failed at: "));
  EXPECT_TRUE(lines.Contain("\nthree heroes at most"));
}

enum class Side : std::uint8_t { None, Left = 1, Right = 2 };
constexpr std::pair<Side, std::string_view> sideNames[] = {
    {Side::None, "None"}, {Side::Left, "Left"}, {Side::Right, "Right"}};

TEST(UtilsTest, ConvertsEnumsFromAndToText) {
  EXPECT_EQ(convertToEnum(" Left ", sideNames), Side::Left);
  EXPECT_EQ(convertToEnum("2", sideNames), Side::Right);
  // Names in a list are combined by their values, 1 | 2 = 3, even if no enumerator has the result.
  EXPECT_EQ(convertToEnum("Left, Right", sideNames), static_cast<Side>(3));
  // In turn: wrong case, no name at all, an empty part after the comma, a number too large for
  // std::uint8_t, and a missing comma.
  for (const char* bad : {"left", "", "Left,", "256", "Left Right"})
    EXPECT_THROW(convertToEnum(bad, sideNames), ArgumentError) << bad;
  EXPECT_EQ(convertToString(Side::Right, sideNames), "Right");
  EXPECT_EQ(convertToString(static_cast<Side>(9), sideNames), "");
}

TEST(TimeToolsTest, ConvertsDaysAndDatesAndRefusesImpossibleOnes) {
  EXPECT_EQ(TimeTools::GetDaysForSeconds(86399), 0);
  EXPECT_EQ(TimeTools::GetDaysForSeconds(-90000), -1);
  // 3e9 seconds would be 34722 days. The expected 24855 is 2147483647 / 86400, so the seconds are
  // capped at the largest 32-bit integer first.
  EXPECT_EQ(TimeTools::GetDaysForSeconds(3e9), 24855);

  const DateTime date = DateTime::FromDate(2024, 5, 1, 9, 3, 7) + TimeSpan::FromMilliseconds(120);
  EXPECT_EQ(TimeTools::JavaMillisecondsToDateTime(TimeTools::GetUnixTimeStampUTC(date)), date);
  EXPECT_EQ(TimeTools::FromDouble(TimeTools::ToDouble(date)), date);
  EXPECT_THROW(TimeTools::JavaMillisecondsToDateTime(INT64_MAX), OverflowError);
  EXPECT_THROW(TimeTools::FromDouble(1e300), OverflowError);
  EXPECT_THROW(TimeTools::FromDouble(NAN), ArgumentError);
}

}  // namespace
}  // namespace corvane
