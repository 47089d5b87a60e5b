#include <benchmark/benchmark.h>

#include "app/Screens.h"
#include "engine/Driver.h"
#include "ui/screens/ScreenDirector.h"

// Screens as the client has them: the style sheet holds every kind of widget, some 150 objects. Pushing includes the
// layout and the draw list of the first frame, without the display that paints it.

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
