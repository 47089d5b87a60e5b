// Screens of a large guild, as a member with a realm behind them sees them.
#include <benchmark/benchmark.h>

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/LeaderboardDataSource.h"
#include "app/Screens.h"
#include "engine/Driver.h"
#include "engine/files/Files.h"
#include "features/guilds/ViewGuildLeaderboardScreenController.h"
#include "features/guilds/ViewGuildMembersScreenController.h"
#include "realm/Realm.h"
#include "session/BuildConfig.h"
#include "ui/screens/ScreenDirector.h"

namespace {

using namespace corvane;

struct Program {
  explicit Program(int members) {
    realm.WithPlayers([members](realm::Players& players) {
      QxGuild& guild = *players.guilds.Find("Lamplighters");
      while (guild.memberCount < members)
        players.guilds.Join(players.OfDevice("member" + std::to_string(guild.memberCount)), guild,
                            QxGuild_Grade::member);
      for (const QxGuildMembership& member : guild.members)
        players.scores.Add(realm::ExperienceBoard(guild), member.playerID, 10);
    });
    Until([] { return ScreenDirector::Director().IsScreenActive("WorldMap"); });
    driver.RunFor(3);
  }
  void Until(const std::function<bool()>& done) {
    for (int i = 0; i < 1000 && !done(); ++i) {
      driver.RunFor(0.1);
      engine::OutsideWork::AwaitOne(0.05);
    }
  }

  realm::Realm realm{{.content = engine::Files::BuiltInFolder().parent_path() / "bundles",
                      .newPlayer = *engine::Files::Read("realm/players/experienced.json")}};
  engine::Driver driver{{.offScreen = true, .size = {160, 90}}};  // painting is the graphics chip's work
  const Screens screens{(BuildConfig::Set("PLATFORM_CANVAS_URL", realm.LaunchRoot()), "LoginScreen")};
};

void Open(benchmark::State& state, Program& program, const char* screen) {
  ScreenDirector& director = ScreenDirector::Director();
  for (auto _ : state) {
    director.PushScreenWithKey(screen);
    program.driver.Step();
    state.PauseTiming();
    director.PopScreen();
    program.driver.RunFor(0.5);
    state.ResumeTiming();
  }
}

void OpenThirtyMembers(benchmark::State& state) {
  Program program(29);
  Open(state, program, "GuildMembersScreen");
}
BENCHMARK(OpenThirtyMembers)->Unit(benchmark::kMillisecond);

/// As many ranks as a board has, each with its team.
void OpenArena(benchmark::State& state) {
  Program program(149);
  program.realm.WithPlayers([](realm::Players& players) {
    for (const auto& [device, player] : players) player->Earn("trophy", 1);
  });
  ScreenDirector::Director().PushScreenWithKey("Arena");
  program.driver.RunFor(3);
  const auto board = LocalPlayer().getLeaderboardData("global_arena").top100ranks();
  if (board.size() < 150) state.SkipWithError("They are not all there");
  ScreenDirector::Director().PopScreen();
  Open(state, program, "Arena");
}
BENCHMARK(OpenArena)->Unit(benchmark::kMillisecond);

void ShowFiveHundredRanks(benchmark::State& state) {
  Program program(499);
  ViewGuildLeaderboardScreenController* board = nullptr;
  ScreenDirector::Director().PushScreenWithKey("GuildLeaderboards",
                                               [&](ViewGuildLeaderboardScreenController& screen) { board = &screen; });
  program.Until([&] { return board->Items().size() >= 499; });
  auto* list = board->Object().Find("scrollViewContentController")->Get<ScrollViewContentController>();
  const auto ranks = board->Items();
  if (ranks.size() < 499) state.SkipWithError("They are not all there");
  for (auto _ : state) {
    board->ShowItems(*list, ranks);
    program.driver.Step();
  }
}
BENCHMARK(ShowFiveHundredRanks)->Unit(benchmark::kMillisecond);

void UnchangedMembers(benchmark::State& state) {
  Program program(29);
  ScreenDirector::Director().PushScreenWithKey("GuildMembersScreen");
  program.driver.RunFor(3);
  for (auto _ : state) program.driver.Step();
}
BENCHMARK(UnchangedMembers)->Unit(benchmark::kMicrosecond);

}  // namespace
