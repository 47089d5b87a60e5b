/*
 * Carries out the longer debug actions: shifting the server's clock, starting test battles and
 * filling memory. The battles continue through callbacks: PlayMission opens the launch screen,
 * whose result goes to FightTest, while TestCoop waits for the currency check and then for the
 * server's answer. What a later step needs is therefore captured by copy. Unusable input ends in a
 * DebugManager message.
 */
#include "debug/TestLaunches.h"

#include <cstdio>
#include <cstdlib>
#include <ranges>

#include "account/ClientAccountData.h"
#include "battle/flow/MissionXML.h"
#include "battle/units/Character.h"
#include "debug/DebugManager.h"
#include "engine/Driver.h"
#include "engine/Routine.h"
#include "features/coop/CoopGame.h"
#include "features/launch/LastUsedTeamManager.h"
#include "features/launch/LaunchCurrency.h"
#include "features/worldmap/nodes/NodeBattle.h"
#include "features/worldmap/regions/CoopRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"
#include "net/ClientTime.h"
#include "protocol/debug.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

// PlayMission reads the last team under this key and FightTest stores it there, so both must use
// the same one.
constexpr const char* testTeam = "debug_test_mission";

/// Reads "2" (days), "1:30" (hours) or "-1.12:00:15" (days and time) and returns seconds.
std::optional<std::int32_t> ReadOffset(std::string_view text) {
  // The sign is removed first and applied to the total at the end, so it covers days and time
  // together: "-1.12:00:15" becomes -(86400 + 43200 + 15) = -129615.
  const bool isNegative = text.starts_with('-');
  if (isNegative) text.remove_prefix(1);
  const auto length = ParseDuration(text);
  // The limit leaves room in 32 bits: 20,000 days and 23:59:59 are 1,728,086,399 seconds, below
  // the maximum of 2,147,483,647.
  if (!length || length->Days() > 20'000) return std::nullopt;
  const auto seconds = static_cast<std::int32_t>(length->ticks / TimeSpan::TicksPerSecond);
  return isNegative ? -seconds : seconds;
}

}  // namespace

void TestLaunches::SetTimeOffset(const std::string& typed) {
  if (typed.empty()) return DebugManager::Show("Empty value", "You must enter a value to set the time offset.");
  const auto offset = ReadOffset(typed);
  if (!offset) return DebugManager::Show("Invalid value", "A number of days, or [-][days.]hours:minutes[:seconds]");
  // The parts are computed without the sign, which is printed separately. Otherwise an offset of
  // less than a day would lose it: -1800 gives "-0.00:30:00  -1800 s".
  const std::int32_t length = std::abs(*offset);
  char text[80];
  std::snprintf(text, sizeof text, "offset %s%d.%02d:%02d:%02d  %d s", *offset < 0 ? "-" : "", length / 86400,
                length / 3600 % 24, length / 60 % 60, length % 60, *offset);
  Logger::Log(text);
  QxDebug_SetTimeOffsetRequest request;
  request.offsetSeconds = *offset;
  CommsManager::Instance().Request(std::move(request), {}, [](ResponseResult, QxDebug_SetTimeOffsetResponse* response) {
    if (!response || !response->success) return DebugManager::Show("Error", "Set time offset failure");
    DebugManager::Show("Success", "Set time offset success");
    // The server's clock has just moved, so the client must fetch the time again. After a failure
    // the old time still holds and this is skipped.
    ClientTime::SyncClientTime();
  });
}

// --- battles ---

/// Starts the battle with the server's permission at this level. The account does not change.
static void FightTest(const std::string& name, std::int32_t level, const MissionLaunchScreenResult& launch) {
  // Without a confirmation nothing is sent or stored. An empty reason ends silently, any other is
  // logged and shown.
  if (!launch.confirmed) {
    if (launch.confirmFailReasonStr.empty()) return;
    Logger::Error("DebugManager got a failed mission launch:" + launch.confirmFailReasonStr);
    return DebugManager::Show("error", launch.confirmFailReasonStr);
  }
  // Stored before the battle begins, so that the next PlayMission can start with these heroes
  // whatever the server answers.
  LastUsedTeamManager::SetLastUsedTeam(testTeam, launch.selectedHeroIDs, true);
  QxDebug_PlayDebugMissionRequest request;
  request.missionXMLname = name;
  request.characterIDs = launch.selectedHeroIDs;
  NodeBattle{
      .launch = launch, .missionType = MissionType::TestBattle, .description = "Debug mission", .nodeLevel = level}
      .Begin(std::move(request));
}

