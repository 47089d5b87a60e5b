/*
 * Parses the text of a table into cell positions without copying the cells. The TableContent
 * constructor lets TableReader read the titles, then line after line, and pads each row to the
 * number of columns, so that row and column give an index into one flat vector. Cells are offsets
 * into the member text and column names are views of it, so that text must not change afterwards.
 * IndexColumns runs last, because it needs the finished rows to merge or reject columns.
 */
#include "foundation/EightBytes.h"
#include "foundation/Errors.h"
#include "foundation/TableContent.h"

namespace corvane {
namespace {

using Cell = TableContent::Cell;

constexpr bool EndsLine(char c) { return c == '\n' || c == '\r'; }
constexpr bool EndsCell(char c) { return c == ',' || EndsLine(c); }

/// Finds the end of the current cell. Compares eight characters at a time, because most cells are short.
const char* FindCellEnd(const char* at, const char* end) {
  // A block is read only if eight characters remain; the rest are compared singly, so nothing past
  // the end is read.
  for (; end - at >= 8; at += 8) {
    const EightBytes bytes(at);
    if (const auto ends = bytes.Equal(',') | bytes.Equal('\n') | bytes.Equal('\r')) return at + EightBytes::First(ends);
  }
  while (at != end && !EndsCell(*at)) ++at;
  return at;
}

class TableReader {
 public:
  explicit TableReader(std::string_view text) : begin_(text.data()), at_(begin_), end_(begin_ + text.size()) {}

  bool AtEnd() const { return at_ == end_; }
  std::size_t Offset() const { return static_cast<std::size_t>(at_ - begin_); }

  /// Appends at most `limit` cells of a line and moves to the next line that is not blank.
  void ReadLine(std::vector<Cell>& cells, std::size_t limit) {
    // Counts the cells beyond the limit too; they are passed over but not stored, so the reader
    // still reaches the next line.
    std::size_t count = 0;
    const auto store = [&](const char* from) {
      if (count++ < limit)
        cells.push_back({static_cast<std::uint32_t>(from - begin_), static_cast<std::uint32_t>(at_ - from)});
    };
    do {
      if (at_ == end_ || EndsCell(*at_)) {
        // An absent cell, as in "a,,b" or after a final comma. It differs from a quoted empty
        // text, which has an offset and length 0.
        if (count++ < limit) cells.push_back({});
      } else if (*at_ != '"') {
        const char* start = at_;
        at_ = FindCellEnd(at_, end_);
        store(start);
      } else {
        const char* start = ++at_;
        if (!FindClosingQuote()) return;  // a cell without a closing quote is dropped
        store(start);
        ++at_;
        while (at_ != end_ && (*at_ == ' ' || *at_ == '\t')) ++at_;
        if (at_ == end_) return;
      }
    } while (at_ != end_ && *at_ == ',' && ++at_);
    while (at_ != end_ && EndsLine(*at_)) ++at_;
  }

 private:
  /// Doubled quotes are part of the cell.
  bool FindClosingQuote() {
    while (true) {
      const void* quote = std::memchr(at_, '"', static_cast<std::size_t>(end_ - at_));
      at_ = quote ? static_cast<const char*>(quote) : end_;
      if (at_ == end_) return false;
      // Without a second character the quote ends the text and must be the closing one. In a""b",
      // the doubled pair is skipped and the last quote is found.
      if (end_ - at_ < 2 || at_[1] != '"') return true;
      at_ += 2;
    }
  }

  const char* begin_;
  const char* at_;
  const char* end_;
};

// Serves only to reserve memory, so it may count blank lines and the titles too.
std::size_t CountLines(std::string_view text) {
  std::size_t lines = 1;
  for (std::size_t at = 0; (at = text.find('\n', at)) != text.npos; ++at) ++lines;
  return lines;
}

// With the mark left in, the first column name would begin with its three bytes and not be found.
std::string_view WithoutByteOrderMark(std::string_view text) {
  return text.starts_with("\xEF\xBB\xBF") ? text.substr(3) : text;
}

}  // namespace

TableContent::TableContent(std::string name, std::string_view source, Table::Cells kind)
    : fileName(std::move(name)), text(WithoutByteOrderMark(source)), typed(kind == Table::Cells::Typed) {
  // Keeps every offset below Absent, which marks empty cells.
  if (text.size() >= Cell::Absent) throw FormatError(fileName + " is too large for a table.");
  TableReader reader(text);

  reader.ReadLine(cells, Cell::Absent);
  while (!cells.empty() && cells.back().offset == Cell::Absent) cells.pop_back();
  if (cells.empty() && !reader.AtEnd()) throw FormatError(fileName + " has no column names in its first line.");
  for (const Cell& cell : cells)
    columns.push_back(cell.offset == Cell::Absent ? "" : std::string_view(text).substr(cell.offset, cell.length));

  cells.clear();
  cells.reserve(columns.size() * CountLines(text));
  while (!reader.AtEnd()) {
    const std::size_t line = reader.Offset();
    const std::size_t first = cells.size();
    reader.ReadLine(cells, columns.size());
    // KeyOf reads the first cell unchecked and relies on this test. Equal sizes mean that the
    // first cell lacked its closing quote.
    if (cells.size() == first || cells[first].offset == Cell::Absent)
      throw FormatError(
          fileName + ", line " +
          std::to_string(1 + std::count(text.begin(), text.begin() + static_cast<std::ptrdiff_t>(line), '\n')) +
          ": the first cell is empty.");
    // An empty quoted text at the start marks a line to skip. Missing cells at the end are empty.
    cells.resize(cells[first].length == 0 ? first : first + columns.size());
  }
  rowCount = columns.empty() ? 0 : cells.size() / columns.size();
  IndexColumns();
}

void TableContent::IndexColumns() {
  for (std::uint32_t i = 0; i < columns.size(); ++i) {
    const std::uint32_t earlier = columnIndex.Insert(i, [this](std::uint32_t at) { return columns[at]; });
    if (earlier == NameIndex::Missing && !columns[i].empty()) continue;
    // Reached for a repeated or unnamed column. With the titles id,a,a, the row 1,2,3 reads 3 in
    // a, while 1,2, keeps 2, because absent cells are skipped.
    for (std::size_t row = 0; row < rowCount; ++row) {
      const Cell& cell = cells[row * columns.size() + i];
      if (cell.offset == Cell::Absent) continue;
      if (columns[i].empty())
        throw FormatError(fileName + ", row '" + std::string(KeyOf(row)) + "': found a value in column " +
                          std::to_string(i + 1) + ", which has no name.");
      cells[row * columns.size() + earlier] = cell;  // the last of several columns with the same name wins
    }
  }
}

}  // namespace corvane
