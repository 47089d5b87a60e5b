#include "realm/game/GuildWars.h"

#include "realm/RealmTest.h"

namespace corvane::realm {
namespace {

using GuildWarsTest = RealmTest;

TEST_F(GuildWarsTest, RivalsLandEvenIfThePlayerHasLeftTheGuild) {
  const auto flights = [this] {
    return realm.WithPlayers([](Players& players) {
      return std::get<std::shared_ptr<GuildWars<SecondWar>>>(players.wars)->All().front().deployingAirships;
    });
  };
  const auto goOn = [this] {
    Clock::Skip(TimeSpan::FromSeconds(30));
    for (int i = 0; i < 2; ++i) realm.WithPlayers([](Players&) {});  // the second call waits for the timers
  };
  realm.WithPlayers([](Players& players) {
    realm::Player& player = players.OfDevice("device");
    players.guilds.Join(player, *players.guilds.Find("Lamplighters"), QxGuild_Grade::member);
    std::get<std::shared_ptr<GuildWars<SecondWar>>>(players.wars)->Of(player);
  });
  for (int i = 0; i < 60 && flights().empty(); ++i) goOn();
  ASSERT_FALSE(flights().empty());
  const QxGukey airship = flights().front().airshipID;
  realm.WithPlayers([](Players& players) { players.guilds.Leave(players.OfDevice("device")); });
  for (int i = 0; i < 7; ++i) goOn();
  EXPECT_EQ(std::ranges::count(flights(), airship, &QxGuildWar2_DeployingAirshipTask::airshipID), 0);
}

}  // namespace
}  // namespace corvane::realm
