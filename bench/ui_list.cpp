// A list with 5,000 items that reuses its cells. Measures each step while the player scrolls fast from end to end,
// because the slowest one is noticeable, and opening a list or turning its page.
#include <benchmark/benchmark.h>

#include <ctime>

#include "engine/Driver.h"
#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "ui/lists/ScrollViewContentController.h"

namespace {

using namespace corvane;

class ItemCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override {
    bind("caption", caption);
    bind("detail", detail);
    bind("value", value);
  }
  engine::Ref<engine::Text> caption, detail, value;
};

class Shop : public engine::Component, public CellsOf<ItemCell> {
 public:
  void Bind(engine::Binding& bind) override { bind.List("list", list).Cells<ItemCell>(this); }
  int NumberOfCellsInTable() override { return 5000; }
  void ConfigureCellForIndex(ItemCell& cell, int index) override {
    const std::string number = std::to_string(index);
    cell.caption->SetText("Blade of dawn " + number);
    cell.detail->SetText("Attack +" + number);
    cell.value->SetText(number);
  }
  engine::Ref<ScrollViewContentController> list;
};

struct Stage {
  explicit Stage(const char* settings) {
    engine::Templates::Component<Shop>("Shop");
    canvas.Add<engine::Canvas>();
    const auto source = engine::Template::Parse("Shop", std::string(R"({
      "place": {"anchors": "stretch"}, "components": {"Shop": {}},
      "children": [{"name": "list", "use": "ScrollViewContentController", "place": {"anchors": "stretch"},
                    "components": {"ScrollViewContentController": {"cellTemplate": "ListRow", )") +
                                                            settings + "}}}]}");
    engine::SceneObject& object = engine::Templates::Build(*source, &canvas);
    list = object.Get<Shop>()->list.Get();
    object.SetActive(true);
    while (list->IsLoading() || list->GetCells().empty()) driver.Step();
    for (int i = 0; i < 30; ++i) driver.Step();
  }
  // A small picture, because drawing is the graphics card's work.
  engine::Driver driver{{.offScreen = true, .size = {160, 90}}};
  engine::SceneObject& canvas = engine::SceneObject::Create("canvas");
  ScrollViewContentController* list = nullptr;
};

/// Returns the processor time of this thread in milliseconds, which is independent of the machine's load.
double Busy() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

/// Scrolls again whenever the list stops, first down and then up.
void Scrolling(benchmark::State& state, const char* settings) {
  Stage stage(settings);
  engine::ScrollView& view = *stage.list->ScrollRect();
  double slowest = 0;
  float way = 6000;
  for (auto _ : state) {
    if (view.Velocity() == engine::Vec2{}) {
      if (view.Scrolled().y >= view.Hidden().y - 1) way = -6000;
      if (view.Scrolled().y <= 1) way = 6000;
      view.SetVelocity({0, way});
    }
    const double start = Busy();
    stage.driver.Step();
    slowest = std::max(slowest, Busy() - start);
  }
  state.counters["slowest_ms"] = slowest;
  state.counters["cells"] = static_cast<double>(stage.list->GetCells().size());
}
BENCHMARK_CAPTURE(Scrolling, WithoutPages, R"("CellsPerPage": 0)")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Scrolling, WithPages, R"("CellsPerPage": 20)")->Unit(benchmark::kMicrosecond);

/// Fills all cells of the page.
void TurningPages(benchmark::State& state) {
  Stage stage(R"("CellsPerPage": 20)");
  int page = 0;
  for (auto _ : state) {
    stage.list->PageToIndex(++page % 250 * 20);
    stage.driver.Step();
  }
  state.counters["cells"] = static_cast<double>(stage.list->GetCells().size());
}
BENCHMARK(TurningPages)->Unit(benchmark::kMicrosecond);

/// Shows 310 cells at once, either new or reused ones.
void Opening(benchmark::State& state, const char* settings) {
  Stage stage(settings);
  for (auto _ : state) {
    stage.list->RecreateAllCells(true, true);
    stage.driver.Step();
  }
}
BENCHMARK_CAPTURE(Opening, NewCells, R"("RetainCellsInCache": false)")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Opening, SpareCells, R"("RetainCellsInCache": true)")->Unit(benchmark::kMillisecond);

}  // namespace
