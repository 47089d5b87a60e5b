// Screens of a large guild for a member who is logged in to a realm.
#include <benchmark/benchmark.h>

#include "ClientAndRealm.h"
#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/LeaderboardDataSource.h"
#include "features/guilds/ViewGuildLeaderboardScreenController.h"
#include "features/guilds/ViewGuildMembersScreenController.h"
#include "ui/screens/ScreenDirector.h"

namespace {

using namespace corvane;

// Starts a realm from a stored player and fills one guild up to the given number of members before
// the client logs in. The guild must already exist in that file, because the result of Find() is
// dereferenced at once.
struct Program : ClientAndRealm {
  explicit Program(int members) : ClientAndRealm(*engine::Files::Read("realm/players/experienced.json"), {160, 90}) {
    realm.WithPlayers([members](realm::Players& players) {
      QxGuild& guild = *players.guilds.Find("Lamplighters");
      // The loop ends only because Join() raises memberCount. The count also makes the device
      // names distinct: from 5 members up to 29, it adds "member5" to "member28".
      while (guild.memberCount < members)
        players.guilds.Join(players.OfDevice("member" + std::to_string(guild.memberCount)), guild,
                            QxGuild_Grade::member);
      for (const QxGuildMembership& member : guild.members)
        players.scores.Add(realm::ExperienceBoard(guild), member.playerID, 10);
    });
    AwaitLogin();
    driver.RunFor(3);
  }
};

// Times pushing the screen and the one step after it. Closing it and the half second that follows
// are not timed, so each pass starts with the screen closed.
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

/// A full leaderboard with the team of each player.
void OpenArena(benchmark::State& state) {
  Program program(149);
  program.realm.WithPlayers([](realm::Players& players) {
    // Goes through all players of the realm, not just those of the guild.
    for (const auto& [device, player] : players) player->Earn("trophy", 1);
  });
  // Opens the screen once in advance, so that the ranks can arrive before they are checked and
  // before the timed passes begin.
  ScreenDirector::Director().PushScreenWithKey("Arena");
  program.driver.RunFor(3);
  const auto board = LocalPlayer().getLeaderboardData("global_arena").top100ranks();
  // Despite the number in its name, top100ranks() has to return at least 150 entries here. After
  // SkipWithError() the timed loop in Open() does not run.
  if (board.size() < 150) state.SkipWithError("They are not all there");
  ScreenDirector::Director().PopScreen();
  Open(state, program, "Arena");
}
BENCHMARK(OpenArena)->Unit(benchmark::kMillisecond);

void ShowFiveHundredRanks(benchmark::State& state) {
  Program program(499);
  ViewGuildLeaderboardScreenController* board = nullptr;
  // The callback has to run before Until() first evaluates its condition, which dereferences
  // board.
  ScreenDirector::Director().PushScreenWithKey("GuildLeaderboards",
                                               [&](ViewGuildLeaderboardScreenController& screen) { board = &screen; });
  program.Until([&] { return board->Items().size() >= 499; });
  auto* list = board->Object().Find("scrollViewContentController")->Get<ScrollViewContentController>();
  const auto ranks = board->Items();
  if (ranks.size() < 499) state.SkipWithError("They are not all there");
  for (auto _ : state) {
    // Hands over the same ranks in each pass, so no pass waits for the realm to send them.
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
