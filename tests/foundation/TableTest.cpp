/*
 * Checks the reader for comma-separated tables, from splitting text into cells to typed access and
 * lookup by key. The first line names the columns and the first cell of a row is its key.
 * Converted cells are normalized, while plain ones stay close to the text. CSVRowByKey keeps one
 * row for a key, and CSVRowsByKey collects the rows that share a value in a chosen column.
 */
#include "foundation/Table.h"

#include <gtest/gtest.h>

#include "foundation/Errors.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

// Returns the message of the thrown error, or a fixed text if there was none.
std::string ErrorOf(const std::function<void()>& action) {
  try {
    action();
  } catch (const Error& error) {
    return error.what();
  }
  return "no error";
}

/// Returns the rows, separated by "|", with cells separated by ";". Missing cells are "-".
std::string Dump(const Table& table) {
  std::string dump;
  for (const Row row : table) {
    for (const std::string_view column : table.Columns()) dump += row.GetOr(column, "-") + ';';
    // Turns the separator after the last cell into the end of the row.
    dump.back() = '|';
  }
  return dump;
}

TEST(Table, SplitsTextIntoRowsAndCells) {
  // A quoted cell that is never closed, or has text after its closing quote, counts as missing.
  // Outer quotes are dropped, but doubled ones inside stay doubled. With two columns of the same
  // name, the last cell present wins: "1,2" gives 2 for both, and "3" alone gives 3.
  const std::pair<const char*, const char*> cases[] = {
      {"", ""},
      {"a,b,\n1,x\n", "1;x|"},                  // a comma after the last name adds no column
      {"a,b\r\n1,x\r\n\r\n\n2,y", "1;x|2;y|"},  // any line end, blank lines
      {"\xEF\xBB\xBF"
       "a,b\n1,x",
       "1;x|"},                                       // a byte order mark, as written by spreadsheets
      {"a,b,c\n1,,3\n4,5\n6", "1;-;3|4;5;-|6;-;-|"},  // no cells remain from the previous line
      {"a,b\n1,2,3,4\n5,6", "1;2|5;6|"},
      {"a,b\n\"1\" ,\"x,y\nz\"\n", "1;x,y\nz|"},
      {"a,b\n1,\"\"\"so\"\" it\"\n", "1;so\"\" it|"},
      {"a,b\n1,\"\"\n", "1;|"},
      {"a,b\n\"\",x\n2,y", "2;y|"},  // rows with an empty text as key are skipped
      {"a,b\n\"1\"2,y", "1;-|2;y|"},
      {"a,b\n1,\"never closed", "1;-|"},
      {"a,a\n1,2\n3", "2;2|3;3|"},
      {"a,a longer name than eight\n1,and longer cells than eight,\n", "1;and longer cells than eight|"},
  };
  for (const auto& [text, dump] : cases) EXPECT_EQ(Dump(Table("t", text)), dump) << text;
}

TEST(Table, RefusesInvalidTables) {
  EXPECT_EQ(ErrorOf([] { Table("heroes", "a,b\n1,2\n\n,3"); }), "heroes, line 4: the first cell is empty.");
  EXPECT_EQ(ErrorOf([] { Table("heroes", ",\n1"); }), "heroes has no column names in its first line.");
  // A column without a name is accepted as long as its cells are empty.
  EXPECT_NE(ErrorOf([] { Table("heroes", "a,,c\nx,2,3"); }).find("row 'x'"), std::string::npos);
  EXPECT_EQ(Table("heroes", "a,,c\nx,,3").Size(), 1u);
}

TEST(Table, EveryTruncatedTextIsATableOrAnError) {
  const std::string text = "key,a name\r\n\"k,\"\"1\"\"\" ,x\r\n2,\"long enough for eight\"\n3,y";
  // Includes the full length. Wherever the text is cut, the outcome is a table or a FormatError;
  // another exception would fail the test.
  for (std::size_t length = 0; length <= text.size(); ++length) {
    // A heap copy of exactly this size lets sanitizers notice reads beyond the end.
    const std::vector<char> cut(text.begin(), text.begin() + static_cast<std::ptrdiff_t>(length));
    try {
      EXPECT_LE(Table("t", {cut.data(), cut.size()}).Size(), 3u);
    } catch (const FormatError&) {
    }
  }
}

