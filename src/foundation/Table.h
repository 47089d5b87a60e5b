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

/// A column by its name. One that a table gave out is found there without a search, as long as the table lives.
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

/// One line of a table: a light view that lives as long as its table. It may be no row at all, when none was found.
///
/// Cells are typed as they are read: "007" is the number 7 and reads as the text "7", "TRUE" reads as "True".
class Row {
 public:
  Row() = default;
  explicit operator bool() const { return table_ != nullptr; }

  /// False for an empty cell and for a column that the table lacks.
  bool Has(const Column& column) const;
  /// The first cell as it stands in the file: what tables are keyed by.
  std::string_view Key() const;

  /// The cell as a T (bool, an integer, float, std::string), or the fallback when it is empty or no such value.
  /// A flag that is neither true nor false reads as false.
  template <class T>
  T GetOr(const Column& column, T fallback) const {
    if constexpr (std::is_same_v<T, bool>) {
      return Has(column) ? Flag(column).value_or(false) : fallback;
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
  /// Into a field, which otherwise keeps its default.
  template <class T>
  void Read(const Column& column, T& field) const {
    field = GetOr(column, std::move(field));
  }

  /// The same, but a cell that is empty or no such value throws FormatError, naming file, row and column.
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
  /// Throws the FormatError of a cell that is not what was wanted.
  [[noreturn]] void Fail(const Column& column, const char* wanted) const;

 private:
  friend class Rows;
  friend class CSVRowByKey;
  Row(const TableContent* table, std::size_t index) : table_(table), index_(index) {}

  template <class T>
  static constexpr std::int64_t Highest = std::is_same_v<T, std::uint64_t>
                                              ? std::numeric_limits<std::int64_t>::max()
                                              : static_cast<std::int64_t>(std::numeric_limits<T>::max());

  std::optional<std::string_view> Cell(const Column& column) const;
  std::optional<bool> Flag(const Column& column) const;
  std::optional<std::int64_t> Integer(const Column& column, std::int64_t lowest, std::int64_t highest) const;
  std::optional<float> Number(const Column& column) const;
  std::string TextOr(const Column& column, std::string fallback) const;

  const TableContent* table_ = nullptr;
  std::size_t index_ = 0;
};

/// Rows that stand one after the other in a table.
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
  /// Throws KeyError for a bad index.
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

/// A table of text: a line of column names, then lines of cells between commas. Immutable; copies share it; any thread.
class Table : public Rows {
 public:
  /// Plain cells are not typed: texts stay as they stand in the file.
  enum class Cells : std::uint8_t { Typed, Plain };

  Table();
  /// Throws FormatError, naming file and line, for a text that is no table. The name is for messages.
  Table(std::string fileName, std::string_view text, Cells cells = Cells::Typed);

  const std::string& FileName() const;
  const std::vector<std::string_view>& Columns() const;
  /// Throws KeyError when there is no such column.
  Column GetColumn(std::string_view name) const;

 protected:
  explicit Table(std::shared_ptr<const TableContent> content);

  std::shared_ptr<const TableContent> content_;
};

/// A table whose rows are found by their first cell. A later row of the same key takes the place of the earlier.
class CSVRowByKey : public Table {
 public:
  CSVRowByKey() = default;
  CSVRowByKey(std::string fileName, std::string_view text, Cells cells = Cells::Typed);

  /// The row, or none.
  Row Find(std::string_view key) const;
  bool Has(std::string_view key) const { return static_cast<bool>(Find(key)); }
  /// The same for a key that should be there: one that is missing is reported.
  Row operator[](std::string_view key) const;
  /// The same for a key that must be there: throws KeyError, naming it.
  Row At(std::string_view key) const;
};

/// A table whose rows are found by the text of one column, several to a key, each group in the order of the file.
class CSVRowsByKey : public Table {
 public:
  CSVRowsByKey() = default;
  CSVRowsByKey(std::string fileName, std::string_view text, std::string_view column, Cells cells = Cells::Typed);

  const std::vector<std::string>& Keys() const;
  Rows Find(std::string_view key) const;
  bool Has(std::string_view key) const { return Find(key).Size() > 0; }
  /// The same for a key that should be there: one that is missing is reported.
  Rows operator[](std::string_view key) const;
};

}  // namespace corvane
