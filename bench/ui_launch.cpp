// Screens with 310 heroes: launch, fusion, equipment and barracks. Measures opening them including the first frame, and
// taps on heroes.
#include <benchmark/benchmark.h>

#include "account/ClientAccountData.h"
#include "account/LoginAccountData.h"
#include "app/Screens.h"
#include "assets/Assets.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/flow/MissionXML.h"
#include "battle/units/Character.h"
#include "engine/Driver.h"
#include "engine/ui/Text.h"
#include "engine/ui/Touch.h"
#include "features/corvaneraids/CorvaneRaidManager.h"
#include "features/corvaneraids/ExampleHunt.h"
#include "features/corvaneraids/MissionLaunchCorvaneRaidScreenController.h"
#include "features/equipment/events.h"
#include "features/fusion/FusionScreenController.h"
#include "features/heroes/BarracksManager.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "features/launch/MissionLaunchScreenController.h"
#include "features/launch/TeamSlots.h"
#include "features/store/StoreManager.h"
#include "foundation/Logger.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameData.h"
#include "ui/screens/ScreenDirector.h"

namespace {

using namespace corvane;

// A session that consists of an account and nothing else: it is never logged in, and asking for
// launch data throws. LocalPlayer() dereferences the account, so it may only be called while
// HasLocalPlayer() is true.
struct Player final : Session {
  bool LoggedIn() const override { return false; }
  const GameLaunchData& LaunchData() const override { throw NullError("There was no launch"); }
  ClientAccountData& LocalPlayer() const override { return *account; }
  bool HasLocalPlayer() const override { return account != nullptr; }
  void GiveUpReconnecting() override {}
  void ForceLogout(std::string_view) override {}
  // Null until the constructor of Program fills it, and null again once its destructor has run.
  std::unique_ptr<ClientAccountData> account;
};

// Sets up a local player with many items and without a realm. The order in the constructor
// matters: game data comes first because the hero kinds are read from it, then the services, then
// the account, and only then the session that hands the account out.
struct Program {
  Program() {
    Logger::SetLocalSink(nullptr);
    GameData::SetCurrent(
        std::make_shared<GameData>([](std::string_view name) { return Assets::Read("gamedata", name); }));
    Services::Set(std::make_shared<SpriteLoaderManager>());
    Services::Set(std::make_shared<BarracksManager>());
    std::vector<std::string> kinds;
    for (const auto& [key, kind] : GameData::Current().heroData)
      if (kind.isCollectible) kinds.push_back(key);
    LoginAccountData login;
    for (std::uint64_t i = 0; i < 310; ++i) {
      QxItem_HeroItem& hero = login.heroes.emplace_back();
      hero.type = QxItem_InventoryType::Hero;
      hero.uniqueID = {1, i + 1};
      // Kinds repeat when there are fewer than 310: with 100 kinds, hero 100 has the same kind as
      // hero 0. At least one kind must be collectible, because the remainder by zero is undefined.
      hero.heroKey = kinds[i % kinds.size()];
      hero.stars = 5;
      hero.isActive = true;
    }
    for (std::uint64_t i = 0; i < 1000; ++i) {
      QxItem_EquipmentItem& piece = login.equipment.emplace_back();
      piece.type = QxItem_InventoryType::Equipment;
      // The first number differs for each sort of item, 1 for heroes, 2 for equipment and 3 for
      // jewels, so IDs stay distinct although the second number starts at 1 each time.
      piece.uniqueID = {2, i + 1};
      piece.equipmentKey = "power_ring";
      piece.setType = QxEquipment_SetType::power;
      piece.slotType = QxEquipment_SlotType::ring;
      piece.statType = QxEquipment_StatType::critPercent;
      // Runs through 1 to 6 again and again: i = 0 gives 1, i = 5 gives 6 and i = 6 gives 1. Stars
      // and ID are all in which the pieces differ.
      piece.stars = static_cast<std::int32_t>(i % 6) + 1;
      piece.level = 1;
    }
    for (std::uint64_t i = 0; i < 2000; ++i) {
      QxItem_JewelItem& jewel = login.jewels.emplace_back();
      jewel.type = QxItem_InventoryType::Jewel;
      jewel.uniqueID = {3, i + 1};
      jewel.primaryStat = QxEquipment_StatType::powerFlat;
      jewel.stars = static_cast<std::int32_t>(i % 6) + 1;
      jewel.level = 1;
    }
    const FeatureManager::Maker features[] = {FeatureManager::Make<StoreManager>,
                                              FeatureManager::Make<CorvaneRaidManager>};
    player->account = std::make_unique<ClientAccountData>(QxGukey::NewRandom(), features);
    // The account exists by now, so whoever asks the current session finds a local player from the
    // start.
    Session::SetCurrent(player);
    engine::Run(player->account->Init(std::move(login)));
    driver.RunFor(1);
    bool isLoaded = false;  // the pictures are loaded, as after the first such list
    // The callback writes to a local variable, so the constructor must not return before it has
    // run. The loop below steps the driver until then.
    Services::Get<SpriteLoaderManager>().PreloadAtlasAndCacheAllSprites("atlas-avatars",
                                                                        [&](bool) { isLoaded = true; });
    while (!isLoaded) driver.Step();
  }
  // Undoes the setup in reverse. The session goes first, so that nobody can reach the account
  // through it any more, and the account is destroyed while game data and services still exist.
  // The driver and the screens are members and outlast all of this.
  ~Program() {
    Session::SetCurrent(nullptr);
    player->account = nullptr;
    GameData::SetCurrent(nullptr);
    Services::DeleteAll();
  }
  void Open() {
    // The callback passes the setup on during the push, so the screen has its mission and team
    // before the step below produces its first frame.
    ScreenDirector::Director().PushScreenWithKey("MissionLaunch", [](MissionLaunchScreen& screen) {
      MissionLaunchSetup setup;
      setup.type = MissionType::StoryBattle;
      setup.mission = Definitions::Load<MissionXML>("mission_story_1_8");
      // These are the IDs {1, 1} to {1, 5}, which the constructor gave to the first five heroes.
      for (std::uint64_t i = 0; i < 5; ++i) setup.initialIDs.push_back({1, i + 1});
      screen.Initialize(std::move(setup));
    });
    driver.Step();
  }

