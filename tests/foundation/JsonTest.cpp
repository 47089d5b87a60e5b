/*
 * Checks the JSON reader, the writer and the two families of getters. Texts are parsed and written
 * back to compare them in normal form, and broken or truncated texts must end in an error that
 * says what is wrong. Strict getters convert a value or throw, while lenient ones answer with a
 * fallback. The last test covers the order of members through changes, removal and copying.
 */
#include "foundation/Json.h"

#include <gtest/gtest.h>

namespace corvane {
namespace {

using Kind = JsonValue::Kind;

// Returns the message of the error that the action throws, so that a test can compare its text.
// Exceptions of other types pass through and fail the test.
std::string ErrorOf(const std::function<void()>& action) {
  try {
    action();
  } catch (const Error& error) {
    return error.what();
  }
  return "no error";
}

TEST(Json, ReadsWhatItWrites) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({"b":1,"a":2})", nullptr},  // members keep their order
      {R"( { 'b' : [ ] , "a":{ } } )", R"({"b":[],"a":{}})"},
      {R"({"n":[-0,2147483647,2147483648,-9223372036854775808,5.0,5e0,0.25,1E15,0.00001]})",
       R"({"n":[0,2147483647,2147483648,-9223372036854775808,5.0,5.0,0.25,1E+15,1E-05]})"},
      {R"(["true",true,false,null])", nullptr},
      {R"(["\"\\\/\b\f\n\r\t\u0001\u007f"])", R"(["\"\\/\b\f\n\r\t\u0001\u007F"])"},
      {"[\"\u00e9\u20ac\U0001F600\", 'it\\'s \"so\"']", R"(["\u00E9\u20AC\uD83D\uDE00","it's \"so\""])"},
      {R"(["\ud83d\ude00","\ud83dx","\udc00"])", R"(["\uD83D\uDE00","\uFFFDx","\uFFFD"])"},
      {"[1 /* one */, // two\n 2, {\"a\":[/**/3] /* still in the array's brackets */}]", R"([1,2,{"a":[3]}])"},
      {R"([1] and whatever follows)", "[1]"},
  };
  for (const auto& [text, written] : cases) {
    // True when the first character after the spaces is a brace. An array that contains an object
    // has its brace further on, and one without objects has none, so both go to the array parser.
    const bool object = std::string_view(text).find_first_not_of(' ') == std::string_view(text).find('{');
    const std::string result = object ? JsonObject::Parse(text).ToJson() : JsonArray::Parse(text).ToJson();
    EXPECT_EQ(result, written ? written : text);
  }
  // Numbers are written with up to 15 significant digits, which shows the inexact 0.1f as
  // 0.100000001490116. The two bytes are not valid UTF-8, and each is replaced on its own.
  EXPECT_EQ(JsonArray({0.1f, 2.0, -3, 1.0 / 3, "\xff\xc3"}).ToJson(),
            R"([0.100000001490116,2.0,-3,0.333333333333333,"\uFFFD\uFFFD"])");
}

