#include <benchmark/benchmark.h>

#include "app/Screens.h"
#include "engine/Driver.h"
#include "ui/screens/ScreenDirector.h"

// Opens the style sheet, which has about 150 objects with all kinds of widgets. Includes layout and draw list of the
// first frame, but not drawing.

namespace {

using namespace corvane;

struct Program {
  engine::Driver driver{{.offScreen = true}};
  const Screens screens{"StyleSheet"};
  ScreenDirector& director = ScreenDirector::Director();
};

void PushAndPopScreen(benchmark::State& state) {
  Program program;
  for (auto _ : state) {
    program.director.PushScreenWithKey("StyleSheet");
    program.driver.Step();
    program.director.PopScreen();
    program.driver.Step();
  }
}
BENCHMARK(PushAndPopScreen)->Unit(benchmark::kMicrosecond);

void PushAndPopDialog(benchmark::State& state) {
  Program program;
  for (auto _ : state) {
    program.director.PushDialogWithKey("BasicDialog");
    program.driver.Step();
    program.director.PopDialog();
    program.driver.Step();
  }
}
BENCHMARK(PushAndPopDialog)->Unit(benchmark::kMicrosecond);

void UnchangedFrame(benchmark::State& state) {
  Program program;
  program.director.PushDialogWithKey("BasicDialog");
  program.driver.RunFor(1);
  for (auto _ : state) program.driver.Step();
}
BENCHMARK(UnchangedFrame)->Unit(benchmark::kMicrosecond);

}  // namespace
