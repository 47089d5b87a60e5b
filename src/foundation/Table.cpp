/*
 * Finds columns and rows in parsed tables, converts cells when they are read and builds the two
 * keyed forms of a table. Row and Rows are small views, a raw pointer with positions, and the
 * shared pointer in Table keeps the content behind them alive. Keyed tables rearrange the cells
 * once, before the content becomes const, and fill keyIndex with row or group positions. A read
 * goes from Row through Cell to a conversion that depends on whether the table is typed.
 */
#include "foundation/Table.h"

#include <mutex>
#include <numeric>
#include <set>

#include "foundation/Errors.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "foundation/TableContent.h"

namespace corvane {

std::uint32_t TableContent::FindColumn(const Column& column) const {
  // Columns that this table returned point into its own text.
  if (column.index_ < columns.size() && columns[column.index_].data() == column.name_.data()) return column.index_;
  return columnIndex.Find(column.name_, [this](std::uint32_t at) { return columns[at]; });
}

Column TableContent::ColumnAt(std::uint32_t index) const {
  Column column(columns[index]);
  column.index_ = index;
  return column;
}

// Compacts the rows in place: kept is the next free slot and never runs ahead of i. With the keys
// a, b, a, c, the third row overwrites row 0 and leaves slot 2 free, c moves there, and three rows
// remain in the order a, b, c.
void TableContent::KeepLastOfEachKey() {
  keyIndex.Reserve(rowCount);
  const auto keyAt = [this](std::uint32_t row) { return KeyOf(row); };
  const auto row = [this](std::size_t index) {
    return cells.begin() + static_cast<std::ptrdiff_t>(index * columns.size());
  };
  std::uint32_t kept = 0;
  for (std::uint32_t i = 0; i < rowCount; ++i) {
    // The row must be in its slot before Insert, because keyAt reads the key at position kept from
    // the cells.
    if (kept != i) std::copy_n(row(i), columns.size(), row(kept));
    const std::uint32_t earlier = keyIndex.Insert(kept, keyAt);
    if (earlier == NameIndex::Missing)
      ++kept;
    else
      std::copy_n(row(kept), columns.size(), row(earlier));
  }
  rowCount = kept;
  cells.resize(rowCount * columns.size());
}

// Numbers the groups by first occurrence, then sorts the rows by group number. If the column is
// missing, each cell counts as empty: a typed table puts all rows in one group with an empty key,
// a plain one throws at its first row.
void TableContent::Group(const Column& column) {
  const std::uint32_t index = FindColumn(column);
  std::vector<std::uint32_t> groupOf(rowCount);
  for (std::size_t i = 0; i < rowCount; ++i) {
    const auto cell = index == NameIndex::Missing ? std::nullopt : CellAt(i, index);
    if (!cell && !typed)
      throw FormatError(fileName + ", row '" + std::string(KeyOf(i)) + "': no value in column '" +
                        std::string(column.Name()) + "'.");
    // Typed keys are converted, so 007 and 7 share the group 7. The key is added provisionally
    // because the callback of Insert reads it from groupKeys; a repeated one is removed again.
    groupKeys.push_back(!cell ? "" : typed ? TypedText(*cell) : std::string(*cell));
    const auto last = static_cast<std::uint32_t>(groupKeys.size() - 1);
    groupOf[i] = keyIndex.Insert(last, [this](std::uint32_t at) { return std::string_view(groupKeys[at]); });
    if (groupOf[i] == NameIndex::Missing)
      groupOf[i] = last;
    else
      groupKeys.pop_back();
  }

  std::vector<std::uint32_t> order(rowCount);
  std::iota(order.begin(), order.end(), 0);
  std::stable_sort(order.begin(), order.end(), [&](auto a, auto b) { return groupOf[a] < groupOf[b]; });
  std::vector<Cell> sorted;
  sorted.reserve(cells.size());
  groupEnds.assign(groupKeys.size(), 0);
  for (const std::uint32_t row : order) {
    const auto first = cells.begin() + static_cast<std::ptrdiff_t>(row * columns.size());
    sorted.insert(sorted.end(), first, first + static_cast<std::ptrdiff_t>(columns.size()));
    // Each row of a group overwrites the end, so the last one counts. Groups 0, 1, 0 give the row
    // order 0, 2, 1 and the ends 2, 3.
    groupEnds[groupOf[row]] = static_cast<std::uint32_t>(sorted.size() / columns.size());
  }
  cells = std::move(sorted);
}

/// Reports a column that the table does not have, since a misspelt name would read as empty cells. Reports each once.
static void ReportMissing(const std::string& fileName, std::string_view column) {
  static std::mutex mutex;
  static std::set<std::pair<std::string, std::string>> reported;
  {
    const std::lock_guard lock(mutex);
    if (!reported.emplace(fileName, column).second) return;
  }
  Logger::Error("Missing column in a table", Logger::LocalAndRemote,
                {{"fileName", fileName}, {"column", std::string(column)}});
}

// A missing column and an empty cell both return nothing, but only the missing column is reported,
// and not if isOptional is set.
std::optional<std::string_view> Row::Cell(const Column& column, bool isOptional) const {
  if (!table_) throw NullError("Column '" + std::string(column.Name()) + "' was read from a missing row.");
  const std::uint32_t index = table_->FindColumn(column);
  if (index != NameIndex::Missing) return table_->CellAt(index_, index);
  if (!isOptional) ReportMissing(table_->fileName, column.Name());
  return std::nullopt;
}

// A quoted empty text counts as present, since it has a position in the text and length 0.
bool Row::Has(const Column& column) const { return Cell(column, true).has_value(); }
std::string_view Row::Key() const { return table_ ? table_->KeyOf(index_) : std::string_view(); }

std::optional<bool> Row::Flag(const Column& column) const {
  const auto cell = Cell(column);
  if (!cell) return std::nullopt;
  // A cell written with doubled quotes still has them here: """true""" in the file arrives as
  // ""true"" and needs TypedText to remove them.
  return ParseBool(table_->typed && cell->starts_with('"') ? TypedText(*cell) : std::string(*cell));
}

std::optional<std::int64_t> Row::Integer(const Column& column, std::int64_t lowest, std::int64_t highest) const {
  const auto cell = Cell(column);
  if (!cell) return std::nullopt;
  const auto number = table_->typed ? TypedInteger(*cell) : ParseInteger<std::int64_t>(*cell);
  // An integer out of range is invalid, not clamped: 300 read as std::uint8_t gives nothing, so
  // GetOr takes the fallback and Get throws.
  return number && *number >= lowest && *number <= highest ? number : std::nullopt;
}

std::optional<float> Row::Number(const Column& column) const {
  const auto cell = Cell(column);
  if (!cell) return std::nullopt;
  return table_->typed ? TypedNumber(*cell) : ParseFloat(*cell);
}

std::string Row::TextOr(const Column& column, std::string fallback) const {
  if (!table_) {
    Logger::Warning("Something is trying to access a null dictionary", Logger::LocalAndRemote);
    return fallback;
  }
  const auto cell = Cell(column);
  if (!cell) return fallback;
  return table_->typed ? TypedText(*cell) : std::string(*cell);
}

void Row::Fail(const Column& column, const char* wanted) const {
  const std::string where =
      table_->fileName + ", row '" + std::string(Key()) + "', column '" + std::string(column.Name()) + "': ";
  if (table_->FindColumn(column) == NameIndex::Missing) throw FormatError(where + "the table has no such column.");
  const auto cell = Cell(column);
  throw FormatError(where + (cell ? "'" + std::string(cell->substr(0, 100)) + "'" : "an empty cell") + " is not " +
                    wanted + ".");
}

Row Rows::operator[](std::size_t index) const {
  // The index counts from the start of this view, so index 0 of a group may be a later row of the
  // table.
  if (index < count_) return {table_, first_ + index};
  throw KeyError((table_ ? table_->fileName : "An empty table") + " has " + std::to_string(count_) +
                 " rows here; there is no index " + std::to_string(index) + ".");
}

// All default tables share one empty content, created on first use, so that FileName and the keyed
// searches need no null check.
Table::Table()
    : Table([] {
        static const auto empty = std::make_shared<const TableContent>("An empty table", "", Cells::Typed);
        return empty;
      }()) {}

Table::Table(std::string fileName, std::string_view text, Cells cells)
    : Table(std::make_shared<const TableContent>(std::move(fileName), text, cells)) {}

// The base class is initialised first, so it reads the pointer and the row count before content is
// moved into the member.
Table::Table(std::shared_ptr<const TableContent> content)
    : Rows(content.get(), 0, content->rowCount), content_(std::move(content)) {}

const std::string& Table::FileName() const { return content_->fileName; }
const std::vector<std::string_view>& Table::Columns() const { return content_->columns; }

Column Table::GetColumn(std::string_view name) const {
  const std::uint32_t index = content_->FindColumn(name);
  if (index != NameIndex::Missing) return content_->ColumnAt(index);
  throw KeyError(content_->fileName + " has no column '" + std::string(name) + "'.");
}

namespace {

// Duplicates must go before the Table constructor runs, since Rows copies rowCount there.
std::shared_ptr<const TableContent> ByKey(std::string fileName, std::string_view text, Table::Cells cells) {
  auto content = std::make_shared<TableContent>(std::move(fileName), text, cells);
  content->KeepLastOfEachKey();
  return content;
}

std::shared_ptr<const TableContent> Grouped(std::string fileName, std::string_view text, std::string_view column,
                                            Table::Cells cells) {
  auto content = std::make_shared<TableContent>(std::move(fileName), text, cells);
  content->Group(column);
  return content;
}

void ReportMissing(const TableContent& table, std::string_view key) {
  Logger::Error("Couldn't find key in file", Logger::LocalAndRemote,
                {{"key", std::string(key)}, {"fileName", table.fileName}});
}

}  // namespace

CSVRowByKey::CSVRowByKey(std::string fileName, std::string_view text, Cells cells)
    : Table(ByKey(std::move(fileName), text, cells)) {}

Row CSVRowByKey::Find(std::string_view key) const {
  // Compares with the unconverted first cell: a row that begins with 007 is not found under 7,
  // while typed groups are.
  const std::uint32_t row = content_->keyIndex.Find(key, [this](std::uint32_t at) { return content_->KeyOf(at); });
  return row == NameIndex::Missing ? Row() : Row(table_, row);
}

Row CSVRowByKey::operator[](std::string_view key) const {
  const Row row = Find(key);
  if (!row) ReportMissing(*table_, key);
  return row;
}

Row CSVRowByKey::At(std::string_view key) const {
  if (const Row row = Find(key)) return row;
  throw KeyError(content_->fileName + " has no row '" + std::string(key) + "'.");
}

CSVRowsByKey::CSVRowsByKey(std::string fileName, std::string_view text, std::string_view column, Cells cells)
    : Table(Grouped(std::move(fileName), text, column, cells)) {}

const std::vector<std::string>& CSVRowsByKey::Keys() const { return content_->groupKeys; }

Rows CSVRowsByKey::Find(std::string_view key) const {
  const auto keyAt = [this](std::uint32_t at) { return std::string_view(content_->groupKeys[at]); };
  const std::uint32_t group = content_->keyIndex.Find(key, keyAt);
  if (group == NameIndex::Missing) return {};
  // A group starts where the one before it ends. With the ends 2, 3, group 1 starts at row 2 and
  // has one row.
  const std::uint32_t first = group ? content_->groupEnds[group - 1] : 0;
  return Rows(table_, first, content_->groupEnds[group] - first);
}

Rows CSVRowsByKey::operator[](std::string_view key) const {
  const Rows rows = Find(key);
  if (rows.Size() == 0) ReportMissing(*table_, key);
  return rows;
}

}  // namespace corvane