TEST(Json, RefusesInvalidTextAndSaysWhere) {
  const std::pair<std::string, const char*> cases[] = {
      {"", "Expected ObjectStart but instead found None. (JSON line 1, column 1)"},
      {"[1]", "Expected ObjectStart but instead found ArrayStart."},
      {"12", "Expected ObjectStart but instead found Int."},
      {"{1:2}", "Expected PropertyName but instead found Int."},
      {"{\"a\":1", "Expected PropertyName but instead found None."},
      {"{\"a\":1,}", "Expected PropertyName but instead found ObjectEnd."},
      {"{\"a\":[1,]}", "Expected field token but instead found ArrayEnd."},
      {"{\"a\":", "Expected field token but instead found None."},
      {"{\n \"a\":1 \"b\":2}", "A ',' is missing. (JSON line 2, column 8)"},
      {"{\"a\":1,\"b\":{},\"a\":1}", "occurs twice"},
      {"{/**/\"a\":1}", "Unexpected character"},
      {"{\"a\":01}", "A ',' is missing"},
      {"{\"a\":.5}", "Unexpected character"},
      {"{\"a\":1.}", "Unexpected character"},
      {"{\"a\":+1}", "Unexpected character"},
      {"{\"a\":True}", "Unexpected character"},
      {"{\"a\":1e999}", "too large"},
      {"{\"a\":\"\n\"}", "control character"},
      {"{\"a\":\"\\x\"}", "Unknown escape"},
      {"{\"a\":\"\\u12", "Broken escape"},
      {"{\"a\":" + std::string(100'000, '['), "within each other"},
  };
  for (const auto& [text, message] : cases) {
    const std::string error = ErrorOf([&] { JsonObject::Parse(text); });
    // Cut to 50 characters, because the last case is 100,000 brackets long.
    EXPECT_NE(error.find(message), error.npos) << text.substr(0, 50) << ": " << error;
  }
}

TEST(Json, EveryTruncatedTextIsRefused) {
  const std::string text = R"({"a":[1,-2.5e-3,"x\u00e9\n",null,{"b":['c'/*d*/]},true],"b":{},"c":false})";
  // The whole text has to be valid, or the loop would prove nothing about the cuts.
  ASSERT_EQ(JsonObject::Parse(text).Size(), 3u);
  for (std::size_t length = 0; length < text.size(); ++length) {
    // On the heap and without a terminator, so that sanitizers notice reads beyond the end.
    const std::vector<char> cut(text.begin(), text.begin() + static_cast<std::ptrdiff_t>(length));
    EXPECT_THROW(JsonObject::Parse({cut.data(), cut.size()}), FormatError) << length;
  }
}

TEST(Json, StrictGettersConvertOrThrow) {
  const JsonObject o = JsonObject::Parse(
      R"({"half":2.5,"odd":3.5,"text":" 12 ","word":"abc","yes":true,"Yes":" TRUE ","none":null,"big":5000000000,
          "list":[1,"2",3.0],"holes":["a",null],"inner":{}})");
  // Halves round to the even neighbour: 2.5 gives 2 and 3.5 gives 4.
  EXPECT_EQ(o.Get<int>("half"), 2);
  EXPECT_EQ(o.Get<int>("odd"), 4);
  EXPECT_EQ(o.Get<int>("text"), 12);
  EXPECT_EQ(o.Get<float>("text"), 12.0f);
  EXPECT_EQ(o.Get<int>("yes"), 1);
  // Names are case-sensitive, so this is another member than "yes". Its text is trimmed and
  // compared without regard to case.
  EXPECT_TRUE(o.Get<bool>("Yes"));
  EXPECT_TRUE(o.Get<bool>("half"));
  EXPECT_EQ(o.Get<std::string>("yes"), "True");
  EXPECT_EQ(o.Get<std::string>("half"), "2.5");
  // Null reads as an empty text, but has no number to offer and throws further down.
  EXPECT_EQ(o.Get<std::string>("none"), "");
  EXPECT_EQ(o.Get<std::int64_t>("big"), 5'000'000'000);
  EXPECT_EQ(o.Get("absent", 7), 7);
  EXPECT_EQ(o.GetList<int>("list"), (std::vector<int>{1, 2, 3}));
  EXPECT_EQ(o.GetList<std::string>("holes"), (std::vector<std::string>{"a", ""}));

  EXPECT_THROW(o.Get<int>("big"), OverflowError);
  EXPECT_THROW(o.Get<std::uint8_t>("big"), OverflowError);
  EXPECT_THROW(o.Get<int>("none"), FormatError);
  // The default stands in for an absent member; one that is present but unreadable still throws.
  EXPECT_THROW(o.Get("word", 7), FormatError);
  EXPECT_THROW(o.Get<std::string>("inner"), FormatError);
  EXPECT_THROW(o.GetList<int>("holes"), FormatError);
  EXPECT_THROW(o.GetObject("list"), FormatError);
  EXPECT_EQ(ErrorOf([&] { o.Get<int>("absent"); }), "No JSON property named 'absent'.");
  EXPECT_NE(ErrorOf([&] { o.Get<int>("word"); }).find("'word'"), std::string::npos);
}

TEST(Json, LenientGettersFallBack) {
  const JsonObject o = JsonObject::Parse(
      R"({"two":2.0,"half":2.5,"text":" 12 ","word":"abc","yes":true,"one":1,"none":null,"big":5000000000,"o":{"a":[1]}})");
  // The columns hold the results for the fallbacks -1, -1.0f, true and "x". An int needs a whole
  // number in range, so 2.5 and 5000000000 fall back, while the float getter reads both. For a
  // bool, a present value that is not a boolean gives false, even the number 1; the fallback true
  // shows up just for the absent member.
  const std::tuple<const char*, int, float, bool, const char*> cases[] = {
      {"two", 2, 2.0f, false, "2"},
      {"half", -1, 2.5f, false, "2.5"},
      {"text", 12, 12.0f, false, " 12 "},
      {"word", -1, -1.0f, false, "abc"},
      {"yes", -1, -1.0f, true, "True"},
      {"one", 1, 1.0f, false, "1"},
      {"none", -1, -1.0f, false, "x"},
      {"big", -1, 5e9f, false, "5000000000"},
      {"o", -1, -1.0f, false, R"({"a":[1]})"},
      {"absent", -1, -1.0f, true, "x"},
  };
  for (const auto& [name, integer, number, flag, text] : cases) {
    EXPECT_EQ(o.GetOr(name, -1), integer) << name;
    EXPECT_EQ(o.GetOr(name, -1.0f), number) << name;
    EXPECT_EQ(o.GetOr(name, true), flag) << name;
    EXPECT_EQ(o.GetOr(name, "x"), text) << name;
  }
}

TEST(Json, MembersKeepTheirOrderHoweverManyThereAre) {
  // The sizes run from a few members to many, since order and lookup must not depend on the count.
  // With three members, m0 m1 m2 becomes m1 m2 m0: Put changes an existing member in place, but
  // one that was removed comes back at the end.
  for (const int count : {3, 8, 9, 200}) {
    JsonObject o;
    for (int i = 0; i < count; ++i) o.Put("m" + std::to_string(i), i);
    o.Put("m1", "changed");
    EXPECT_THROW(o.Add("m1", 1), ArgumentError);
    // Taken before the removal, so that the checks below show that the copy does not follow later
    // changes.
    const JsonObject copy = o;
    EXPECT_TRUE(o.Remove("m0"));
    EXPECT_FALSE(o.Remove("m0"));
    o.Put("m0", "again");

    EXPECT_EQ(o.Size(), copy.Size());
    EXPECT_EQ(o.begin()->first, "m1");
    EXPECT_EQ(o.begin()->second.To<std::string>(), "changed");
    EXPECT_EQ((o.end() - 1)->first, "m0");
    EXPECT_EQ(copy.begin()->first, "m0");
    // Starts at 2, because m0 and m1 hold texts by now.
    for (int i = 2; i < count; ++i) EXPECT_EQ(o.Get<int>("m" + std::to_string(i)), i);
    EXPECT_EQ(JsonObject::Parse(o.ToJson()).ToJson(), o.ToJson());
  }
}

}  // namespace
}  // namespace corvane
