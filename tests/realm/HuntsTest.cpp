#include "realm/game/Hunts.h"

#include "gamedata/GameData.h"
#include "realm/RealmTest.h"

namespace corvane::realm {
namespace {

class HuntsTest : public RealmTest {};

TEST_F(HuntsTest, OnlyAbsentHuntersReadAboutTheFallenBossLater) {
  RawClient client = Player();
  realm.WithPlayers([](Players& players) {
    QxGuild& guild = *players.guilds.Find("Lamplighters");
    for (const char* device : {"device", "hunter", "idler"})
      players.guilds.Join(players.OfDevice(device), guild, QxGuild_Grade::member);
    const realm::Player& hunter = players.OfDevice("hunter");
    const std::string boss((*hunter.Data().corvaneRaidData.begin()).Key());
    players.scores.Add(boss + ".individual_score." + guild.guildID.ToString() + "-guild_leaderboard_corvane_raids",
                       hunter.id.ToString(), 5);
  });
  QxCorvaneRaid_CheatRequest attack;
  for (const char* code : {"near_kill_boss", "small_damage"}) {
    attack.cheatCode = code;
    client.Send(attack);
  }
  ASSERT_TRUE(client.Await<QxCorvaneRaid_OnBossKillMessage>());
  const auto untold = [&](const char* device) {
    return realm.WithPlayers([&](Players& players) { return players.OfDevice(device).Of<Hunter>().untold.size(); });
  };
  EXPECT_EQ(untold("hunter"), 1u);
  EXPECT_EQ(untold("idler"), 0u);
}

}  // namespace
}  // namespace corvane::realm
