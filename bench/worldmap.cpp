/*
 * Times how long a world map takes to apply a complete record of regions. The record is built once
 * from the game data, which must therefore be current before. Each pass applies the same record,
 * so from the second pass on the map has already seen all of its regions.
 */
#include <benchmark/benchmark.h>

#include "account/ClientAccountData.h"
#include "engine/Driver.h"
#include "features/worldmap/regions/WorldMap.h"
#include "gamedata/GameData.h"

namespace corvane {
namespace {

/// Contains all regions in the tables.
QxWorldMap_WorldMap WholeMap() {
  QxWorldMap_WorldMap map;
  std::uint64_t id = 0;
  // Generic because it serves three lists. They share one counter, so IDs run on from list to list
  // without repeating.
  const auto add = [&](auto& regions, std::string_view key) {
    auto& region = regions.emplace_back();
    region.isNull = false;
    region.regionID = {1, ++id};
    region.regionKey = key;
  };
  for (const Row row : GameData::Current().storyRegionData) add(map.storyRegions, row.Key());
  for (const Row row : GameData::Current().regionSchedulesData) add(map.dailyRegions, row.Key());
  for (int i = 0; i < 10; ++i) add(map.regions, "region_rift_fire");
  return map;
}

void RefreshWholeMap(benchmark::State& state) {
  const engine::Driver driver({.offScreen = true});
  GameData::SetCurrent(
      std::make_shared<GameData>([](std::string_view name) { return Assets::Read("gamedata", name); }));
  ClientAccountData account({0, 1});
  WorldMap map(account);
  const QxWorldMap_WorldMap record = WholeMap();
  for (auto _ : state) map.UpdateWorldMap(record);
  GameData::SetCurrent(nullptr);
}
BENCHMARK(RefreshWholeMap)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace corvane
