// Opens the quest log with 300 quests, including the first frame.
#include <benchmark/benchmark.h>

#include <optional>

#include "app/Screens.h"
#include "assets/Assets.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/Driver.h"
#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "features/festivals/FestivalManager.h"
#include "features/quests/QuestDialogController.h"
#include "features/quests/QuestManager.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "gamedata/GameDatabase.h"
#include "support/TestPlayer.h"
#include "ui/screens/ScreenDirector.h"

namespace {

using namespace corvane;

// Sets both how many quests are created and how many rows the log must show in the end.
constexpr int quests = 300;

// Creates a player whose quests exist twice under the same keys: as definitions in a database file
// and as active instances in the login data.
struct Program {
  Program() {
    Logger::SetLocalSink(nullptr);
    std::string rows =
        "questKey,isLive,questType,questObjective,questArgument,questQuantity,rewardItem1,rewardAmt1,rowNumber";
    LoginAccountData login;
    auto& status = login.quests.emplace();
    for (int i = 0; i < quests; ++i) {
      const std::string key = "quest_" + std::to_string(i);
      // The values follow the order of the header above. Quest 7 becomes
      // "quest_7,true,achievement,NodeDefeat,all,100,soft_currency,500,7".
      rows += "\n" + key + ",true,achievement,NodeDefeat,all,100,soft_currency,500," + std::to_string(i);
      QxQuest_QuestInstance& quest = status.activeInstances.emplace_back();
      quest.questKey = key;
      // Runs from 0 to 99 and so stays below the 100 in the questQuantity column.
      quest.questStatus = std::to_string(i % 100);
    }
    const Table table("quests", rows, Table::Cells::Plain);
    // The file has to be written before the game data opens it below.
    engine::Files::Write(folder.Path() / "game.db", GameDatabase::Make({}, {&table, 1}), engine::Files::Flush::No);
    auto data = std::make_shared<GameData>([](std::string_view name) { return Assets::Read("gamedata", name); });
    // Puts the generated database in place before the data becomes current and before the player
    // with its managers is created.
    data->database = std::make_shared<GameDatabase>(folder.Path() / "game.db");
    GameData::SetCurrent(std::move(data));
    Services::Set(std::make_shared<SpriteLoaderManager>());
    const FeatureManager::Maker features[] = {FeatureManager::Make<QuestManager>,
                                              FeatureManager::Make<FestivalManager>};
    player.emplace(std::move(login), features);
    driver.RunFor(1);
  }
  ~Program() {
    player.reset();
    GameData::SetCurrent(nullptr);
    Services::DeleteAll();
  }

  // Declared first and therefore deleted last, after everything that might use the file in it.
  const engine::TemporaryFolder folder;
  engine::Driver driver{{.offScreen = true, .size = {160, 90}}};  // drawing is the graphics card's work
  const Screens screens{"StyleSheet"};
  // Optional, because the player can only be created after game data and services, and the
  // destructor has to remove it before them.
  std::optional<TestPlayer> player;
};

void OpenQuestLog(benchmark::State& state) {
  Program program;
  ScreenDirector& director = ScreenDirector::Director();
  int rows = 0;
  for (auto _ : state) {
    director.PushDialogWithKey("Quests", [&](QuestDialogController& log) {
      // Must be the questType of the generated rows, and must be set before the rows are counted.
      log.SetInitialTab("achievement");
      rows = log.NumberOfCellsInTable();
    });
    program.driver.Step();
    state.PauseTiming();
    director.PopDialog();
    program.driver.Step();
    state.ResumeTiming();
  }
  // Any number other than 300 makes the result an error, so a log that shows only some of the
  // quests is not reported as fast.
  if (rows != quests) state.SkipWithError("They are not all there");
}
BENCHMARK(OpenQuestLog)->Unit(benchmark::kMillisecond);

}  // namespace