void TestLaunches::PlayMission(const std::string& typed) {
  if (typed.empty())
    return DebugManager::Show("Invalid XML name",
                              "Please enter a valid XML file name (without the .xml) in the argument field.");
  const auto pieces = Split(typed, ' ');
  // A missing level means 1, but a level that is no number leaves the optional empty and is
  // refused: "mission_story_1_3" is played at level 1, "mission_story_1_3 x" shows the error.
  const auto level = pieces.size() > 1 ? ParseInteger<std::int32_t>(pieces[1]) : std::optional(1);
  if (!level)
    return DebugManager::Show("Error",
                              "Invalid mission syntax.  Please use [valid XML file name] [missionlevel] "
                              "(optional)[loadingScreenID]");
  const std::string name(pieces[0]);
  MissionLaunchSetup setup;
  setup.context = BusyContext::RiftExploreMission;
  // Loaded before the screen opens, so that an unknown name is reported here and not after a team
  // was chosen.
  setup.mission = Definitions::Load<MissionXML>(name);
  if (!setup.mission) return DebugManager::Show("Error", "There is no mission '" + name + "'.");
  setup.nodeLevel = *level;
  setup.initialIDs = LastUsedTeamManager::GetLastUsedTeam(testTeam, false);
  // The callback can run after this method has returned, so it keeps its own copies of name and
  // level.
  setup.onResult = [name, level = *level](const MissionLaunchScreenResult& launch) { FightTest(name, level, launch); };
  ScreenDirector::Director().PushScreenWithKey("MissionLaunch",
                                               [setup](MissionLaunchScreen& screen) { screen.Initialize(setup); });
}

void TestLaunches::TestCoop(const std::string& typed) {
  if (!CoopRegion::CheckForStoryUnlock(true) || CoopGame::CheckForReplay()) return;
  const std::int32_t cost = GameData::Current().gameDefs.GetOr("coop_dungeon_energy_cost", 0);
  // The cost is 0 if the game definitions have no entry for it. Everything else happens in the
  // callback, so the region and floor are looked up only once the currency check lets the launch
  // go on.
  CheckCurrencyAndGo("coop_dungeon_energy", cost, [typed] {
    const auto& regions = LocalPlayer().Get<WorldMap>().GetCoopRegions();
    if (regions.empty()) return DebugManager::Show("Failure", "no active region");
    const CoopRegion& region = *regions.front();
    // Only the text before the first space counts. Without a space, find returns npos and substr
    // keeps the whole text. Floors are typed from 1 but indexed from 0, so "3" asks for index 2,
    // and unreadable text counts as 0 and asks for index -1.
    const auto floor = ParseInteger<std::int32_t>(typed.substr(0, typed.find(' ')));
    const auto node = region.GetNodeDataAtIndex(floor.value_or(0) - 1);
    if (!node)
      return DebugManager::Show("Invalid Input",
                                "Enter a floor level to test, between 1 and " + std::to_string(region.GetNodeCount()));
    const auto room = CoopGame::RoomFor(region, *node);
    CoopLaunchScreenResult launch;
    launch.leaderKey = LocalPlayer().KesplayerGukey();
    launch.metaData = JsonObject::Parse(room.metaData);
    auto heroes = LocalPlayer().getAllHeroes();
    // Strongest first, so that the loop below picks the best eight. Heroes of equal power keep
    // their order, and an account with fewer heroes simply sends them all.
    std::ranges::stable_sort(heroes, std::greater(), [](const auto& hero) { return hero->GetPowerScore(); });
    constexpr std::size_t most = 8;
    for (const auto& hero : heroes | std::views::take(most)) launch.selectedHeroIDs.push_back(hero->uniqueID);
    CommsManager::Instance().Request(room, {}, [launch](ResponseResult, const auto* response) {
      if (!response) return DebugManager::Show("Error", "Something went wrong");
      if (response->success) CoopGame::BeginBattle(launch);
    });
  });
}

// --- memory ---

static engine::Routine CauseMemoryCrashOverTime() {
  constexpr std::size_t blockSize = 500'000, mostBlocks = 2000;  // 1 GB
  bool isWarned = false;
  // The callback refers to isWarned, which lives in the routine's frame and so survives each
  // co_await. Because warning is declared after it, warning is also destroyed before it.
  const auto warning = engine::Driver::Current().OnLowMemory([&] { isWarned = true; });
  std::vector<std::vector<char>> ballast;
  while (!isWarned && ballast.size() < mostBlocks) {
    // Filling the block with zeros writes to its memory, so the system has to provide it and not
    // just reserve addresses. One block per frame keeps the program running, so that the warning
    // can arrive between two blocks.
    ballast.emplace_back(blockSize, '\0');
    co_await engine::NextFrame();
  }
  // The blocks are still held here and are freed when the routine ends. 120 blocks, for example,
  // are logged as 60 MB.
  Logger::Log((isWarned ? "The device reported low memory at " : "The device reported no low memory up to ") +
              std::to_string(ballast.size() * blockSize / 1'000'000) + " MB");
}

void TestLaunches::CauseMemoryCrash(const std::string&) {
  engine::Run(CauseMemoryCrashOverTime());
  DebugManager::Show("Allocating...", "More and more memory is taken now, until the device complains or 1 GB is full.");
}

}  // namespace corvane