  void OpenRaid() {
    ScreenDirector::Director().PushScreenWithKey(
        "CorvaneRaidMissionLaunch",
        [](MissionLaunchCorvaneRaidScreenController& screen) { screen.Initialize(ExampleHunt()); });
    driver.Step();
  }

  void OpenFusion() {
    ScreenDirector::Director().PushScreenWithKey("Fusion");
    driver.Step();
  }

  void OpenBarracks() {
    ScreenDirector::Director().PushScreenWithKey("Barracks");
    driver.Step();
  }

  void OpenEquipment() {
    ScreenDirector::Director().PushScreenWithKey("Equipment");
    driver.Step();
  }

  // Declared first, so it is ready before the screens and the constructor body, which steps it,
  // and it is destroyed last.
  engine::Driver driver{{.offScreen = true, .size = {160, 90}}};  // drawing is the graphics card's work
  const Screens screens{"StyleSheet"};
  const std::shared_ptr<Player> player = std::make_shared<Player>();
};

// Returns the first scrolling list below the current screen, whatever it contains; on the
// equipment screen it need not be heroes. The screen must have such a list, because the result is
// dereferenced without a check. Each call searches again, so it follows a change of screen.
ScrollViewContentController& Heroes() {
  return *ScreenDirector::Director().CurrentScreen()->Object().GetInChildren<ScrollViewContentController>();
}

// The member function that is passed in pushes its screen and takes one step, and only this is
// timed. The cells are counted before the screen is popped, because Heroes() looks at the current
// screen. The counter shows the number from the last pass.
void Open(benchmark::State& state, void (Program::*open)()) {
  Program program;
  std::size_t cells = 0;
  for (auto _ : state) {
    (program.*open)();
    state.PauseTiming();
    cells = Heroes().GetCells().size();
    ScreenDirector::Director().PopScreen();
    program.driver.Step();
    state.ResumeTiming();
  }
  state.counters["cells"] = static_cast<double>(cells);
}
// The second argument becomes part of the reported name, as in "Open/Launch".
BENCHMARK_CAPTURE(Open, Launch, &Program::Open)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Open, Raid, &Program::OpenRaid)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Open, Fusion, &Program::OpenFusion)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Open, Barracks, &Program::OpenBarracks)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Open, Equipment, &Program::OpenEquipment)->Unit(benchmark::kMillisecond);

