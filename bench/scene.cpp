// The cost of a frame without changes, with many active components, and with a new list.
#include "engine/scene/Scene.h"

#include <benchmark/benchmark.h>

#include "engine/Driver.h"
#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "engine/ui/Canvas.h"

namespace {

using namespace engine;

constexpr const char* cell = R"({
  "place": {"size": [600, 96]},
  "components": {"Image": {"color": "$Raised", "cornerRadius": 12}, "Button": {},
                 "HorizontalLayout": {"padding": 12, "spacing": 12}},
  "children": [
    {"name": "icon", "place": {"size": [72, 72]}, "components": {"Image": {"color": "$Accent"}}},
    {"name": "name", "components": {"Text": {"text": "A hero with a name", "size": "$BodyText"}}},
    {"name": "level", "components": {"Text": {"text": "Level 60", "size": "$SmallText", "color": "$Faint"}}}]})";

// A canvas with a list of 300 cells. The step at the end of the constructor does the work of the
// first frame before a benchmark starts its clock.
struct Stage {
  Stage() {
    canvas.Add<Canvas>();
    list.SetPlace(Place::Stretched());
    Fill();
    driver.Step();
  }
  void Fill() {
    // Parsed once per process, so Fill measures building the cells and not reading their
    // description.
    static const auto source = Template::Parse("cell", cell);
    list.DestroyChildren();
    for (int i = 0; i < 300; ++i) Templates::Build(*source, &list).SetActive(true);
  }
  // Members are initialised in this order: the driver exists before the first object, and the
  // canvas before the list that is its child.
  Driver driver{{.offScreen = true}};
  SceneObject& canvas = SceneObject::Create("canvas");
  SceneObject& list = SceneObject::Create("list", &canvas);
};

void NothingChanged(benchmark::State& state) {
  Stage stage;
  for (auto _ : state) stage.driver.Step();
}
BENCHMARK(NothingChanged)->Unit(benchmark::kMicrosecond);

class Busy : public Component {
 public:
  // Hardly any work, so that the cost of calling the component dominates.
  void OnStep() override { benchmark::DoNotOptimize(++steps); }
  int steps = 0;
};

void ThousandComponentsStep(benchmark::State& state) {
  Stage stage;
  // These come on top of the 300 cells. The difference to NothingChanged is the price of a
  // thousand calls, so 5 us more would mean 5 ns per component.
  for (int i = 0; i < 1000; ++i) SceneObject::Create("busy", &stage.list).Add<Busy>();
  for (auto _ : state) stage.driver.Step();
}
BENCHMARK(ThousandComponentsStep)->Unit(benchmark::kMicrosecond);

Routine Wander() {
  // Never finishes, so every routine is still waiting in each measured step.
  for (;;) co_await NextFrame();
}

void ThousandRoutines(benchmark::State& state) {
  Stage stage;
  for (int i = 0; i < 1000; ++i) Run(Wander());
  for (auto _ : state) stage.driver.Step();
}
BENCHMARK(ThousandRoutines)->Unit(benchmark::kMicrosecond);

/// Without drawing, which has its own benchmark.
void ListOf300CellsBuilt(benchmark::State& state) {
  Stage stage;
  for (auto _ : state) {
    stage.Fill();
    // Asking for the size of the last cell puts the work needed for the answer inside the measured
    // time.
    benchmark::DoNotOptimize(stage.list.Children().back()->Size());
    // The step lets the engine process the new list before the next round replaces it, without
    // counting it.
    state.PauseTiming();
    stage.driver.Step();
    state.ResumeTiming();
  }
}
BENCHMARK(ListOf300CellsBuilt)->Unit(benchmark::kMillisecond);

}  // namespace
