// A visible battle with ten figures, 60 bars and 200 particles. Goals: less than 1 ms per step including the draw list,
// 8 ms for drawing, 10 us for a recorded hit, and 50 ms to open a stored battle.
#include <benchmark/benchmark.h>

#include "account/Team.h"
#include "app/Screens.h"
#include "assets/Assets.h"
#include "assets/BundleCatalogue.h"
#include "battle/flow/BattleHost.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionInstance.h"
#include "battle/show/AnimationSequenceController.h"
#include "battle/show/ReplayData.h"
#include "battle/units/AttackRecord.h"
#include "battle/units/Character.h"
#include "battleview/stage/MissionInstanceVisualizer.h"
#include "engine/Driver.h"
#include "engine/Templates.h"
#include "engine/drawing/Display.h"
#include "engine/files/Files.h"
#include "engine/space/SpaceGraphic.h"
#include "engine/templates/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "foundation/LocalizationService.h"
#include "foundation/Random.h"
#include "foundation/Services.h"
#include "gamedata/GameData.h"
#include "session/BuildConfig.h"
#include "ui/screens/ScreenDirector.h"

namespace {

using namespace corvane;
using engine::SceneObject;

// --- live battles ---

constexpr const char* fighters =
    "mission_region_arena knight_fire reedbow_nature pistoleer_water lampwright_fire "
    "tidewarden_water";

// A rate of 200 per second and a life of exactly one second keep about 200 particles alive once
// the first second is over.
constexpr const char* sparks = R"({"components": {"Spot": {"y": 1}, "SpaceParticles": {"sprite": "shape/glow",
  "rate": 200, "life": [1, 1], "speed": [1, 3], "gravity": -4, "size": [0.3, 0]}}})";

struct BattleOnScreen {
  // The order matters: the catalogue, the fighters and the seed are set before the screen that
  // uses them opens. Then the driver runs until the screen has a battle, and eight more seconds
  // before the bars and particles are added.
  BattleOnScreen() {
    Assets::SetCatalogue(BundleCatalogue::OfFolder(engine::Files::BuiltInFolder().parent_path() / "bundles"));
    BuildConfig::Set("COMBAT_TEST", fighters);
    // A fixed seed gives each benchmark that constructs this type the same random start.
    Random::Seed(1);
    ScreenDirector::Director().ReplaceRootScreenWithKey("CombatTest");
    while (!Screen() || !Screen()->getMissionInstance()) driver.RunFor(0.1);
    driver.RunFor(8);
    SceneObject& over = Screen()->Object();
    for (int i = 0; i < 60; ++i) {
      SceneObject& bar = SceneObject::Create("bar", &over);
      // Ten columns and six rows. Bar 23 stands in column 3 and row 2, at x = 3 * 90 - 400 = -130
      // and y = 2 * 14 - 300 = -272.
      bar.SetPlace({.position = {float(i % 10) * 90 - 400, float(i / 10) * 14 - 300}, .size = {80, 10}});
      bars.push_back(&bar.Add<engine::Image>());
      bars.back()->SetFill(engine::Image::Fill::Horizontal);
    }
    engine::Templates::Build(*engine::Template::Parse("sparks", sparks), &Screen()->Space()).SetActive(true);
    // Two seconds are longer than the life of a particle, so their number is steady when the
    // measurement starts.
    driver.RunFor(2);
  }
  // Null while there is no current visualizer or it has another type. The constructor waits for
  // this to change, and the other methods rely on it.
  static MissionInstanceVisualizer* Screen() {
    return dynamic_cast<MissionInstanceVisualizer*>(BaseMissionVisualizer::GetCurrentVisualizer());
  }
  void Step() {
    // Nobody dies, so that the battle continues.
    for (const BattleEntity* unit : Screen()->getMissionInstance()->allCharacters)
      const_cast<BattleEntity*>(unit)->SetCurrentHP(unit->getStatValue(StatType::HP));
    // `shift` rises by one per bar and so by 60 per step, which gives each bar the same offset
    // every time. In frame 130 the third bar gets (130 + 3) % 100 = 33 and is filled to 0.33. As
    // the frame number moves on, all bars change.
    for (engine::Image* bar : bars) bar->SetFillAmount(float((driver.Frame() + ++shift % 60) % 100) / 100);
    driver.Step();
  }

  // Members are constructed in this order and destroyed in reverse, so the driver exists before
  // `screens` and outlives it.
  engine::Driver driver{{.offScreen = true}};
  const Screens screens{"StyleSheet"};
  std::vector<engine::Image*> bars;
  int shift = 0;
};

void Step(benchmark::State& state) {
  BattleOnScreen battle;
  for (auto _ : state) battle.Step();
  state.counters["units"] = static_cast<double>(battle.Screen()->getMissionInstance()->allCharacters.size());
}
// The fixed count keeps the library from calling the function repeatedly to find a suitable one.
// Each call would construct the battle again and run more than ten seconds of game time first.
BENCHMARK(Step)->Iterations(1000)->Unit(benchmark::kMicrosecond);

void DrawList(benchmark::State& state) {
  BattleOnScreen battle;
  engine::DrawList list;
  for (auto _ : state) {
    // The list is reused, and the battle does not advance here. Each iteration collects the same
    // scene again, without the work of a step.
    list.Clear();
    engine::Canvas::PaintAll(list);
  }
  // Three indices make one triangle. The list still holds the last iteration.
  state.counters["triangles"] = static_cast<double>(list.Indices().size()) / 3;
}
BENCHMARK(DrawList)->Iterations(1000)->Unit(benchmark::kMicrosecond);