/// Happens after each change of an item: sorts 1,000 pieces and fills the visible cells.
void RefreshEquipment(benchmark::State& state) {
  Program program;
  program.OpenEquipment();
  // Lets the opening finish, so that the timed loop contains only the refresh.
  program.driver.RunFor(1);
  for (auto _ : state) {
    EventManager::Fire(RefreshEquipmentScreenEvent());
    program.driver.Step();
  }
}
BENCHMARK(RefreshEquipment)->Unit(benchmark::kMillisecond);

void TapOnHero(benchmark::State& state) {
  Program program;
  program.Open();
  program.driver.RunFor(1);
  for (auto _ : state) {
    // Looks the list up in each pass, so the tap goes to whichever cell is at the front at that
    // moment.
    Heroes().GetCells().front()->OnContentCellSelected();
    program.driver.Step();
  }
}
BENCHMARK(TapOnHero)->Unit(benchmark::kMillisecond);

/// Fills a whole team for a bounty and empties it again.
void FillRaidTeam(benchmark::State& state) {
  Program program;
  program.OpenRaid();
  program.driver.RunFor(1);
  engine::SceneObject& screen = ScreenDirector::Director().CurrentScreen()->Object();
  // Stays valid for the loop because the screen is not closed in between.
  TeamSlots& team = *screen.GetInChildren<TeamSlots>();
  for (auto _ : state) {
    engine::Touch::ClickOn(*screen.Find("autoFill"));
    program.driver.Step();
    // Only the click and the step after it are timed. Checking the team and tapping its heroes out
    // again are not, but they are needed so that the next click has empty slots to fill.
    state.PauseTiming();
    if (team.Heroes().size() != 5) state.SkipWithError("The team is not full");
    for (const auto& hero : team.Heroes()) team.onTapped(hero);
    program.driver.Step();
    state.ResumeTiming();
  }
}
BENCHMARK(FillRaidTeam)->Unit(benchmark::kMillisecond);

/// Taps heroes one after another. Includes their details, but not their figure, which appears later.
void TapInBarracks(benchmark::State& state) {
  Program program;
  program.OpenBarracks();
  program.driver.RunFor(1);
  const auto cells = Heroes().GetCells();
  std::size_t next = 0;
  for (auto _ : state) {
    // Goes through the first 12 cells in a circle, 0 to 11 and then 0 again, so that two taps in a
    // row hit different heroes. The list must have at least 12 cells.
    cells[next++ % 12]->OnContentCellSelected();
    program.driver.Step();
  }
  // Checks afterwards that the taps had an effect; an empty name turns the result into an error.
  const auto* name = ScreenDirector::Director().CurrentScreen()->Object().Find("characterNameText");
  if (name->Get<engine::Text>()->GetText().empty()) state.SkipWithError("No hero is shown");
}
BENCHMARK(TapInBarracks)->Unit(benchmark::kMillisecond);

/// Puts a hero into a slot and removes it, while another one remains.
void TapOnMaterial(benchmark::State& state) {
  Program program;
  program.OpenFusion();
  const auto cells = Heroes().GetCells();
  // Selects the first two cells before timing, with a second after each, so that the third cell is
  // the only one that changes in the loop.
  for (const std::size_t place : {0, 1}) {
    cells[place]->OnContentCellSelected();
    program.driver.RunFor(1);
  }
  for (auto _ : state) {
    // Taps the same cell each time, so passes alternate between adding and removing, and the
    // reported time is the mean of both.
    cells[2]->OnContentCellSelected();
    program.driver.Step();
  }
}
BENCHMARK(TapOnMaterial)->Unit(benchmark::kMillisecond);

}  // namespace
