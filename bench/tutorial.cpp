#include <benchmark/benchmark.h>

#include "engine/Driver.h"
#include "features/tutorial/TutorialManager.h"
#include "gamedata/Definitions.h"
#include "support/TestPlayer.h"

// Goals: less than 5 us per step with three waiting scripts, and nothing without scripts.

namespace corvane {
namespace {

void WaitingScripts(benchmark::State& state) {
  engine::Driver driver({.offScreen = true});
  const TestPlayer player;
  Services::Set<RunningTutorials>(std::make_shared<TutorialManager>());
  const auto script = Definitions::Read<TutorialXML>("waits", R"(<tutorial><commands>
    <wait duration="100000000" deathspawner="1,3" summonhero="any" itemequipped="1" codesignal="gemmine"/>
  </commands></tutorial>)");
  for (int i = 0; i < state.range(0); ++i) TutorialManager::Instance().PlayTutorial(script, "waits");
  driver.Step();
  for (auto _ : state) driver.Step();  // there is little else to do off screen
  Services::Delete<RunningTutorials>();
}
BENCHMARK(WaitingScripts)->Arg(0)->Arg(3)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace corvane
