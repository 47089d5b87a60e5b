/*
 * Builds the database of quests and texts as bytes, and later opens such a file to read from it.
 * VisitColumns is the one list that ties column names to the fields of a quest, and creating,
 * inserting, selecting and reading all go through it, so their positions agree. Make fills the
 * tables from plain ones inside one transaction. When a file is opened, the constructor prepares a
 * quest query that fits the columns the file has, and FindQuest runs this shared statement again
 * for each key. GetTexts instead copies a whole language into memory.
 */
#include "gamedata/GameDatabase.h"

#include <algorithm>

#include "foundation/Errors.h"
#include "foundation/Logger.h"
#include "foundation/Table.h"
#include "gamedata/Localization.h"

namespace corvane {
namespace {

/// Visits all columns of a quest in the order of its fields.
template <class Quest, class Visit>
void VisitColumns(Quest& quest, const Visit& visit) {
  // The INSERT names no columns, so it depends on CREATE TABLE having used this same order. A new
  // field needs a line here to be stored and read, and a renamed column reads as missing in
  // databases that were made before.
  visit("questKey", quest.questKey);
  visit("isLive", quest.isLive);
  visit("questType", quest.questType);
  visit("questSubType", quest.questSubType);
  visit("goButtonLink", quest.goButtonLink);
  visit("ignoreInventorySpaceCheck", quest.ignoreInventorySpaceCheck);
  visit("isIntroTutorial", quest.isIntroTutorial);
  visit("tutorialFlowID", quest.tutorialFlowID);
  visit("titleText", quest.titleText);
  visit("summaryText", quest.summaryText);
  visit("prereqQuestComplete", quest.prereqQuestComplete);
  visit("prereqMaxAccountLevel", quest.prereqMaxAccountLevel);
  visit("prereqAccountLevel", quest.prereqAccountLevel);
  visit("questObjective", quest.questObjective);
  visit("questArgument", quest.questArgument);
  visit("questQuantity", quest.questQuantity);
  visit("accountXpReward", quest.accountXpReward);
  visit("rewardItem1", quest.rewardItem1);
  visit("rewardAmt1", quest.rewardAmt1);
  visit("rewardItem2", quest.rewardItem2);
  visit("rewardAmt2", quest.rewardAmt2);
  visit("rewardItem3", quest.rewardItem3);
  visit("rewardAmt3", quest.rewardAmt3);
  visit("icon", quest.icon);
  visit("autoShowIntroConvo", quest.autoShowIntroConvo);
  visit("autoShowQuestInfo", quest.autoShowQuestInfo);
  visit("autoShowQuestComplete", quest.autoShowQuestComplete);
  visit("introConvo", quest.introConvo);
  visit("outroConvo", quest.outroConvo);
  visit("tutorialOnActivate", quest.tutorialOnActivate);
  visit("tutorialOnComplete", quest.tutorialOnComplete);
  visit("activeTimespan", quest.activeTimespan);
  visit("inactiveTimespan", quest.inactiveTimespan);
  visit("claimableTimespan", quest.claimableTimespan);
  visit("syncClientState", quest.syncClientState);
  visit("completionChatMsgId", quest.completionChatMsgId);
  visit("rowNumber", quest.rowNumber);
}

/// Joins the results of `make` for each column with commas.
template <class Make>
std::string ForColumns(const Make& make) {
  std::string list;
  // Only the types of the fields matter here; the values of this quest are not used.
  DB_quest_Entry quest;
  VisitColumns(quest, [&](const char* name, const auto& field) {
    if (!list.empty()) list += ',';
    // The visitor takes each field as a const reference, so the type to compare with is `const
    // std::string&`. Numbers and bools give false.
    list += make(name, std::is_same_v<decltype(field), const std::string&>);
  });
  return list;
}

/// Columns that an older database lacks keep their default.
std::string ColumnsOf(const SqliteDatabase& database) {
  std::vector<std::string> known;
  SqliteStatement columns = database.Prepare("SELECT name FROM pragma_table_info('quest')");
  while (columns.Next()) known.emplace_back(columns.Text(0));
  // NULL holds the place of a missing column. Leaving it out would shift the later columns, and
  // FindQuest reads them by position.
  return ForColumns([&](std::string name, bool) { return std::ranges::count(known, name) > 0 ? name : "NULL"; });
}

// SQL cannot bind a table name as a parameter, so the language becomes part of the statement
// itself.
std::string TableOf(std::string_view language) { return "localization_" + std::string(language); }

void MakeTables(const SqliteDatabase& database) {
  // Each language gets a table even if no text file has a column for it. The one for en_us stays
  // empty, because WriteTexts puts English into the default table.
  for (const char* language : GameDatabase::languages)
    database.Run("CREATE TABLE " + TableOf(language) + "(id TEXT PRIMARY KEY, text TEXT) WITHOUT ROWID");
  // The primary key makes a second quest with the same key fail on insert, also when the two come
  // from different files.
  database.Run("CREATE TABLE quest(" +
               ForColumns([](std::string name, bool isText) { return name + (isText ? " TEXT" : " INTEGER"); }) +
               ", PRIMARY KEY(questKey)) WITHOUT ROWID");
}

/// Adds the row to errors that occur while it is written.
template <class Write>
void WriteRow(const Table& table, const Row& row, const Write& write) {
  // A FormatError passes through unchanged. Other errors, such as a duplicate key reported by the
  // database, become a FormatError that names the file and the row.
  try {
    write();
  } catch (const FormatError&) {
    throw;
  } catch (const Error& error) {
    throw FormatError(table.FileName() + ", row '" + std::string(row.Key()) + "': " + error.what());
  }
}

void WriteTexts(const SqliteDatabase& database, const Table& texts) {
  for (const std::string_view language : texts.Columns()) {
    // The first column holds the text ids, not a language.
    if (language == texts.Columns().front()) continue;
    // This check comes before the name is put into SQL, and it reports a misspelt column by file
    // instead of as a missing table.
    if (std::ranges::count(GameDatabase::languages, language) == 0)
      throw FormatError(texts.FileName() + ": unknown language '" + std::string(language) + "'.");
    // English is also the default language, so it is stored only once.
    const std::string table = TableOf(language == "en_us" ? "default" : language);
    SqliteStatement insert = database.Prepare("INSERT INTO " + table + " VALUES (?,?)");
    // A row without a cell for this language is not inserted, which leaves a gap that the default
    // texts can fill. TextForPlayers runs inside the callback, so its errors get the row added
    // too.
    for (const Row row : texts)
      if (row.Has(language)) WriteRow(texts, row, [&] { insert.Ask(row.Key(), TextForPlayers(row, language)).Next(); });
  }
}

void WriteQuests(const SqliteDatabase& database, const Table& quests) {
  // Gives one question mark per visited column, so the number of values matches the table that
  // MakeTables created.
  SqliteStatement insert =
      database.Prepare("INSERT INTO quest VALUES (" + ForColumns([](std::string, bool) { return "?"; }) + ")");
  for (const Row row : quests) {
    // A new quest for each row keeps values of the previous row from leaking into missing cells.
    // Those are stored with the default of the field, not as NULL.
    DB_quest_Entry quest;
    // SQLite refuses new bindings on a statement that has run until it is reset.
    insert.Reset();
    int place = 0;
    VisitColumns(quest, [&]<class Field>(const char* name, Field& field) {
      if (row.Has(name)) field = row.Get<Field>(name);
      // Parameters count from 1, so the place is raised before use: questKey is 1, isLive is 2.
      insert.Bind(++place, field);
    });
    WriteRow(quests, row, [&] { insert.Next(); });
  }
}

}  // namespace

// The try block also covers the member initialisers, so a failure to open the file or to prepare
// the query gets the file name as well. The database must stay declared before the statement,
// since members are initialised in that order and the query is prepared from the database.
GameDatabase::GameDatabase(const std::filesystem::path& file) try
    : database_(file),
      findQuest_(database_.Prepare("SELECT " + ColumnsOf(database_) + " FROM quest WHERE questKey = ?")) {
  // The argument stops the check after the first problem. A sound file gives the single row "ok";
  // otherwise the row describes the problem and becomes the error text.
  SqliteStatement check = database_.Prepare("PRAGMA quick_check(1)");
  if (!check.Next() || check.Text(0) != "ok") throw Error(std::string(check.Text(0)));
} catch (const Error& error) {
  // The members are already destroyed here, so the message may use only the parameter and the
  // error.
  throw FormatError("Failed to open game database: " + file.string() + ": " + error.what());
}

// For a database from Make, "en_us" gives an empty table; the English texts are under "default".
TextTable GameDatabase::GetTexts(std::string_view language) const {
  TextTable texts;
  SqliteStatement all = database_.Prepare("SELECT id, text FROM " + TableOf(language));
  while (all.Next()) texts.Add(all.Text(0), all.Text(1));
  return texts;
}

// A failed read is logged and then looks like a missing quest to the caller. The prepared
// statement is shared between calls, so two lookups must not overlap.
std::optional<DB_quest_Entry> GameDatabase::FindQuest(std::string_view key) const {
  DB_quest_Entry quest;
  try {
    if (!findQuest_.Ask(key).Next()) return std::nullopt;
    // Result columns count from 0, unlike parameters. The counter starts at -1 because it is
    // raised before each read, so questKey reads column 0.
    int column = -1;
    VisitColumns(quest, [&]<class Field>(const char*, Field& field) {
      ++column;
      if constexpr (std::is_same_v<Field, std::string>)
        field = findQuest_.Text(column);
      else if constexpr (std::is_same_v<Field, bool>)
        field = findQuest_.Number(column) == 1;
      else
        field = findQuest_.Number(column);
    });
    // A statement that stopped on a row keeps its read open until it is reset. The path without a
    // match has already run to its end.
    findQuest_.Reset();
    return quest;
  } catch (const Error& error) {
    Logger::Exception(error, "Failed to find entry in game database", Logger::LocalAndRemote,
                      {{"table", "quest"}, {"primary_key", "questKey"}, {"key", std::string(key)}});
    return std::nullopt;
  }
}

// The tables of one kind are merged, so an id that occurs in two text files for the same language
// fails at the second one. An exception leaves before ToBytes, so no partly filled database is
// returned.
std::string GameDatabase::Make(std::span<const Table> texts, std::span<const Table> quests) {
  const SqliteDatabase database;
  // Without a surrounding transaction, SQLite would commit every insert separately, which is much
  // slower.
  database.Run("BEGIN");
  MakeTables(database);
  for (const Table& table : texts) WriteTexts(database, table);
  for (const Table& table : quests) WriteQuests(database, table);
  database.Run("COMMIT");
  return database.ToBytes();
}

}  // namespace corvane
