#pragma once

#include "foundation/NameIndex.h"
#include "foundation/Table.h"

namespace corvane {

/// The data behind a table and its rows: the text and the position of every cell.
struct TableContent {
  struct Cell {
    static constexpr std::uint32_t Absent = ~std::uint32_t{0};
    std::uint32_t offset = Absent;
    std::uint32_t length = 0;
  };

  /// Throws FormatError if the text is invalid.
  TableContent(std::string fileName, std::string_view source, Table::Cells kind);

  std::optional<std::string_view> CellAt(std::size_t row, std::size_t column) const {
    const Cell& cell = cells[row * columns.size() + column];
    if (cell.offset == Cell::Absent) return std::nullopt;
    return std::string_view(text.data() + cell.offset, cell.length);
  }
  std::string_view KeyOf(std::size_t row) const { return *CellAt(row, 0); }

  std::uint32_t FindColumn(const Column& column) const;
  Column ColumnAt(std::uint32_t index) const;

  void IndexColumns();
  /// Keeps one row for each key, at the position of the first, with the cells of the last.
  void KeepLastOfEachKey();
  /// Sorts rows with equal texts in a column together, in the order in which the texts first occur.
  void Group(const Column& column);

  std::string fileName;
  std::string text;
  bool typed;
  std::vector<std::string_view> columns;
  NameIndex columnIndex;
  std::vector<Cell> cells;  // row by row
  std::size_t rowCount = 0;

  NameIndex keyIndex;  // positions of rows or groups
  std::vector<std::string> groupKeys;
  std::vector<std::uint32_t> groupEnds;  // index after the last row of each group
};

/// Returns the text form of a cell whose type follows from its content.
std::string TypedText(std::string_view cell);
std::optional<std::int64_t> TypedInteger(std::string_view cell);
std::optional<float> TypedNumber(std::string_view cell);

}  // namespace corvane
