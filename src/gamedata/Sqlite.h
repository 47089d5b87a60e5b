#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

struct sqlite3;
struct sqlite3_stmt;

namespace corvane {

/// A question to an SQLite database, prepared once and asked often: `?` stands for what is bound. Every failure throws
/// Error, in the database's words.
class SqliteStatement {
 public:
  SqliteStatement(sqlite3* database, const std::string& sql);

  /// Begins anew with these values in the places of `?`, which must live on while rows are read.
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
  /// Goes to the next row; false behind the last one.
  bool Next();
  /// Of the row, counted from 0; the text is there until the next one is asked for.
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
  /// In memory, to be filled.
  SqliteDatabase();
  /// Only to read.
  explicit SqliteDatabase(const std::string& file);

  SqliteStatement Prepare(const std::string& sql) const { return SqliteStatement(database_.get(), sql); }
  void Run(const std::string& sql) const { Prepare(sql).Next(); }
  /// As it would stand in a file.
  std::string ToBytes() const;

 private:
  SqliteDatabase(const char* file, int flags);
  struct Close {
    void operator()(sqlite3* database) const;
  };
  std::unique_ptr<sqlite3, Close> database_;
};

}  // namespace corvane
