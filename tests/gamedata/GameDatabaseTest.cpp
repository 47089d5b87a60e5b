/*
 * Packs small CSV tables into a database with Make, writes the bytes to a temporary folder and
 * opens the file by its path, so that storing and reading are checked together. One test alters
 * the stored file through SQLite itself to get a different schema; the others check the messages
 * and exceptions for faulty input. The folder object is declared before the database that reads
 * from it, so it is destroyed later.
 */
#include "gamedata/GameDatabase.h"

#include <gtest/gtest.h>
#include <sqlite3.h>

#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "foundation/Errors.h"
#include "foundation/Table.h"

namespace corvane {
namespace {

Table Plain(const char* name, const char* text) { return Table(name, text, Table::Cells::Plain); }

TEST(GameDatabase, ReturnsItsTextsAndQuests) {
  // Only 'knight' has a German cell with text: 'say' ends in a bare comma and the second table has
  // no such column. So German counts one text below.
  const Table texts[] = {Plain("heroes", "key,en_us,de\nknight,007,Ritter\nsay,\"a \"\"b\"\", c\",\n"),
                         Plain("more", "key,en_us\nend,The end")};
  const Table quests[] = {
      Plain("quests", "questKey,isLive,questQuantity,rewardItem3,rowNumber\nfirst,TRUE,5,gold,9\n")};
  const engine::TemporaryFolder folder;
  engine::Files::Write(folder / "game.db", GameDatabase::Make(texts, quests));

  const GameDatabase database(folder / "game.db");
  const TextTable english = database.GetTexts("default");
  EXPECT_EQ(english.Find("knight"), "007");
  EXPECT_EQ(english.Find("say"), "a \"b\", c");
  EXPECT_EQ(english.Find("end"), "The end");
  EXPECT_EQ(database.GetTexts("de").Size(), 1u);
  EXPECT_EQ(database.GetTexts("ru").Size(), 0u);

  const auto quest = database.FindQuest("first");
  ASSERT_TRUE(quest);
  EXPECT_TRUE(quest->isLive);
  EXPECT_FALSE(quest->syncClientState);
  EXPECT_EQ(quest->questQuantity, 5);
  EXPECT_EQ(quest->rewardItem3, "gold");
  EXPECT_EQ(quest->rowNumber, 9);
  // The quotes stay part of the key, so no row matches. Pasted into the SQL text, the condition
  // would hold for every row.
  EXPECT_FALSE(database.FindQuest("first' OR '1'='1"));
}

TEST(GameDatabase, ReadsDatabasesOfOtherVersions) {
  const engine::TemporaryFolder folder;
  const std::string file = folder / "game.db";
  engine::Files::Write(file, GameDatabase::Make({}, std::array{Plain("quests", "questKey,icon,rewardAmt1\nq,old,3")}));
  sqlite3* raw = nullptr;
  sqlite3_open(file.c_str(), &raw);
  // Fields are matched by column name: the dropped column leaves its field at the default and the
  // added one is ignored.
  const char* changes = "ALTER TABLE quest DROP COLUMN icon; ALTER TABLE quest ADD COLUMN season TEXT";
  EXPECT_EQ(sqlite3_exec(raw, changes, nullptr, nullptr, nullptr), SQLITE_OK);
  sqlite3_close(raw);

  const auto quest = GameDatabase(file).FindQuest("q");
  ASSERT_TRUE(quest);
  EXPECT_EQ(quest->icon, "");
  EXPECT_EQ(quest->rewardAmt1, 3);
}

TEST(GameDatabase, ErrorsNameTheTableAndTheFault) {
  const auto fault = [](const char* texts, const char* quests) -> std::string {
    try {
      GameDatabase::Make(std::array{Plain("texts", texts)}, std::array{Plain("quests", quests)});
      return "none";
    } catch (const FormatError& error) {
      return error.what();
    }
  };
  EXPECT_EQ(fault("key,klingon\na,b", ""), "texts: unknown language 'klingon'.");
  // A repeated key is refused. Just the first 14 characters are compared, up to the end of the
  // row's name.
  EXPECT_EQ(fault("key,de\na,b\na,c", "").substr(0, 14), "texts, row 'a'");
  EXPECT_EQ(fault("key,de", "questKey,questQuantity\nq,five"),
            "quests, row 'q', column 'questQuantity': 'five' is not an integer in range.");
}

TEST(GameDatabase, RefusesFilesThatAreNotDatabases) {
  const engine::TemporaryFolder folder;
  engine::Files::Write(folder / "game.db", std::string(5000, 'x'));
  // A path without a file must throw as well, instead of yielding a new empty database.
  for (const char* name : {"game.db", "none.db"}) EXPECT_THROW(GameDatabase(folder / name), FormatError) << name;
}

}  // namespace
}  // namespace corvane
