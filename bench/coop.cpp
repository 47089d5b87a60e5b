// Co-op dungeons of a player with many heroes who is logged in to a realm. Measures all work of a step except drawing.
#include <benchmark/benchmark.h>

#include "ClientAndRealm.h"
#include "account/ClientAccountData.h"
#include "battle/flow/MissionManager.h"
#include "battle/flow/MissionXML.h"
#include "battle/units/Character.h"
#include "features/coop/MissionLaunch2VBossScreenController.h"
#include "features/worldmap/regions/CoopRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Logger.h"
#include "gamedata/Definitions.h"
#include "net/CommsManager.h"
#include "protocol/hero.h"
#include "protocol/multiplayer.h"
#include "ui/screens/ScreenDirector.h"

namespace {

using namespace corvane;

// The total, including the five strong heroes that `Player()` lists by name.
constexpr int heroes = 310;

struct Game : ClientAndRealm {
  // `Player()` is static and can therefore supply the argument for the base before this object
  // exists.
  Game() : ClientAndRealm(Player(), {160, 90}) {
    Logger::SetLocalSink(nullptr);
    AwaitLogin();
    driver.RunFor(2);
    region = LocalPlayer().Get<WorldMap>().GetCoopRegions().at(0);
    const auto& floor = *region->GetNodeDataAtIndex(0);
    room.leaderGukey = LocalPlayer().KesplayerGukey();
    room.missionXML = floor.missionFileName;
    room.metaData = JsonObject{{"regionKey", region->regionKey}, {"nodeKey", floor.nodeKey}}.ToJson();
    // The first team belongs to the leader and has no heroes yet. The second belongs to a mate
    // from the realm and has all of the mate's heroes; `ComputeRaid` relies on this order. The
    // team is returned by value, so no reference to the realm's players leaves the callback.
    room.teams = {TeamOf(room.leaderGukey), realm.WithPlayers([](realm::Players& players) {
                    const realm::Player& mate = *players.Inhabitants()[0];
                    QxMultiplayer_Team team;
                    team.ownerGukey = mate.id;
                    for (const auto& hero : mate.heroes) team.heroes.push_back(mate.Shown(hero));
                    return team;
                  })};
  }
  static QxMultiplayer_Team TeamOf(const QxGukey& owner) {
    QxMultiplayer_Team team;
    team.ownerGukey = owner;
    return team;
  }
  static std::string Player() {
    std::string player = R"({"guild": {"name": "Lamplighters"}, "dungeons": [{"key": "coop_dungeon_1", "floors": 5}],
      "heroes": [{"key": "knight_fire", "stars": 5, "level": 50}, {"key": "pistoleer_fire", "stars": 5, "level": 50},
                 {"key": "mossback_nature", "stars": 5, "level": 50}, {"key": "reedbow_nature", "stars": 5, "level": 50},
                 {"key": "lampwright_water", "stars": 5, "level": 50})";
    // The text above leaves the list of heroes open. This loop starts at 5 because five are
    // already in it, adds 305 weak ones, and the return closes the list and the object.
    for (int i = 5; i < heroes; ++i) player += R"(, {"key": "reedbow_nature", "stars": 5, "level": 1})";
    return player + "]}";
  }
  void OpenLobby() {
    const auto mission = Definitions::Load<MissionXML>(room.missionXML);
    // The callback captures `mission` by reference. It may run during the push or the following
    // step, but not after this method has returned.
    ScreenDirector::Director().PushScreenWithKey(
        "MissionLaunchCoop2VBoss",
        [&](MissionLaunch2VBossScreenController& lobby) { lobby.Enter(room, mission, [](bool, const auto&) {}); });
    // This step is part of what `OpenLobby` measures, together with loading the mission and
    // pushing the screen.
    driver.Step();
  }

  std::shared_ptr<CoopRegion> region;
  QxMultiplayer_State room;
};

void OpenLobby(benchmark::State& state) {
  Game game;
  for (auto _ : state) {
    game.OpenLobby();
    state.PauseTiming();
    // Lets the opening finish before the screen is removed, and then the removal as well, so that
    // the next iteration starts from a quiet state. None of this is timed.
    game.driver.RunFor(1);
    ScreenDirector::Director().PopScreen();
    game.driver.RunFor(1);
    state.ResumeTiming();
  }
}
BENCHMARK(OpenLobby)->Unit(benchmark::kMillisecond);

/// The server sends this every few seconds, usually without changes.
void RoomStateThatChangesNothing(benchmark::State& state) {
  Game game;
  game.OpenLobby();
  game.driver.RunFor(2);
  QxMultiplayer_StateMessage message;
  // This is the same state with which the lobby was entered, so there is nothing new in it.
  message.state = game.room;
  for (auto _ : state) CommsManager::Instance().ReceiveForwardedServerMessage(message);
  // Without an open lobby the loop would have measured messages that no screen handles, so the
  // result is rejected.
  if (!ScreenDirector::Director().IsScreenActive("MissionLaunchCoop2VBoss")) state.SkipWithError("The lobby is closed");
}
BENCHMARK(RoomStateThatChangesNothing)->Unit(benchmark::kMicrosecond);

/// Three runs over all floors.
void ComputeRaid(benchmark::State& state) {
  Game game;
  for (auto _ : state)
    for (int run = 0; run < 3; ++run)
      for (const auto& floor : game.region->NodesData()) {
        // The parameters are built anew for each floor, so the time includes loading the mission
        // text. The mate's team takes part, and the player adds the first five heroes of the
        // account.
        MissionParams params{
            .teams = {game.room.teams[1]}, .regionID = game.region->regionID, .nodeKey = floor->nodeKey};
        params.missionFilename = floor->missionFileName;
        params.missionXMLString = std::string(Definitions::LoadString(floor->missionFileName).Text());
        params.missionType = MissionType::Coop2VBoss;
        // `at()` throws if the account has fewer than five heroes.
        for (std::size_t i = 0; i < 5; ++i) params.characterIDs.push_back(LocalPlayer().getAllHeroes().at(i)->uniqueID);
        bool isOver = false;
        SimulationOptions options;
        // The callback writes to a local variable. The loop below does not leave the scope before
        // the callback has run, which keeps the reference valid.
        options.resultCallback = [&](const auto&) { isOver = true; };
        Services::Get<MissionManager>().SimulateCombat(params, std::move(options));
        while (!isOver) game.driver.Step();
      }
}
BENCHMARK(ComputeRaid)->Unit(benchmark::kMillisecond);

}  // namespace
