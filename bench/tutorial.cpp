#include <benchmark/benchmark.h>

#include "engine/Driver.h"
#include "features/tutorial/TutorialManager.h"
#include "gamedata/Definitions.h"
#include "support/TestPlayer.h"

// A step with three scripts that wait should cost less than 5 us, and one without scripts nothing.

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
  for (auto _ : state) driver.Step();  // off screen it does little else
  Services::Delete<RunningTutorials>();
}
BENCHMARK(WaitingScripts)->Arg(0)->Arg(3)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace corvane
