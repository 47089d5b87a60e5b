// Reads a table of about 5 MB and looks up rows and cells. Copying the text shows the speed of the memory.
#include "foundation/Table.h"

#include <benchmark/benchmark.h>

#include <cstring>

namespace {

using namespace corvane;

// Built on first use and then shared, so the first caller pays for it. Benchmarks that build a
// table first call this before their loop.
const std::string& Text() {
  static const std::string text = [] {
    std::string lines = "levelKey,heroGroup,level,xpRequired,attack,defense,speedFactor,unlocks,nameKey,isSpecial\n";
    for (int i = 0; i < 70'000; ++i) {
      const std::string n = std::to_string(i);
      // Row 100 reads level_100,group_0,40,3700,100,,1.3,"sword,shield",hero_name_100,false. The
      // empty cell and the comma inside quotes make a reader handle more than plain splitting.
      lines += "level_" + n + ",group_" + std::to_string(i % 50) + ',' + std::to_string(i % 60) + ',' +
               std::to_string(i * 37) + ',' + n + ",,1." + std::to_string(i % 97) + ",\"sword,shield\",hero_name_" + n +
               ",false\n";
    }
    return lines;
  }();
  return text;
}

void Count(benchmark::State& state) {
  // Turns the times into bytes per second, so that reading can be compared directly with CopyText.
  state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * Text().size()));
}

void CopyText(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(std::string(Text()).data());
  Count(state);
}
BENCHMARK(CopyText)->Unit(benchmark::kMillisecond);

/// Every reader must at least stop at all commas and line ends.
void VisitEveryCell(benchmark::State& state) {
  for (auto _ : state) {
    // Counts 11 stops per row for 10 cells, because the quoted comma counts and the line end does
    // too.
    std::size_t cells = 0;
    for (const char c : Text())
      if (c == ',' || c == '\n') benchmark::DoNotOptimize(++cells);
  }
  Count(state);
}
BENCHMARK(VisitEveryCell)->Unit(benchmark::kMillisecond);

void ReadTable(benchmark::State& state) {
  // Builds the whole table in each round and also destroys it within the measured time.
  for (auto _ : state) benchmark::DoNotOptimize(Table("levels", Text()).Size());
  Count(state);
}
BENCHMARK(ReadTable)->Unit(benchmark::kMillisecond);

void ReadTableByKey(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(CSVRowByKey("levels", Text()).Size());
  Count(state);
}
BENCHMARK(ReadTableByKey)->Unit(benchmark::kMillisecond);

void FindRow(benchmark::State& state) {
  const CSVRowByKey table("levels", Text());
  int i = 0;
  char key[16];
  for (auto _ : state) {
    // 7919 shares no factor with 70,000, so every row is visited once before any repeats, and in
    // leaps: 7919, 15838 and so on, with 1271 after 63352. The longest key, level_69999, needs 12
    // of the 16 bytes. Formatting the key is part of the measured time.
    std::snprintf(key, sizeof key, "level_%d", i = (i + 7919) % 70'000);
    benchmark::DoNotOptimize(table.Find(key));
  }
}
BENCHMARK(FindRow);

// Name is either a column found beforehand or its text, so the same loop measures both ways of
// access.
template <class T, class Name>
void ReadCells(benchmark::State& state, const Table& table, const Name& column) {
  // Goes through the first 1000 rows in a circle, starting with row 1.
  std::size_t i = 0;
  for (auto _ : state) benchmark::DoNotOptimize(table[i = (i + 1) % 1000].GetOr(column, T()));
}

void ReadCell(benchmark::State& state) {
  const Table table("levels", Text());
  constexpr const char* names[] = {"xpRequired", "speedFactor", "heroGroup"};
  // Argument 3 wraps round to xpRequired, the column of argument 0. Comparing these two runs shows
  // what access by name costs over access by a column found once.
  const char* name = names[state.range(0) % 3];
  state.SetLabel(name);
  if (state.range(0) == 0) ReadCells<int>(state, table, table.GetColumn(name));
  if (state.range(0) == 1) ReadCells<float>(state, table, table.GetColumn(name));
  if (state.range(0) == 2) ReadCells<std::string>(state, table, table.GetColumn(name));
  if (state.range(0) == 3) ReadCells<int>(state, table, name);
}
BENCHMARK(ReadCell)->DenseRange(0, 3);

}  // namespace
