#pragma once

#include "foundation/NameIndex.h"
#include "foundation/Table.h"

namespace corvane {

/// What a table and its rows look into: the text, and where in it every cell stands.
struct TableContent {
  struct Cell {
    static constexpr std::uint32_t Absent = ~std::uint32_t{0};
    std::uint32_t offset = Absent;
    std::uint32_t length = 0;
  };

  /// Reads the text; throws FormatError.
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
  /// Leaves one row a key, at the place of its first, with the cells of its last.
  void KeepLastOfEachKey();
  /// Brings rows with the same text in a column together, in the order in which the texts first occur.
  void Group(const Column& column);

  std::string fileName;
  std::string text;
  bool typed;
  std::vector<std::string_view> columns;
  NameIndex columnIndex;
  std::vector<Cell> cells;  // row after row
  std::size_t rowCount = 0;

  NameIndex keyIndex;  // positions of rows, or of groups
  std::vector<std::string> groupKeys;
  std::vector<std::uint32_t> groupEnds;  // behind the last row of each
};

/// The text form of a cell that is typed by what stands in it.
std::string TypedText(std::string_view cell);
std::optional<std::int64_t> TypedInteger(std::string_view cell);
std::optional<float> TypedNumber(std::string_view cell);

}  // namespace corvane
