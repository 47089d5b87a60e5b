// Battles of five against five over three stages without display, and their preparation. Goals: less than 1 ms per
// battle, more than a million hits per second, and less than 0.3 ms to create the units.
#include <benchmark/benchmark.h>

#include "account/Team.h"
#include "assets/Assets.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/Character.h"
#include "foundation/Random.h"
#include "gamedata/GameData.h"

namespace {

using namespace corvane;

using Units = std::vector<std::shared_ptr<BattleEntity>>;

// The first call sets the game data and then creates the heroes from it. All missions share these
// five heroes, and only their first creation costs time.
const Units& Heroes() {
  static const Units heroes = [] {
    GameData::SetCurrent(
        std::make_shared<GameData>([](std::string_view name) { return Assets::Read("gamedata", name); }));
    Units made;
    for (const char* hero : {"knight_fire 6 60 true 3", "pistoleer_fire 6 60 true 3", "stoker_fire 6 60 true 3",
                             "bellringer_light 6 60 true 3", "kitewing_nature 6 60 true 3"})
      made.emplace_back(Character::factoryFromHeroString(hero))->uniqueID = QxGukey::NewRandom();
    return made;
  }();
  return heroes;
}

std::shared_ptr<MissionInfo> Mission() {
  return std::make_shared<MissionInfo>(Heroes(), "mission_story_6_8", MissionType::StoryBattle, QxGukey(), 55);
}

void MakeUnits(benchmark::State& state) {
  // Loads the game data and creates the heroes ahead of the loop, so that the first iteration does
  // not pay for them.
  Heroes();
  for (auto _ : state) benchmark::DoNotOptimize(Mission());
}
BENCHMARK(MakeUnits)->Unit(benchmark::kMicrosecond);

void Battle(benchmark::State& state) {
  Heroes();
  std::int64_t turns = 0;
  std::uint64_t seed = 0;
  for (auto _ : state) {
    state.PauseTiming();
    // The seeds run from 1 to 99, then 0, and repeat. Long runs therefore average over the same
    // 100 seeds instead of measuring a single course of battle.
    Random::Seed(++seed % 100);
    auto info = Mission();
    state.ResumeTiming();
    // The units already exist in `info` at this point. The time covers the creation of the
    // instance, its start and all ticks.
    const auto battle = std::make_shared<MissionInstance>(info, true);
    battle->beginMission();
    while (battle->IsRunning()) battle->tick();
    turns += battle->characterTurnsTaken;
    state.PauseTiming();
    // Gives up this reference while the clock stands still. `battle` leaves its scope only after
    // the clock runs again.
    info.reset();
    state.ResumeTiming();
  }
  // An average per battle, which helps to tell whether a changed time comes from longer battles or
  // from slower turns.
  state.counters["turns"] = static_cast<double>(turns) / static_cast<double>(state.iterations());
}
BENCHMARK(Battle)->Unit(benchmark::kMicrosecond);

void Hits(benchmark::State& state) {
  const auto info = Mission();
  const auto battle = std::make_shared<MissionInstance>(info, true);
  battle->beginMission();
  BattleEntity& attacker = *info->primaryTeam->getAllEntities()[1];
  BattleEntity& target = *info->stages[0].opposingTeam->getAllEntities()[0];
  // One record serves all hits, so its creation is not part of the measured time.
  AttackRecord record(&attacker, nullptr, &target);
  for (auto _ : state) {
    AttackPacket& packet = battle->GetOrCreatePacket(attacker, &target, attacker.Element, attacker.Faction, nullptr);
    packet.initialPower = 100;
    battle->evaluateAttack(attacker, target, packet, Show::Silent(), &record);
    // Each iteration returns its packet, so that packets do not pile up over millions of hits.
    battle->ReleasePacketToPool(packet);
    // Restores the target after the hit. Otherwise the damage would add up, and later iterations
    // would hit a dead unit.
    target.SetCurrentHP(1000);
  }
  state.SetItemsProcessed(state.iterations());
}
BENCHMARK(Hits);

}  // namespace
