#include "protocol/guild.h"
#include "realm/RealmTest.h"

namespace corvane::realm {
namespace {

class GuildsTest : public RealmTest {
 protected:
  std::string Found(RawClient& client, const std::string& name, const std::string& motto = "") {
    QxGuild_CreateGuildRequest found;
    found.name = name;
    found.motto = motto;
    const auto answer = client.Ask(found);
    return answer->success ? "founded" : answer->failReasonStr;
  }
  QxGukey OwnGuild() {
    return realm.WithPlayers([](Players& players) { return players.OfDevice("device").guild; });
  }
};

TEST_F(GuildsTest, AreFoundedUnderANameThatNobodyHas) {
  RawClient client = Player();
  realm.WithPlayers([](Players& players) { players.OfDevice("device").Earn("soft_currency", 100000); });
  std::string umlauts;
  for (int i = 0; i < 30; ++i) umlauts += "ö";  // two bytes each, but thirty letters
  EXPECT_EQ(Found(client, ""), "nameUnavailable");
  EXPECT_EQ(Found(client, "LAMPLIGHTERS"), "nameUnavailable");
  EXPECT_EQ(Found(client, umlauts + "ö"), "nameUnavailable");
  EXPECT_EQ(Found(client, "Tin Kettles", std::string(51, 'm')), "mottoUnavailable");
  EXPECT_EQ(Found(client, umlauts), "founded");
  EXPECT_EQ(Found(client, "Tin Kettles"), "alreadyMember");
}

TEST_F(GuildsTest, AreNeverWithoutALeaderAndEndWithTheLastMember) {
  RawClient client = Player();
  realm.WithPlayers([](Players& players) { players.OfDevice("device").Earn("soft_currency", 100000); });
  ASSERT_EQ(Found(client, "Tin Kettles"), "founded");
  const QxGukey guild = OwnGuild();
  realm.WithPlayers([&](Players& players) {
    players.guilds.Join(*players.Inhabitants().back(), *players.guilds.Find(guild), QxGuild_Grade::member);
  });
  QxGuild_RemoveGuildMembersRequest leave;
  leave.playerIDs = {realm.WithPlayers([](Players& players) { return players.OfDevice("device").id.ToString(); })};
  EXPECT_FALSE(client.Ask(leave)->success);
  EXPECT_EQ(OwnGuild(), guild);

  realm.WithPlayers([](Players& players) { players.guilds.Leave(*players.Inhabitants().back()); });
  EXPECT_TRUE(client.Ask(leave)->success);
  EXPECT_TRUE(OwnGuild().IsEmpty());
  EXPECT_FALSE(realm.WithPlayers([&](Players& players) { return players.guilds.Find(guild) != nullptr; }));
  ASSERT_EQ(Found(client, "Tin Kettles"), "founded") << "the name is free again";
  EXPECT_NE(OwnGuild(), guild);
}

TEST_F(GuildsTest, AreChangedByThoseWhoMay) {
  RawClient client = Player();
  const auto join = [&](QxGuild_Grade grade) {
    realm.WithPlayers([&](Players& players) {
      players.guilds.Join(players.OfDevice("device"), *players.guilds.Find("Lamplighters"), grade);
    });
  };
  const auto change = [&](const std::string& name, const std::string& motto) {
    QxGuild_UpdateGuildRequest ask;
    ask.name = name;
    ask.motto = motto;
    return client.Ask(ask)->success;
  };
  const auto guild = [&] {
    return realm.WithPlayers([&](Players& players) { return *players.guilds.Find(players.OfDevice("device").guild); });
  };
  join(QxGuild_Grade::member);
  EXPECT_FALSE(change("", "Mine"));
  join(QxGuild_Grade::officer);
  EXPECT_TRUE(change("", "Ours"));
  EXPECT_FALSE(change("Tin Kettles", "Mine"));
  EXPECT_EQ(guild().motto, "Ours");
  join(QxGuild_Grade::owner);
  realm.WithPlayers([](Players& players) { players.OfDevice("device").Earn("soft_currency", 100000); });
  EXPECT_FALSE(change("Paper Boats", "Mine")) << "which is another's";
  EXPECT_TRUE(change("LAMPLIGHTERS", "Mine"));
  EXPECT_EQ(guild().name, "LAMPLIGHTERS");
}

}  // namespace
}  // namespace corvane::realm
