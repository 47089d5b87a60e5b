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

TEST_F(HuntsTest, AGuildsRecordOutlivesTheFirstHuntOfAnother) {
  realm.WithPlayers([](Players& players) {
    Hunts hunts(players);
    const auto member = [&](const char* device, QxGuild& guild) -> realm::Player& {
      players.guilds.Join(players.OfDevice(device), guild, QxGuild_Grade::member);
      return players.OfDevice(device);
    };
    QxGuild& old = *players.guilds.Find("Lamplighters");
    const std::string board =
        hunts.Of(member("device", old)).bosses.front().raidId + ".time_taken.global-global_leaderboard_corvane_raids";
    players.scores.Set(board, old.guildID.ToString(), 40);
    hunts.Of(member("founder", players.guilds.Found("Newcomers")));
    const auto times = players.scores.Ranks(board, {}, true);
    EXPECT_GT(times.size(), 1u);
    EXPECT_EQ(times.front().score, 40);
  });
}

}  // namespace
}  // namespace corvane::realm
