#pragma once

#include <cstdint>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace corvane {

struct TableContent;

/// A column, named by its title. Columns returned by a table are found in it without a search. The table must outlive
/// them.
class Column {
 public:
  Column(const char* name) : name_(name) {}
  Column(const std::string& name) : name_(name) {}
  Column(std::string_view name) : name_(name) {}
  std::string_view Name() const { return name_; }

 private:
  friend struct TableContent;
  std::string_view name_;
  std::uint32_t index_ = ~std::uint32_t{0};
};

/// A view of one line of a table, valid as long as the table. It is empty if no row was found: reading it throws
/// NullError, except that `GetOr` and `Read` use the fallback for texts.
///
/// Cells are converted when read: "007" is the number 7 and also reads as the text "7". "TRUE" reads as "True".
class Row {
 public:
  Row() = default;
  explicit operator bool() const { return table_ != nullptr; }

  /// Returns false for empty cells and missing columns. All other functions report a missing column once, so ask this
  /// first for columns that a table may lack.
  bool Has(const Column& column) const;
  /// The unconverted first cell, which is the key of the row.
  std::string_view Key() const;

  /// Returns the cell as bool, an integer, float or std::string. Returns the fallback if the cell is empty or invalid.
  /// Invalid flags read as false.
  template <class T>
  T GetOr(const Column& column, T fallback) const {
    if constexpr (std::is_same_v<T, bool>) {
      return Cell(column) ? Flag(column).value_or(false) : fallback;
    } else if constexpr (std::is_integral_v<T>) {
      const auto number = Integer(column, std::numeric_limits<T>::min(), Highest<T>);
      return number ? static_cast<T>(*number) : fallback;
    } else if constexpr (std::is_floating_point_v<T>) {
      return Number(column).value_or(static_cast<float>(fallback));
    } else {
      return TextOr(column, std::move(fallback));
    }
  }
  std::string GetOr(const Column& column, const char* fallback) const { return TextOr(column, fallback); }
  /// Sets the field, or keeps its value if the cell is empty or invalid.
  template <class T>
  void Read(const Column& column, T& field) const {
    field = GetOr(column, std::move(field));
  }

  /// Throws FormatError with file, row and column if the cell is empty or invalid.
  template <class T>
  T Get(const Column& column) const {
    if constexpr (std::is_same_v<T, bool>) {
      if (const auto flag = Flag(column)) return *flag;
      Fail(column, "true or false");
    } else if constexpr (std::is_integral_v<T>) {
      if (const auto number = Integer(column, std::numeric_limits<T>::min(), Highest<T>))
        return static_cast<T>(*number);
      Fail(column, "an integer in range");
    } else if constexpr (std::is_floating_point_v<T>) {
      if (const auto number = Number(column)) return *number;
      Fail(column, "a number");
    } else {
      if (Has(column)) return TextOr(column, {});
      Fail(column, "a text");
    }
  }
  /// Throws the FormatError of an invalid cell.
  [[noreturn]] void Fail(const Column& column, const char* wanted) const;

 private:
  friend class Rows;
  friend class CSVRowByKey;
  Row(const TableContent* table, std::size_t index) : table_(table), index_(index) {}

  template <class T>
  static constexpr std::int64_t Highest = std::is_same_v<T, std::uint64_t>
                                              ? std::numeric_limits<std::int64_t>::max()
                                              : static_cast<std::int64_t>(std::numeric_limits<T>::max());

  std::optional<std::string_view> Cell(const Column& column, bool isOptional = false) const;
  std::optional<bool> Flag(const Column& column) const;
  std::optional<std::int64_t> Integer(const Column& column, std::int64_t lowest, std::int64_t highest) const;
  std::optional<float> Number(const Column& column) const;
  std::string TextOr(const Column& column, std::string fallback) const;

  const TableContent* table_ = nullptr;
  std::size_t index_ = 0;
};

/// Consecutive rows of a table.
class Rows {
 public:
  class Iterator {
   public:
    Iterator(const TableContent* table, std::size_t index) : table_(table), index_(index) {}
    Row operator*() const { return {table_, index_}; }
    Iterator& operator++() { return ++index_, *this; }
    bool operator==(const Iterator& other) const { return index_ == other.index_; }

   private:
    const TableContent* table_;
    std::size_t index_;
  };

  Rows() = default;
  std::size_t Size() const { return count_; }
  /// Throws KeyError if the index is out of range.
  Row operator[](std::size_t index) const;
  Iterator begin() const { return {table_, first_}; }
  Iterator end() const { return {table_, first_ + count_}; }

 protected:
  friend class CSVRowsByKey;
  Rows(const TableContent* table, std::size_t first, std::size_t count) : table_(table), first_(first), count_(count) {}

  const TableContent* table_ = nullptr;
  std::size_t first_ = 0;
  std::size_t count_ = 0;
};

/// A table in a text: a line of column names, then lines of cells, with commas between them. Immutable. Copies share
/// the data. Any thread.
class Table : public Rows {
 public:
  /// Plain cells are not converted.
  enum class Cells : std::uint8_t { Typed, Plain };

  Table();
  /// Throws FormatError with file and line if the text is not a valid table. The name is for messages.
  Table(std::string fileName, std::string_view text, Cells cells = Cells::Typed);

  const std::string& FileName() const;
  const std::vector<std::string_view>& Columns() const;
  /// Throws KeyError if the column does not exist.
  Column GetColumn(std::string_view name) const;

 protected:
  explicit Table(std::shared_ptr<const TableContent> content);

  std::shared_ptr<const TableContent> content_;
};

/// Finds rows by their first cell. A later row replaces an earlier one with the same key.
class CSVRowByKey : public Table {
 public:
  CSVRowByKey() = default;
  CSVRowByKey(std::string fileName, std::string_view text, Cells cells = Cells::Typed);

  /// Returns an empty row if the key is missing.
  Row Find(std::string_view key) const;
  bool Has(std::string_view key) const { return static_cast<bool>(Find(key)); }
  /// Reports missing keys and returns an empty row.
  Row operator[](std::string_view key) const;
  /// Throws KeyError if the key is missing.
  Row At(std::string_view key) const;
};

/// Finds groups of rows by the text in one column. Each group keeps the order of the file.
class CSVRowsByKey : public Table {
 public:
  CSVRowsByKey() = default;
  CSVRowsByKey(std::string fileName, std::string_view text, std::string_view column, Cells cells = Cells::Typed);

  const std::vector<std::string>& Keys() const;
  Rows Find(std::string_view key) const;
  bool Has(std::string_view key) const { return Find(key).Size() > 0; }
  /// Reports missing keys and returns no rows.
  Rows operator[](std::string_view key) const;
};

}  // namespace corvane
