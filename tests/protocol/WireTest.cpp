#include "protocol/Wire.h"

#include "foundation/Errors.h"
#include "protocol/Codec.h"
#include "protocol/base.h"
#include "protocol/timedrewards.h"

namespace corvane {
namespace {

using Bytes = std::vector<std::uint8_t>;

TEST(Wire, CountsTakeOneToFourBytes) {
  const std::pair<std::uint32_t, Bytes> cases[] = {
      {0, {0}},
      {127, {0x7F}},
      {128, {0x80, 0x01}},
      {300, {0xAC, 0x02}},
      {16383, {0xFF, 0x7F}},
      {16384, {0x80, 0x80, 0x01}},
      {2097151, {0xFF, 0xFF, 0x7F}},
      {2097152, {0x80, 0x80, 0x80, 0x01}},
      {268435455, {0xFF, 0xFF, 0xFF, 0x7F}},
      {268435456, {0x80, 0x80, 0x80, 0x80}},
      {UINTV_MAX, {0xFF, 0xFF, 0xFF, 0xFF}},
  };
  for (const auto& [value, bytes] : cases) {
    Bytes written;
    WireWriter(written).Write_uintv(value);
    EXPECT_EQ(written, bytes) << value;
    EXPECT_EQ(GetSize_uintv(value), bytes.size());
    WireReader reader(bytes);
    EXPECT_EQ(reader.Read_uintv("count"), value);
    EXPECT_EQ(reader.Left(), 0);
    const Bytes start(bytes.begin(), bytes.end() - 1);
    WireReader cut(start);
    EXPECT_EQ(cut.Read_uintv("count"), 0u);
    EXPECT_TRUE(cut.Failed());
  }
  Bytes written;
  EXPECT_THROW(WireWriter(written).Write_uintv(UINTV_MAX + 1), ArgumentError);
  EXPECT_TRUE(written.empty());
}

template <class T>
Bytes Stored(T value) {
  Bytes bytes(WireWidth<T>);
  Store(bytes.data(), value);
  return bytes;
}

TEST(Wire, NumbersAreBigEndian) {
  EXPECT_EQ(Stored(std::int16_t{-2}), (Bytes{0xFF, 0xFE}));
  EXPECT_EQ(Stored(std::int32_t{1000}), (Bytes{0, 0, 3, 0xE8}));
  EXPECT_EQ(Stored(1.0f), (Bytes{0x3F, 0x80, 0, 0}));
  EXPECT_EQ(Stored(-2.5f), (Bytes{0xC0, 0x20, 0, 0}));
  bool flag = false;
  const std::uint8_t two = 2;
  Load(&two, flag);
  EXPECT_EQ(Stored(flag), Bytes{1});
}

TEST(Wire, DatesAreWholeSecondsWithinTheirRange) {
  const DateTime epoch = DateTime::FromDate(1970, 1, 1);
  const std::tuple<DateTime, Bytes, DateTime> cases[] = {
      {epoch, {0, 0, 0, 0}, epoch},
      {epoch + TimeSpan::FromMilliseconds(1500), {0, 0, 0, 1}, epoch + TimeSpan::FromSeconds(1)},
      {epoch - TimeSpan::FromMilliseconds(1500), {0xFF, 0xFF, 0xFF, 0xFF}, epoch - TimeSpan::FromSeconds(1)},
      {DateTime(), {0x80, 0, 0, 0}, DateTime::FromDate(1901, 12, 13, 20, 45, 52)},
      {DateTime::FromDate(2100, 1, 1), {0x7F, 0xFF, 0xFF, 0xFF}, DateTime::FromDate(2038, 1, 19, 3, 14, 7)},
  };
  for (const auto& [date, bytes, back] : cases) {
    EXPECT_EQ(Stored(date), bytes);
    DateTime read;
    Load(bytes.data(), read);
    EXPECT_EQ(read, back);
  }
}

TEST(Wire, InvalidTextIsRepaired) {
  const std::pair<std::string_view, std::string_view> cases[] = {
      {"", ""},
      {"plain", "plain"},
      {"Flamme d'\xC3\xA9t\xC3\xA9", "Flamme d'\xC3\xA9t\xC3\xA9"},
      {"\xF0\x9F\x94\xA5", "\xF0\x9F\x94\xA5"},
      {"a\xFF"
       "b",
       "a\xEF\xBF\xBD"
       "b"},
      {"cut \xE7\x81", "cut \xEF\xBF\xBD"},                      // one replacement for an incomplete letter
      {"\xC0\xAF", "\xEF\xBF\xBD\xEF\xBF\xBD"},                  // overlong
      {"\xED\xA0\x80", "\xEF\xBF\xBD\xEF\xBF\xBD\xEF\xBF\xBD"},  // half of a surrogate pair
      {"a long text, ASCII but for its end \x80", "a long text, ASCII but for its end \xEF\xBF\xBD"},
      {"\xF4\x90\x80\x80", "\xEF\xBF\xBD\xEF\xBF\xBD\xEF\xBF\xBD\xEF\xBF\xBD"},  // above the highest code point
  };
  for (const auto& [sent, shown] : cases)
    for (const std::size_t behind : {0, 40}) {  // short texts are read differently near the end
      Bytes bytes = {static_cast<std::uint8_t>(sent.size())};
      bytes.insert(bytes.end(), sent.begin(), sent.end());
      bytes.insert(bytes.end(), behind, 0xFF);
      WireReader reader(bytes);
      std::string text = "before";
      reader.Read_String(text, "text");
      EXPECT_EQ(text, shown);
      EXPECT_EQ(reader.Left(), behind);
    }
}

TEST(Wire, ImpossibleCountsReserveNoMemory) {
  const Bytes bytes = {0, 0xFF, 0xFF, 0xFF, 0xFF, 1, 2, 3};  // an empty key, then a count of half a billion numbers
  QxListProperty list;
  WireReader reader(bytes);
  list.FromBinary(reader);
  EXPECT_STREQ(reader.FailedField(), "values");
  EXPECT_EQ(list.values.capacity(), 0u);
}

}  // namespace
}  // namespace corvane