void Paint(benchmark::State& state) {
  BattleOnScreen battle;
  const auto display = engine::Display::OffScreen({1280, 720});
  engine::DrawList list;
  // Advances the battle and collects its new draw list. The loop calls this with the clock
  // stopped, so that only `Show()` is measured, but with a changed picture each time.
  const auto next = [&] {
    battle.Step();
    list.Clear();
    engine::Canvas::PaintAll(list);
  };
  next();
  display->Show(list);  // the display copies the textures
  for (auto _ : state) {
    state.PauseTiming();
    next();
    state.ResumeTiming();
    display->Show(list);
  }
}
BENCHMARK(Paint)->Iterations(200)->Unit(benchmark::kMillisecond);

// --- recorded battles ---

/// Records a battle of five against five over three stages.
struct RecordedBattle : BattleHost {
  RecordedBattle() {
    // The tables are loaded once and shared by all recorded battles, but each constructor makes
    // them current again, since another benchmark may have replaced them.
    static const auto content =
        std::make_shared<GameData>([](std::string_view name) { return Assets::Read("gamedata", name); });
    GameData::SetCurrent(content);
    // A key without a text stands for itself, so no language tables are needed.
    Services::Set(std::make_shared<LocalizationService>()).SetLocalizationFallback([](std::string_view key) {
      return std::string(key);
    });
    std::vector<std::shared_ptr<BattleEntity>> heroes;
    for (const char* hero : {"knight_fire 6 60 true 3", "pistoleer_fire 6 60 true 3", "stoker_fire 6 60 true 3",
                             "bellringer_light 6 60 true 3", "kitewing_nature 6 60 true 3"})
      heroes.emplace_back(Character::factoryFromHeroString(hero))->uniqueID = QxGukey::NewRandom();
    // Seeding comes before the mission is created, so that each recording starts from the same
    // random state.
    Random::Seed(5);
    info = std::make_shared<MissionInfo>(heroes, "mission_story_6_8", MissionType::StoryBattle, QxGukey(), 55);
    battle = std::make_shared<MissionInstance>(info, true);
    // The stagehand has to be in place before `beginMission()`, so that the recording can include
    // the start of the battle.
    battle->stagehand = std::make_shared<AnimationSequenceController>(
        info, AnimationSequenceController::Options{.forceSaveReplay = true, .limitReplaySize = false});
    battle->beginMission();
  }
  // `StoredBattle()` makes its host the current one and later reads the recording that was stored
  // here.
  void KeepReplay(std::shared_ptr<ReplayData> recording) override { replay = std::move(recording); }

  std::shared_ptr<MissionInfo> info;
  std::shared_ptr<MissionInstance> battle;
  std::shared_ptr<ReplayData> replay;
};

void RecordedHit(benchmark::State& state) {
  const RecordedBattle recorded;
  MissionInstance& battle = *recorded.battle;
  BattleEntity& attacker = *recorded.info->primaryTeam->getAllEntities()[1];
  BattleEntity& target = *recorded.info->stages[0].opposingTeam->getAllEntities()[0];
  AttackRecord record(&attacker, nullptr, &target);
  for (auto _ : state) {
    // One group collects the whole hit: first the default hit and the hit sequence, then what
    // `evaluateAttack()` adds to `hit`. It is played only when it is complete.
    const auto group = battle.stagehand->NewGroup();
    Show& hit = group->When("hit", attacker, 1);
    hit.PlayDefaultHit(attacker, target);
    hit.PlayHitSequence(target);
    AttackPacket& packet = battle.GetOrCreatePacket(attacker, &target, attacker.Element, attacker.Faction, nullptr);
    packet.initialPower = 100;
    battle.evaluateAttack(attacker, target, packet, hit, &record);
    battle.ReleasePacketToPool(packet);
    battle.stagehand->Play(group);
    // Keeps the target alive for the next iteration, as the hits would otherwise add up.
    target.SetCurrentHP(1000);
  }
}
// All 5000 groups go to the same stagehand, whose replay size is not limited. The fixed count
// therefore also bounds how far one recording can grow.
BENCHMARK(RecordedHit)->Iterations(5000)->Unit(benchmark::kMicrosecond);

// Plays a battle to its end and returns the recording as bytes. The host must be current while the
// battle runs and shuts down, because the recording reaches it through `KeepReplay()`. The local
// pointer keeps the host alive after it is no longer current.
std::string StoredBattle() {
  const auto host = std::make_shared<RecordedBattle>();
  BattleHost::SetCurrent(host);
  while (host->battle->IsRunning()) host->battle->tick();
  host->battle->Shutdown();
  BattleHost::SetCurrent(nullptr);
  return host->replay->ToBytes();
}

void OpenStoredBattle(benchmark::State& state) {
  const std::string bytes = StoredBattle();
  for (auto _ : state) benchmark::DoNotOptimize(ReplayData::FromBytes(bytes));
  state.counters["KB"] = static_cast<double>(bytes.size()) / 1024;
}
BENCHMARK(OpenStoredBattle)->Unit(benchmark::kMillisecond);

/// The screen requests this after each step.
void ReadNextGroup(benchmark::State& state) {
  const auto replay = ReplayData::FromBytes(StoredBattle());
  std::size_t group = 0;
  // Starts again with the first group after the last one: with 40 groups, iteration 40 reads group
  // 0. The replay needs at least one group.
  for (auto _ : state) benchmark::DoNotOptimize(replay->Group(group++ % replay->GroupCount()));
  state.counters["groups"] = static_cast<double>(replay->GroupCount());
}
BENCHMARK(ReadNextGroup)->Unit(benchmark::kMicrosecond);

}  // namespace
