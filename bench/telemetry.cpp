// The cost of a telemetry event in the frame in which it happens, and in the frame that stores it.
#include <benchmark/benchmark.h>

#include "engine/Driver.h"
#include "foundation/LocalizationService.h"
#include "foundation/Logger.h"
#include "gamedata/GameDataManager.h"
#include "services/TelemetryManager.h"

namespace {

using namespace corvane;

// The driver is a member, so it exists before the services are set up, and the destructor deletes
// them while it is still there.
struct Program {
  Program() {
    Logger::SetLocalSink(nullptr);
    Services::Set(std::make_shared<LocalizationService>());
    GameDataManager::LoadAllResourcesData();
    // A loopback address keeps the events on this machine.
    Services::Set(std::make_shared<TelemetryManager>("http://127.0.0.1:1/"));
  }
  ~Program() { Services::DeleteAll(); }
  engine::Driver driver{{.offScreen = true}};
};

void Track(benchmark::State& state, const char* event) {
  const Program program;
  // No step runs in this loop, so work left for a later frame is not counted.
  for (auto _ : state) TelemetryManager::Instance().TrackEvent(event, {{"dialog_id", "welcome"}});
}
// The fixed number of rounds limits how many events are tracked without a step in between. Both
// runs pass the same argument and differ only in the event.
BENCHMARK_CAPTURE(Track, few_facts, "loginprogress")->Iterations(2000);
BENCHMARK_CAPTURE(Track, many_facts, "showtimeddialog")->Iterations(2000);

void Keep(benchmark::State& state) {
  Program program;
  for (auto _ : state) {
    TelemetryManager::Instance().TrackEvent("loginprogress", {});
    // The time covers tracking one event together with the step after it.
    program.driver.Step();
  }
}
BENCHMARK(Keep)->Iterations(500);

}  // namespace
