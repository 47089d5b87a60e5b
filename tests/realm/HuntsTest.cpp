#include "realm/game/Hunts.h"

#include "gamedata/GameData.h"
#include "protocol/performance.h"
#include "realm/RealmTest.h"

namespace corvane::realm {
namespace {

class HuntsTest : public RealmTest {};

TEST_F(HuntsTest, OnlyMembersWhoTookPartReadThatABossHasFallen) {
  RawClient client = Player(), idler = Player("idler");
  realm.WithPlayers([](Players& players) {
    QxGuild& guild = *players.guilds.Find("Lamplighters");
    for (const char* device : {"device", "hunter", "idler"})
      players.guilds.Join(players.OfDevice(device), guild, QxGuild_Grade::member);
    const realm::Player& hunter = players.OfDevice("hunter");
    const std::string boss((*hunter.Data().corvaneRaidData.begin()).Key());
    players.scores.Add(boss + ".individual_damage." + guild.guildID.ToString() + "-guild_leaderboard_corvane_raids",
                       hunter.id.ToString(), 5);
  });
  QxCorvaneRaid_CheatRequest attack;
  for (const char* code : {"near_kill_boss", "small_damage"}) {
    attack.cheatCode = code;
    client.Send(attack);
  }
  ASSERT_TRUE(client.Await<QxCorvaneRaid_OnBossKillMessage>());
  EXPECT_EQ(realm.WithPlayers([](Players& players) { return players.OfDevice("hunter").Of<Hunter>().untold.size(); }),
            1u)
      << "absent members read it later";
  idler.Send(QxPerformance_PingRequest());
  for (auto message = idler.Next(); !dynamic_cast<QxPerformance_PingResponse*>(message.get()); message = idler.Next()) {
    ASSERT_TRUE(message);
    EXPECT_FALSE(dynamic_cast<QxCorvaneRaid_OnBossKillMessage*>(message.get()));
  }
}

}  // namespace
}  // namespace corvane::realm
