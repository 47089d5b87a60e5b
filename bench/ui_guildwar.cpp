// The screen of a guild war with its board, as a member with a realm behind it sees it while battles are fought.
// Measured is all work of a step but the painting of the display.
#include <benchmark/benchmark.h>

#include <cmath>

#include "account/ClientAccountData.h"
#include "app/Screens.h"
#include "engine/Driver.h"
#include "engine/files/Files.h"
#include "engine/input/Input.h"
#include "features/guildwar/WarManager.h"
#include "features/guildwar/events.h"
#include "realm/Realm.h"
#include "session/BuildConfig.h"
#include "ui/screens/ScreenDirector.h"

namespace {

using namespace corvane;
using engine::InputEvent;

struct Program {
  Program() {
    Until([] { return ScreenDirector::Director().IsScreenActive("WorldMap"); });
    Until([] { return LocalPlayer().Get<GuildWarManager>().HasGuildWarData(); });
    driver.RunFor(61);  // the preparation
    ScreenDirector::Director().PushScreenWithKey("GuildWar");
    driver.RunFor(3);
  }
  void Until(const std::function<bool()>& done) {
    for (int i = 0; i < 1000 && !done(); ++i) {
      driver.RunFor(0.1);
      engine::OutsideWork::AwaitOne(0.05);
    }
  }
  void Send(InputEvent::Kind kind, float x) {
    engine::Input::Current().Add({.kind = kind, .position = {x, 560}});
    driver.Step();
  }

  realm::Realm realm{{.content = engine::Files::BuiltInFolder().parent_path() / "bundles",
                      .newPlayer = *engine::Files::Read("realm/players/experienced.json")}};
  engine::Driver driver{{.offScreen = true}};
  const Screens screens{(BuildConfig::Set("PLATFORM_CANVAS_URL", realm.LaunchRoot()), "LoginScreen")};
};

void UnchangedWar(benchmark::State& state) {
  Program program;
  for (auto _ : state) program.driver.Step();
}
BENCHMARK(UnchangedWar)->Unit(benchmark::kMicrosecond);

void DraggedWar(benchmark::State& state) {
  Program program;
  program.Send(InputEvent::Kind::PointerDown, 600);
  float x = 0;
  for (auto _ : state) program.Send(InputEvent::Kind::PointerMove, 600 + 200 * std::sin(x += 0.1f));
}
BENCHMARK(DraggedWar)->Unit(benchmark::kMicrosecond);

void PushedTerritory(benchmark::State& state) {
  Program program;
  for (auto _ : state) {
    EventManager::Fire(WarTerritoryRefreshed<FirstWar>("2"));
    program.driver.Step();
  }
}
BENCHMARK(PushedTerritory)->Unit(benchmark::kMicrosecond);

}  // namespace
