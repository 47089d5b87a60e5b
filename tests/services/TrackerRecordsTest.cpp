/*
 * Compares the JSON text of tracker records and single numbers character by character, so member
 * order, number format and left-out members all count. Records go through the Json helper, which
 * hands a fresh writer to their ToJson.
 */
#include "services/TrackerRecords.h"

#include <gtest/gtest.h>

#include "foundation/TimeTools.h"

namespace corvane {
namespace {

template <class Record>
std::string Json(const Record& record) {
  SimpleJsonWriter json;
  record.ToJson(json);
  return json.ToString();
}

TEST(TrackerRecords, WritesNumbersAsTheServiceExpects) {
  const std::pair<double, const char*> cases[] = {
      {4.99f, "4.98999977111816"},
      {5, "5"},
      {0.5, "0.5"},
      {-120, "-120"},
      {0.00001, "0.00001"},
      {0.000001, "1E-06"},
      {1e16, "1E+16"},
      {123456789012345, "123456789012345"},
      {1.5e300, "1.5E+300"},
  };
  for (const auto& [number, text] : cases) {
    SimpleJsonWriter json;
    EXPECT_EQ(json("v", number).ToString(), "{\"v\":" + std::string(text) + "}");
  }
}

TEST(TrackerRecords, LeavesOutMissingAndEmptyValues) {
  EXPECT_EQ(SimpleJsonWriter().ToString(), "{}");
  EXPECT_EQ(Json(TrackerDepositDto{.Time = TimeTools::javaStartDate}), "{}");
  // Times are written as milliseconds since javaStartDate: one second later gives 1000, and the
  // start itself is left out.
  EXPECT_EQ(Json(TrackerDepositDto{.Time = TimeTools::javaStartDate + TimeSpan::FromSeconds(1)}), R"({"d":1000})");

  TrackerUserDto user;
  user.Level = 0;
  user.FullName = "Zoë\n\"b\"\x1f";
  user.RegDate = DateTime();
  // Within the range a missing number becomes null and 0 stays, so that the positions are kept.
  user.AgeRange = {18, std::nullopt, 0};
  user.ClientInfo = ClientInfoDto{.PlatformId = TrackerPlatformId::Android};
  EXPECT_EQ(Json(TrackerUserUpdatedDto{.User = user}),
            R"({"u":{"b":false,"ae":false,"r":-62135596800000,"ci":{"i":3},"f":"Zoë\n\"b\"\u001f","ar":[18,null,0]}})");

  TrackerUserSignedInDto signIn;
  signIn.UrlParams = "";
  signIn.Deposits.emplace(2);
  EXPECT_EQ(Json(signIn), R"({"d":[{"d":-62135596800000},{"d":-62135596800000}],"l":""})");
}

}  // namespace
}  // namespace corvane
