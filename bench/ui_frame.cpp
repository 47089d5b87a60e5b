/*
 * Builds a scrollable column of cells once per benchmark and times three cases on it: a step
 * without changes, a small scroll, and new texts and heights everywhere. The constructor creates
 * the object tree and paints it once, so that the first layout stays outside the timed loops. The
 * scroll and change cases alter something and then call Frame(), which refills one shared draw
 * list. The unchanged case runs the driver's whole step instead.
 */
#include <benchmark/benchmark.h>

#include "engine/Driver.h"
#include "engine/drawing/Display.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

// A list of 300 cells, each with a box, a picture and two texts. Measures layout and draw list without drawing.

namespace {

using namespace engine;

struct List {
  List() {
    root.Add<Canvas>();
    SceneObject& window = Box(root, "window", Place::Stretched());
    SceneObject& content = SceneObject::Create("content", &window);
    content.SetPlace({{0, 1}, {1, 1}, {0.5f, 1}, {}, {0, 0}});
    auto& column = content.Add<VerticalLayout>();
    column.SetSpacing({0, 8});
    column.SetExpand(false, true);
    content.Add<SizeFitter>();
    view = &window.Add<ScrollView>();
    view->SetContent(&content);
    for (int i = 0; i < 300; ++i) {
      SceneObject& cell = Box(content, "cell", {.size = {100, 80}});
      cell.Add<Button>();
      Box(cell, "portrait", {{0, 0.5f}, {0, 0.5f}, {0, 0.5f}, {8, 0}, {64, 64}});
      // The two texts share the cell's height: low = 0 anchors one from 0 to 0.5, low = 0.5 the
      // other from 0.5 to 1.
      for (const float low : {0.0f, 0.5f}) {
        SceneObject& line = SceneObject::Create("line", &cell);
        line.SetPlace({{0, low}, {1, low + 0.5f}, {0.5f, 0.5f}, {40, 0}, {-80, 0}});
        texts.push_back(&line.Add<Text>());
        texts.back()->SetText("Hero number " + std::to_string(i));
      }
    }
    Frame();
  }
  static SceneObject& Box(SceneObject& parent, std::string name, Place place) {
    SceneObject& object = SceneObject::Create(std::move(name), &parent);
    object.SetPlace(place);
    object.Add<Image>().SetCornerRadius(12);
    return object;
  }
  void Frame() {
    // Without a change nothing is painted and the old draw list stays, so a benchmark has to alter
    // something before it calls this.
    if (!Canvas::Changed()) return;
    list.Clear();
    Canvas::PaintAll(list);
  }

  // Members are initialised in this order, so the driver exists before the root object is created
  // and is destroyed after the other members.
  Driver driver{{.offScreen = true}};
  SceneObject& root = SceneObject::Create("root");
  ScrollView* view = nullptr;
  std::vector<Text*> texts;
  DrawList list;
};

void Unchanged(benchmark::State& state) {
  List list;
  for (auto _ : state) list.driver.Step();
}
BENCHMARK(Unchanged)->Unit(benchmark::kMicrosecond);

void Scrolled(benchmark::State& state) {
  List list;
  float position = 0;
  for (auto _ : state) {
    // Goes from 0 to just above 0.9 in steps of 0.001 and then starts again at 0, so two passes in
    // a row never set the same position.
    position = position > 0.9f ? 0 : position + 0.001f;
    list.view->SetNormalizedPosition({0, position});
    list.Frame();
  }
}
BENCHMARK(Scrolled)->Unit(benchmark::kMicrosecond);

/// All texts and sizes change, but only visible texts need a complete layout.
void AllCellsChanged(benchmark::State& state) {
  List list;
  int round = 0;
  for (auto _ : state) {
    ++round;
    for (Text* text : list.texts) text->SetText("Hero of round " + std::to_string(round));
    // Each text's parent is its cell, so a cell gets the same size twice per round. Round 1 sets a
    // height of 80, round 2 sets 82, and so on in turn.
    for (Text* text : list.texts) text->Object().Parent()->SetSize({100, round % 2 ? 80.0f : 82.0f});
    list.Frame();
  }
}
BENCHMARK(AllCellsChanged)->Unit(benchmark::kMicrosecond);

}  // namespace