TEST(Table, ConvertsCells) {
  struct Case {
    const char* cell;
    std::int32_t integer;
    float number;
    bool flag;
    const char* text;
  };
  // The results belong to the fallbacks -1, -1.0f, true and "-". Numbers lose needless characters,
  // so " +007 " reads as "7", and floats keep seven significant digits as text. A comma is
  // accepted between thousands but not in "1,2,3". A present cell that is no boolean gives false;
  // the fallback true is left for the empty cell.
  const Case cases[] = {
      {"12", 12, 12, false, "12"},
      {" +007 ", 7, 7, false, "7"},
      {"5000000000", -1, 5e9f, false, "5000000000"},
      {"1.50", -1, 1.5f, false, "1.5"},
      {"2.0", 2, 2, false, "2"},
      {"3.14159274", -1, 3.14159274f, false, "3.141593"},
      {"\"1,000\"", 1000, 1000, false, "1,000"},
      {"\"1,2,3\"", -1, -1, false, "1,2,3"},
      {"TRUE", -1, -1, true, "True"},
      {"yes", -1, -1, false, "yes"},
      {"Infinity", -1, std::numeric_limits<float>::infinity(), false, "Infinity"},
      {"nan", -1, -1, false, "nan"},
      {"one\\ntwo\"", -1, -1, false, "one\ntwo"},
      {"", -1, -1, true, "-"},
  };
  for (const Case& c : cases) {
    const Table table("t", std::string("key,cell\nx,") + c.cell);
    const Column column = table.GetColumn("cell");
    EXPECT_EQ(table[0].GetOr(column, -1), c.integer) << c.cell;
    EXPECT_EQ(table[0].GetOr(column, -1.0f), c.number) << c.cell;
    EXPECT_EQ(table[0].GetOr(column, true), c.flag) << c.cell;
    EXPECT_EQ(table[0].GetOr(column, "-"), c.text) << c.cell;
  }

  // Plain cells keep spaces, leading zeros and case, and lose just the outer quotes. Getters still
  // convert " 007" to 7, but here "1,000" is no number.
  const Table plain("t", "key,a,b,c,d\nx, 007,TRUE,\"\"\"q\"\"\",\"1,000\"", Table::Cells::Plain);
  EXPECT_EQ(Dump(plain), "x; 007;TRUE;\"\"q\"\";1,000|");
  EXPECT_EQ(plain[0].GetOr("a", 0), 7);
  EXPECT_EQ(plain[0].GetOr("d", 0), 0);
  EXPECT_TRUE(plain[0].GetOr("b", false));
}

TEST(Table, ErrorsNameFileRowAndColumn) {
  const Table table("heroes", "key,power\nknight,strong\npage,");
  EXPECT_EQ(ErrorOf([&] { table[0].Get<int>("power"); }),
            "heroes, row 'knight', column 'power': 'strong' is not an integer in range.");
  // An empty cell counts as missing, so even reading it as text throws.
  EXPECT_NE(ErrorOf([&] { table[1].Get<std::string>("power"); }).find("row 'page'"), std::string::npos);
  EXPECT_NE(ErrorOf([&] { table[0].Get<float>("speed"); }).find("no such column"), std::string::npos);
  EXPECT_THROW(table.GetColumn("speed"), KeyError);
  EXPECT_THROW(table[2], KeyError);
}

TEST(Table, TheLastRowWithAKeyWins) {
  LogLines log;
  const CSVRowByKey table("levels", "level,xp\n1,10\n2,20\n1,11\n 2,21\n3,30\n");
  // The second row with key 1 takes the place of the first. Keys are compared as written, so " 2"
  // is a key of its own although its cell reads as 2.
  EXPECT_EQ(Dump(table), "1;11|2;20|2;21|3;30|");
  EXPECT_EQ(table["1"].GetOr("xp", 0), 11);
  EXPECT_EQ(table[" 2"].GetOr("xp", 0), 21);
  EXPECT_EQ(table["3"].GetOr("xp", 0), 30);
  EXPECT_FALSE(table.Has("4"));
  // Neither the repeated key nor the question whether "4" exists is worth a log entry.
  EXPECT_EQ(log.Text(), "");

  // A lookup that fails is logged and gives an empty row instead of throwing. Reading text from
  // that row logs again and returns the fallback, while reading a number throws.
  const Row missing = table["4"];
  EXPECT_FALSE(missing);
  EXPECT_TRUE(log.Contain("Couldn't find key in file"));
  EXPECT_EQ(missing.GetOr("xp", "none"), "none");
  EXPECT_TRUE(log.Contain("null dictionary"));
  EXPECT_THROW(missing.GetOr("xp", 0), NullError);
}

TEST(Table, GroupsRowsByAColumn) {
  LogLines log;
  const char* text = "day,calendar\n1,b\n2,a\n3,b\n4,\n5,a\n6,b";
  const CSVRowsByKey table("days", text, "calendar");
  // Groups come in the order in which their values first appear. Row 4 has no calendar and is
  // filed under the empty text.
  EXPECT_EQ(table.Keys(), (std::vector<std::string>{"b", "a", ""}));
  // The unknown "c" gives an empty group, so looping over it is fine; the miss is logged.
  const std::pair<const char*, std::vector<int>> groups[] = {{"b", {1, 3, 6}}, {"a", {2, 5}}, {"", {4}}, {"c", {}}};
  for (const auto& [key, days] : groups) {
    std::vector<int> found;
    for (const Row row : table[key]) found.push_back(row.Get<int>("day"));
    EXPECT_EQ(found, days) << key;
  }
  EXPECT_TRUE(log.Contain("Couldn't find key in file"));
  // The same text is refused when its cells are read as plain.
  EXPECT_THROW(CSVRowsByKey("days", text, "calendar", Table::Cells::Plain), FormatError);
}

}  // namespace
}  // namespace corvane
