// Loads the game data from its bundles and looks up values. For comparison, it also reads the files from the bundle and
// finds the positions of all cells, which every reader must do.
#include "gamedata/GameData.h"

#include <benchmark/benchmark.h>
#include <rapidjson/document.h>

#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "foundation/LocalizationService.h"
#include "foundation/Parallel.h"
#include "gamedata/GameDatabase.h"
#include "gamedata/ItemLevels.h"
#include "gamedata/Localization.h"
#include "gamedata/Timespans.h"
#include "protocol/copy.h"

namespace {

using namespace corvane;

// Serves as the loader that GameData receives and as the plain reader of the comparison, so both
// get the same bytes.
AssetData Read(std::string_view name) { return Assets::Read("gamedata", name); }

// The cells are views into the text, so nothing is copied. This makes it a lower bound for a
// reader that also has to interpret values.
void NoteCells(std::string_view text) {
  std::vector<std::string_view> cells;
  // Assumes eight characters per cell to avoid most reallocations. More cells still fit, but the
  // vector then grows.
  cells.reserve(text.size() / 8);
  const char* cell = text.data();
  bool quoted = false;
  for (const char& c : text) {
    // A doubled quote inside a quoted cell toggles twice and leaves the state unchanged, so commas
    // after it still belong to the cell.
    if (c == '"') quoted = !quoted;
    if (quoted || (c != ',' && c != '\n')) continue;
    cells.emplace_back(cell, &c - cell);
    cell = &c + 1;
  }
  benchmark::DoNotOptimize(cells.data());
}

void ReadPlainly(benchmark::State& state) {
  std::vector<std::function<void()>> jobs;
  std::int64_t bytes = 0;
  for (const std::string& name : Assets::Names("gamedata")) {
    // Sizes are summed before the timed loop, where each file is read once more by its job.
    bytes += static_cast<std::int64_t>(Read(name).Bytes().size());
    jobs.emplace_back([name] {
      const AssetData data = Read(name);
      // This entry is parsed as JSON, all others are split into cells.
      if (name == "game_defs")
        benchmark::DoNotOptimize(rapidjson::Document().Parse(data.Text().data(), data.Text().size()).IsObject());
      else
        NoteCells(data.Text());
    });
  }
  for (auto _ : state) RunParallel(jobs);
  state.SetBytesProcessed(bytes * static_cast<std::int64_t>(state.iterations()));
}
// The jobs may run on other threads, whose work the processor time of the main thread would miss.
BENCHMARK(ReadPlainly)->Unit(benchmark::kMillisecond)->UseRealTime();

void LoadGameData(benchmark::State& state) {
  std::optional<GameData> data;
  for (auto _ : state) {
    // Replacing a filled optional would destroy the old data inside the measured time, hence the
    // reset during the pause.
    data.emplace(Read);
    state.PauseTiming();
    data.reset();  // not part of loading
    state.ResumeTiming();
  }
}
BENCHMARK(LoadGameData)->Unit(benchmark::kMillisecond)->UseRealTime();

void FindCell(benchmark::State& state) {
  // Loading happens before the loop, so that only the look-up is timed.
  GameData::SetCurrent(std::make_shared<GameData>(Read));
  for (auto _ : state)
    benchmark::DoNotOptimize(GameData::Current().rankStatsData.Find("nat3_r2").GetOr("rankmod_power", 1.0f));
}
BENCHMARK(FindCell);

/// The most expensive look-up, and one that timers use in every frame.
void PriceOfAllLevels(benchmark::State& state) {
  GameData::SetCurrent(std::make_shared<GameData>(Read));
  for (auto _ : state) benchmark::DoNotOptimize(getUpgradeCostForEquipment(5, 1, 100, false, false, 0.1f));
}
BENCHMARK(PriceOfAllLevels);

void AskTimespan(benchmark::State& state) {
  QxTimeSpanData definition;
  definition.startTime = "Friday-18";
  definition.endTime = "Monday-06";
  // Fills the table with 500 spans of equal times, so that the question for number 250 has to find
  // its key among many.
  for (int i = 0; i < 500; ++i) {
    definition.key = "timespan_" + std::to_string(i);
    SetTimeSpan(definition);
  }
  for (auto _ : state) benchmark::DoNotOptimize(IsTimespanPresent("timespan_250", false));
}
BENCHMARK(AskTimespan);

std::shared_ptr<const GameDatabase> OpenDatabase() {
  // The folder object ends with this function, while the returned database lives on.
  const engine::TemporaryFolder folder;
  engine::Files::Write(folder / "game.db", Assets::Read("gamedatabase", "db").Text());
  return std::make_shared<GameDatabase>(folder / "game.db");
}

void FindText(benchmark::State& state) {
  auto& service = Services::Set(std::make_shared<LocalizationService>());
  UseTextsOf(OpenDatabase());
  for (auto _ : state) benchmark::DoNotOptimize(service.GetLocalizedString("bad_word_filter"));
  // Removes the service, so that it does not remain for benchmarks that run later.
  Services::DeleteAll();
}
BENCHMARK(FindText);

void LoadTexts(benchmark::State& state) {
  const auto database = OpenDatabase();
  std::size_t texts = 0;
  // The count is assigned inside the loop, so that the label below can show how many texts one
  // load brings.
  for (auto _ : state) benchmark::DoNotOptimize(texts = database->GetTexts("default").Size());
  state.SetLabel(std::to_string(texts) + " texts");
}
BENCHMARK(LoadTexts)->Unit(benchmark::kMillisecond);

}  // namespace
