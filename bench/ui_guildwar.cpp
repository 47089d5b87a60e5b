// The screen of a guild war with its board during the battles, for a member who is logged in to a realm. Measures all
// work of a step except drawing.
#include <benchmark/benchmark.h>

#include <cmath>

#include "ClientAndRealm.h"
#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "features/guildwar/WarManager.h"
#include "features/guildwar/events.h"
#include "net/CommsManager.h"
#include "ui/screens/ScreenDirector.h"

namespace {

using namespace corvane;
using engine::InputEvent;

// War supplies the manager type and the key of the screen, so that both kinds of war run through
// the same steps. The data must have arrived before the clock moves past the preparation and the
// screen opens.
template <class War>
struct Program : ClientAndRealm {
  Program() : ClientAndRealm(*engine::Files::Read("realm/players/experienced.json")) {
    AwaitLogin();
    LocalPlayer().Get<typename War::Manager>().LoadGuildWar(nullptr, TapShieldType::None);
    Until([] { return LocalPlayer().Get<typename War::Manager>().HasGuildWarData(); });
    driver.RunFor(61);  // skips the preparation
    ScreenDirector::Director().PushScreenWithKey(War::screen);
    driver.RunFor(3);
    // Only the second kind of war has airships. Two are sent from territory 1, one to 2 and one to
    // 4.
    if constexpr (std::is_same_v<War, SecondWar>)
      for (const char* territory : {"2", "4"}) SendAirship(territory);
  }
  void SendAirship(const char* territory) {
    QxGuildWar2_DeployAirshipRequest request;
    request.airshipID = LocalPlayer().firstAvailableAirshipID(BusyContext::GuildWar2);
    // The loop does not stop at the first match, so the last hero who is not occupied becomes the
    // only participant.
    for (const auto& hero : LocalPlayer().getAllHeroes())
      if (!LocalPlayer().Get<GuildWar2Manager>().IsItemOccupied(hero->uniqueID))
        request.participantIDs = {hero->uniqueID};
    request.startTerritoryID = "1";
    request.endTerritoryID = territory;
    CommsManager::Instance().Request(std::move(request), {}, [](ResponseResult, const auto*) {});
    // Gives the request time to take effect, because the next call again asks which airship is
    // available and which heroes are occupied.
    driver.RunFor(2);
  }
};

template <class War>
void UnchangedWar(benchmark::State& state) {
  Program<War> program;
  for (auto _ : state) program.driver.Step();
}
BENCHMARK(UnchangedWar<FirstWar>)->Unit(benchmark::kMicrosecond);
BENCHMARK(UnchangedWar<SecondWar>)->Unit(benchmark::kMicrosecond);

template <class War>
void DraggedWar(benchmark::State& state) {
  Program<War> program;
  // The pointer goes down once before the loop and is not released, so that all moves belong to a
  // single drag.
  program.Send(InputEvent::Kind::PointerDown, 600);
  float x = 0;
  // Swings between 400 and 800 around the starting point. One full swing takes about 63 passes,
  // because x grows by 0.1 each time.
  for (auto _ : state) program.Send(InputEvent::Kind::PointerMove, 600 + 200 * std::sin(x += 0.1f));
}
BENCHMARK(DraggedWar<FirstWar>)->Unit(benchmark::kMicrosecond);
BENCHMARK(DraggedWar<SecondWar>)->Unit(benchmark::kMicrosecond);

template <class War>
void PushedTerritory(benchmark::State& state) {
  Program<War> program;
  for (auto _ : state) {
    // Territory 2 is also a target of one of the airships that the second war sends.
    EventManager::Fire(WarTerritoryRefreshed<War>("2"));
    program.driver.Step();
  }
}
BENCHMARK(PushedTerritory<FirstWar>)->Unit(benchmark::kMicrosecond);
BENCHMARK(PushedTerritory<SecondWar>)->Unit(benchmark::kMicrosecond);

}  // namespace
