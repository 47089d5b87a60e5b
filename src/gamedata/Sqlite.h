#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

struct sqlite3;
struct sqlite3_stmt;

namespace corvane {

/// A prepared statement that can run many times. `?` marks bound values. Throws Error with the database's message.
class SqliteStatement {
 public:
  SqliteStatement(sqlite3* database, const std::string& sql);

  /// Restarts the statement with these values for `?`. They must stay valid while rows are read.
  template <class... Values>
  SqliteStatement& Ask(const Values&... values) {
    Reset();
    int place = 0;
    (Bind(++place, values), ...);
    return *this;
  }
  void Reset();
  void Bind(int place, std::string_view text);
  void Bind(int place, std::int32_t number);
  /// Moves to the next row. Returns false after the last one.
  bool Next();
  /// Columns start at 0. The text is valid until the next row is read.
  std::string_view Text(int column) const;
  std::int32_t Number(int column) const;

 private:
  struct Finish {
    void operator()(sqlite3_stmt* statement) const;
  };
  std::unique_ptr<sqlite3_stmt, Finish> statement_;
};

class SqliteDatabase {
 public:
  /// Creates a database in memory.
  SqliteDatabase();
  /// Opens a file read-only.
  explicit SqliteDatabase(const std::string& file);

  SqliteStatement Prepare(const std::string& sql) const { return SqliteStatement(database_.get(), sql); }
  void Run(const std::string& sql) const { Prepare(sql).Next(); }
  /// Returns the content as a database file.
  std::string ToBytes() const;

 private:
  SqliteDatabase(const char* file, int flags);
  struct Close {
    void operator()(sqlite3* database) const;
  };
  std::unique_ptr<sqlite3, Close> database_;
};

}  // namespace corvane
