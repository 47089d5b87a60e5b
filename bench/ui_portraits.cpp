// Opens a list of 310 heroes and counts the portraits that it creates.
#include <benchmark/benchmark.h>

#include "assets/Assets.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/units/Character.h"
#include "engine/Driver.h"
#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "engine/ui/Canvas.h"
#include "foundation/LocalizationService.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "ui/Widgets.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/lists/ScrollViewContentController.h"

namespace {

using namespace corvane;
using Hero = std::shared_ptr<Character>;

struct PortraitCell : ScrollViewContentCell {
  void Bind(engine::Binding& bind) override {
    // The override replaces the base method, so the base has to be called to keep its own
    // bindings.
    ScrollViewContentCell::Bind(bind);
    // The name must be that of the child in the cell template below.
    bind("portrait", portrait);
  }
  engine::Ref<CharacterPortraitContainer> portrait;
};

// Connects the list with the heroes: ShowItems() receives them, and Show() puts one hero into the
// portrait of one cell.
class Barracks : public engine::Component, public ItemsOf<PortraitCell, Hero> {
 public:
  void Bind(engine::Binding& bind) override { bind.List("list", list).Cells<PortraitCell>(this); }
  void Show(PortraitCell& cell, const Hero& hero) override { cell.portrait->setCharacter(hero); }
  engine::Ref<ScrollViewContentController> list;
};

/// Measures filling the cells and the first frame. The screen already exists.
void OpeningPortraits(benchmark::State& state) {
  Logger::SetLocalSink(nullptr);
  engine::Driver driver({.offScreen = true, .size = {160, 90}});  // measure no drawing
  Services::Set(std::make_shared<LocalizationService>());
  Services::Set(std::make_shared<SpriteLoaderManager>());
  GameData::SetCurrent(
      std::make_shared<GameData>([](std::string_view name) { return Assets::Read("gamedata", name); }));
  RegisterWidgets();
  // Registers the type under the name that the template uses in "components", so this must happen
  // before the template is built.
  engine::Templates::Component<Barracks>("Barracks");
  std::vector<Hero> heroes;
  // Goes through the table as often as needed and stops in the middle once there are enough: with
  // 100 kinds, three full rounds and 10 of the fourth. An empty table would keep it running
  // forever.
  while (heroes.size() < 310)
    for (const auto& [key, kind] : GameData::Current().heroData)
      if (heroes.size() < 310)
        heroes.push_back(Character::factoryBaseCharacterWithLevel(key, {.stars = 5, .level = 9}));

  engine::SceneObject& canvas = engine::SceneObject::Create("canvas");
  canvas.Add<engine::Canvas>();
  // Parsed once and built anew in each pass. A page has 48 cells, so the list need not create one
  // for each hero.
  const auto source = engine::Template::Parse("Barracks", R"({
    "place": {"anchors": "stretch"}, "components": {"Barracks": {}},
    "children": [{"name": "list", "use": "GridList", "place": {"anchors": "stretch"},
                  "components": {"ScrollViewContentController": {"CellsPerPage": 48, "cellTemplate": {
                    "children": [{"name": "portrait", "use": "CharacterPortraitContainer"}]}}}}]})");
  bool isLoaded = false;  // the pictures are loaded, as after the first such list
  Services::Get<SpriteLoaderManager>().PreloadAtlasAndCacheAllSprites("atlas-avatars", [&](bool) { isLoaded = true; });
  while (!isLoaded) driver.Step();
  std::size_t cells = 0;
  for (auto _ : state) {
    state.PauseTiming();
    // Building the screen, activating it and its first step are not timed. The clock runs only
    // while the heroes are handed over and the next frame is made.
    engine::SceneObject& screen = engine::Templates::Build(*source, &canvas);
    auto& barracks = *screen.Get<Barracks>();
    screen.SetActive(true);
    driver.Step();
    state.ResumeTiming();
    barracks.ShowItems(*barracks.list, heroes);
    driver.Step();
    state.PauseTiming();
    // Has to be read before Destroy(), because the list belongs to the screen.
    cells = barracks.list->GetCells().size();
    screen.Destroy();
    driver.Step();
    state.ResumeTiming();
  }
  state.counters["cells"] = static_cast<double>(cells);
  // Game data and services are global, so they are cleared for the next benchmark in the same
  // process. The driver still exists here.
  GameData::SetCurrent(nullptr);
  Services::DeleteAll();
}
BENCHMARK(OpeningPortraits)->Unit(benchmark::kMillisecond);

}  // namespace
