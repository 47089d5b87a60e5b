// Writes a log line while the console is closed, which also writes it to a file. Goal: less than 10 us.
#include <benchmark/benchmark.h>

#include "debug/DebugConsole.h"
#include "engine/Driver.h"
#include "engine/Templates.h"
#include "ui/Widgets.h"

namespace {

using namespace corvane;

void Report(benchmark::State& state) {
  engine::Driver driver{{.offScreen = true}};
  RegisterWidgets();
  engine::Templates::Components<DebugConsole>();
  Logger::SetLocalSink(nullptr);
  engine::Templates::Build("DebugConsole", nullptr).SetActive(true);
  for (auto _ : state) Logger::Log("Login: loading_account_data");
}
BENCHMARK(Report);

}  // namespace
