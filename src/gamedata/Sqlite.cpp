/*
 * Wraps the C interface of SQLite in two owning classes whose failures become exceptions. A
 * database prepares statements, and each statement is reset, bound, stepped with Next and then
 * read column by column. Deleters on the smart pointers finalize statements and close databases.
 */
#include "gamedata/Sqlite.h"

#include <sqlite3.h>

#include "foundation/Errors.h"

namespace corvane {
namespace {

// Call this directly after the SQLite call it checks, because the message describes the most
// recent failure on the connection.
void Check(sqlite3* database, bool good) {
  if (!good) throw Error(std::string("SQLite error: ") + sqlite3_errmsg(database));
}

}  // namespace

SqliteStatement::SqliteStatement(sqlite3* database, const std::string& sql) {
  sqlite3_stmt* statement = nullptr;
  // SQLite leaves the pointer null on failure, so throwing before statement_ owns it leaks
  // nothing. Only the first statement in the text is compiled.
  Check(database, sqlite3_prepare_v2(database, sql.c_str(), -1, &statement, nullptr) == SQLITE_OK);
  statement_.reset(statement);
}

void SqliteStatement::Finish::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

void SqliteStatement::Reset() { sqlite3_reset(statement_.get()); }  // its result only repeats the last error

// The null destructor tells SQLite not to copy the text, so its memory must outlive the reading of
// rows. Places start at 1.
void SqliteStatement::Bind(int place, std::string_view text) {
  Check(sqlite3_db_handle(statement_.get()),
        sqlite3_bind_text(statement_.get(), place, text.data(), static_cast<int>(text.size()), nullptr) == SQLITE_OK);
}

void SqliteStatement::Bind(int place, std::int32_t number) {
  Check(sqlite3_db_handle(statement_.get()), sqlite3_bind_int(statement_.get(), place, number) == SQLITE_OK);
}

bool SqliteStatement::Next() {
  const int result = sqlite3_step(statement_.get());
  // A row and the end of the rows are both normal results. Anything else, such as a locked
  // database, throws.
  Check(sqlite3_db_handle(statement_.get()), result == SQLITE_ROW || result == SQLITE_DONE);
  return result == SQLITE_ROW;
}

std::string_view SqliteStatement::Text(int column) const {
  const unsigned char* text = sqlite3_column_text(statement_.get(), column);
  // SQL NULL becomes an empty text.
  if (!text) return {};
  // The size must be asked after the text, since fetching the text may convert the value and
  // change its length.
  return {reinterpret_cast<const char*>(text),
          static_cast<std::size_t>(sqlite3_column_bytes(statement_.get(), column))};
}

std::int32_t SqliteStatement::Number(int column) const { return sqlite3_column_int(statement_.get(), column); }

SqliteDatabase::SqliteDatabase() : SqliteDatabase(":memory:", SQLITE_OPEN_READWRITE) {}
SqliteDatabase::SqliteDatabase(const std::string& file) : SqliteDatabase(file.c_str(), SQLITE_OPEN_READONLY) {}

SqliteDatabase::SqliteDatabase(const char* file, int flags) {
  sqlite3* database = nullptr;
  const int result = sqlite3_open_v2(file, &database, flags, nullptr);
  database_.reset(database);  // must be closed even after a failure
  Check(database, result == SQLITE_OK);
}

// This variant delays the real closing until the last statement is finalized, so statements may be
// destroyed after their database.
void SqliteDatabase::Close::operator()(sqlite3* database) const { sqlite3_close_v2(database); }

std::string SqliteDatabase::ToBytes() const {
  sqlite3_int64 size = 0;
  // SQLite allocates this buffer, so it must be released with sqlite3_free, even if copying it
  // throws.
  const std::unique_ptr<unsigned char, decltype(&sqlite3_free)> bytes(
      sqlite3_serialize(database_.get(), "main", &size, 0), &sqlite3_free);
  Check(database_.get(), bytes != nullptr);
  return {reinterpret_cast<const char*>(bytes.get()), static_cast<std::size_t>(size)};
}

}  // namespace corvane
