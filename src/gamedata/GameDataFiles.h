/*
 * Turns pairs of file name and target into jobs and runs them in parallel. Each overload of `Add`
 * wraps the parsing for its kind of target in a reader, and the private `Read` fetches the file,
 * calls that reader and catches its exceptions. A broken file therefore doesn't stop the others.
 * The first exception is kept under a mutex, and the public `Read` throws it again when the jobs
 * are done.
 */
#pragma once

#include <exception>
#include <functional>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

#include "foundation/Logger.h"
#include "foundation/Parallel.h"
#include "gamedata/GameData.h"

namespace corvane {

/// Collects the files to read, then reads them in parallel.
class GameDataFiles {
 public:
  using Cells = Table::Cells;
  explicit GameDataFiles(const GameData::Source& source) : source_(source) {}

  /// Adds a file with its own reader.
  void Add(std::string name, std::function<void(const std::string& name, std::string_view text)> read) {
    // The job captures `this`, so the object must not be moved or destroyed before the jobs have
    // run.
    jobs_.emplace_back([this, name = std::move(name), read = std::move(read)] { Read(name, read); });
  }

  void Add(std::string name, Table& table) {
    // The target is captured by reference and assigned without a lock. It must outlive the jobs,
    // and two files must not share one target.
    Add(std::move(name), [&](const std::string& file, std::string_view text) { table = Table(file, text); });
  }
  void Add(std::string name, CSVRowByKey& table, Cells cells = Cells::Typed) {
    Add(std::move(name),
        [&, cells](const std::string& file, std::string_view text) { table = CSVRowByKey(file, text, cells); });
  }
  void Add(std::string name, CSVRowsByKey& table, std::string column, Cells cells = Cells::Typed) {
    // The column name is moved into the reader because the parameter is gone by the time the job
    // runs.
    Add(std::move(name), [&, column = std::move(column), cells](const std::string& file, std::string_view text) {
      table = CSVRowsByKey(file, text, column, cells);
    });
  }

  /// Creates a record from each row.
  template <class T>
  requires std::is_constructible_v<T, const Row&>
  void Add(std::string name, Keyed<T>& records) {
    Add(std::move(name), [&](const std::string& file, std::string_view text) {
      // These rows exist only during the job, so the constructor of T must copy what it wants to
      // keep.
      const CSVRowByKey rows(file, text, Cells::Plain);
      records = Keyed<T>(file);
      records.Reserve(rows.Size());
      for (const Row row : rows) records.Put(row.Key(), T(row));
    });
  }
  template <class T>
  void Add(std::string name, Keyed<std::vector<T>>& records, std::string column) {
    Add(std::move(name), [&, column = std::move(column)](const std::string& file, std::string_view text) {
      const CSVRowsByKey rows(file, text, column, Cells::Plain);
      records = Keyed<std::vector<T>>(file);
      for (const std::string& key : rows.Keys()) {
        std::vector<T>& group = records.Put(key, {});
        for (const Row row : rows.Find(key)) group.emplace_back(row);
      }
    });
  }
  /// Reads a single column. Empty cells give an empty text or 0.
  template <class T>
  void AddColumn(std::string name, const char* column, Keyed<T>& values) {
    // Just the pointer is copied, so `column` must stay valid until the job runs, as a string
    // literal does.
    Add(std::move(name), [&, column](const std::string& file, std::string_view text) {
      values = ValuesOf<T>(CSVRowByKey(file, text), column);
    });
  }
  template <class T>
  static Keyed<T> ValuesOf(const CSVRowByKey& table, const char* column) {
    Keyed<T> values(table.FileName());
    values.Reserve(table.Size());
    for (const Row row : table) values.Put(row.Key(), row.Has(column) ? row.Get<T>(column) : T{});
    return values;
  }

  /// Reads all files and reports all errors. Then throws the first one.
  void Read() {
    RunParallel(jobs_);
    if (error_) std::rethrow_exception(error_);
  }

 private:
  void Read(const std::string& name, const std::function<void(const std::string&, std::string_view)>& read) {
    try {
      const AssetData data = source_(name);
      if (!data) throw FormatError("The game data has no file '" + name + "'.");
      read(name, data.Text());
    } catch (const std::exception& error) {
      Logger::Exception(error, "Failed to load csv file", Logger::LocalAndRemote, {{"file", name}});
      const std::scoped_lock lock(mutex_);
      // First in time, not in the order of the `Add` calls. If several files fail, the exception
      // thrown may differ between runs, but each one is logged.
      if (!error_) error_ = std::current_exception();
    }
  }

  // Not a copy: the source must outlive this object.
  const GameData::Source& source_;
  std::vector<std::function<void()>> jobs_;
  std::mutex mutex_;
  std::exception_ptr error_;
};

}  // namespace corvane
