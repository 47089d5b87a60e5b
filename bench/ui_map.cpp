#include <benchmark/benchmark.h>

#include <cmath>

#include "ClientAndRealm.h"
#include "features/worldmap/board/events.h"

// The world map of a new player who is logged in to a realm. Measures all work of a step except drawing.

namespace {

using namespace corvane;
using engine::InputEvent;

struct Map : ClientAndRealm {
  Map() {
    AwaitLogin();
    driver.RunFor(4);
  }
};

/// Islands and clouds move in every other step. The steps in between have nothing to do.
void Unchanged(benchmark::State& state) {
  Map map;
  while (map.driver.Frame() % 2 > 0) map.driver.Step();
  for (auto _ : state) {
    map.driver.Step();
    state.PauseTiming();
    map.driver.Step();
    state.ResumeTiming();
  }
}
BENCHMARK(Unchanged)->Unit(benchmark::kMicrosecond);

void Floating(benchmark::State& state) {
  Map map;
  for (auto _ : state) map.driver.Step();
}
BENCHMARK(Floating)->Unit(benchmark::kMicrosecond);

void Dragged(benchmark::State& state) {
  Map map;
  map.Send(InputEvent::Kind::PointerDown, 600);
  float x = 0;
  for (auto _ : state) map.Send(InputEvent::Kind::PointerMove, 600 + 200 * std::sin(x += 0.1f));
}
BENCHMARK(Dragged)->Unit(benchmark::kMicrosecond);

void Refreshed(benchmark::State& state) {
  Map map;
  for (auto _ : state) {
    EventManager::Fire(RefreshBoardMessage());
    map.driver.Step();
  }
}
BENCHMARK(Refreshed)->Unit(benchmark::kMicrosecond);

}  // namespace
