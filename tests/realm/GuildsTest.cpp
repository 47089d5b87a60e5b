#include "protocol/account.h"
#include "protocol/debug.h"
#include "protocol/friends.h"
#include "protocol/guild.h"
#include "protocol/store.h"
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

TEST_F(GuildsTest, NeedAFreeName) {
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

TEST_F(GuildsTest, LeadersCanOnlyLeaveAsTheLastMember) {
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

TEST_F(GuildsTest, CanBeFoundedAfterInhabitantsWereDismissed) {
  RawClient client = Player();
  realm.WithPlayers([](Players& players) { players.OfDevice("device").Earn("soft_currency", 100000); });
  ASSERT_EQ(Found(client, "Tin Kettles"), "founded");
  QxGuild_GetGuildRequestsRequest who;
  QxGuild_ManageGuildRequestsRequest accept;
  accept.accept = true;
  const auto asking = client.Ask<QxGuild_GetGuildRequestsResponse>(who)->requests;
  for (const QxGuildRequest& request : asking) accept.playerIDs.push_back(request.playerID);
  ASSERT_TRUE(client.Ask(accept)->success);
  QxGuild_RemoveGuildMembersRequest dismiss;
  dismiss.playerIDs = accept.playerIDs;
  dismiss.playerIDs.push_back(
      realm.WithPlayers([](Players& players) { return players.OfDevice("device").id.ToString(); }));
  ASSERT_TRUE(client.Ask(dismiss)->success);
  EXPECT_EQ(Found(client, "Copper Kettles"), "founded");
}

TEST_F(GuildsTest, InhabitantsGuildsUseThePlayersLanguage) {
  RawClient client = Player();
  QxGuild_FindGuildRequest find;
  find.name = "boats";
  const std::string english = "Small crews, far shores.", german = "Kleine Mannschaft, ferne Ufer.";
  EXPECT_EQ(client.Ask<QxGuild_FindGuildResponse>(find)->guilds.at(0).motto, english);
  QxFriends_EnableFriendSearchRequest hello;  // the only request after the login that contains the game's language
  hello.locale = "de";
  client.Send(hello);
  EXPECT_TRUE(client.Await<QxGuild_GuildMembershipChangedMessage>()) << "the client must load its guild again";
  EXPECT_EQ(client.Ask<QxGuild_FindGuildResponse>(find)->guilds.at(0).motto, german);
  client = Player();
  EXPECT_EQ(client.Ask<QxGuild_FindGuildResponse>(find)->guilds.at(0).motto, german) << "after the next login";

  // An officer sends back all texts, including translated ones.
  realm.WithPlayers([](Players& players) {
    players.guilds.Join(players.OfDevice("device"), *players.guilds.Find("Paper Boats"), QxGuild_Grade::officer);
  });
  QxGuild_UpdateGuildRequest save;
  save.motto = german;
  save.announcement = "Moin!";
  ASSERT_TRUE(client.Ask(save)->success);
  const QxGuild saved = realm.WithPlayers([](Players& players) { return *players.guilds.Find("Paper Boats"); });
  EXPECT_EQ(saved.motto + ' ' + saved.announcement, english + " Moin!");
}

TEST_F(GuildsTest, OfficersChangeTheMottoAndLeadersTheName) {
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
  EXPECT_FALSE(change("Paper Boats", "Mine")) << "another guild has this name";
  EXPECT_TRUE(change("LAMPLIGHTERS", "Mine"));
  EXPECT_EQ(guild().name, "LAMPLIGHTERS");
}

TEST_F(GuildsTest, OfficersManageOnlyLowerGrades) {
  RawClient client = Player();
  const auto join = [&](QxGuild_Grade grade) {
    realm.WithPlayers([&](Players& players) {
      players.guilds.Join(players.OfDevice("device"), *players.guilds.Find("Lamplighters"), grade);
    });
  };
  const auto idOf = [&](std::size_t inhabitant) {
    return realm.WithPlayers([&](Players& players) { return players.Inhabitants()[inhabitant]->id.ToString(); });
  };
  const std::string leader = idOf(0), officer = idOf(1), member = idOf(2), stranger = idOf(5);
  const auto regrade = [&](const std::string& grade) {
    QxGuild_ManageGuildMembersGradeRequest ask;
    for (const std::string& id : {leader, officer, member, stranger}) {
      QxGuildGradeChange& change = ask.changes.emplace_back();
      change.playerID = id;
      change.grade = grade;
    }
    return client.Ask<QxGuild_ManageGuildMembersGradeResponse>(ask)->changesAllowed.size();
  };
  const auto remove = [&](const std::string& id) {
    QxGuild_RemoveGuildMembersRequest ask;
    ask.playerIDs = {id};
    return client.Ask(ask)->success;
  };
  join(QxGuild_Grade::member);
  EXPECT_EQ(regrade("pledge"), 0u);
  EXPECT_FALSE(remove(member));
  join(QxGuild_Grade::officer);
  EXPECT_EQ(regrade("pledge"), 1u);
  EXPECT_EQ(regrade("officer"), 0u);
  EXPECT_FALSE(remove(officer));
  EXPECT_FALSE(remove(stranger));
  EXPECT_TRUE(remove(member));
}

TEST_F(GuildsTest, LevelsLetMembersAscendFurtherAndBuyMore) {
  RawClient client = Player();
  const auto ascensions = [&] {
    return realm.WithPlayers(
        [](Players& players) { return players.OfDevice("device").Perk(QxAccount_PerkType::MaxAscensionLevel); });
  };
  const auto sellsChest = [&] {
    QxStore_AvailableOffersRequest ask;
    const auto offers = client.Ask<QxStore_AvailableOffersResponse>(ask)->offers;
    const bool isShown = std::ranges::count(offers, "guild_artifact_core", &QxStore_OfferItem::offerID) > 0;
    QxStore_PurchaseOfferRequest buy;
    buy.offerID = "guild_artifact_core";
    EXPECT_EQ(client.Ask(buy)->failReasonStr,
              isShown ? "store_insufficient_currency" : "store_purchase_offer_notavailable");
    return isShown;
  };
  EXPECT_EQ(ascensions(), 0);
  realm.WithPlayers([](Players& players) {
    players.guilds.Join(players.OfDevice("device"), players.guilds.Found("Tin Kettles"), QxGuild_Grade::owner);
  });
  const auto raiseTo = [&](std::int32_t level) {
    QxDebug_SetGuildLevelMessage raise;
    raise.level = level;
    client.Send(raise);
  };
  for (const std::int32_t level : {1, 5, 6}) {
    raiseTo(level);
    EXPECT_EQ(sellsChest(), level == 6) << level;
    EXPECT_EQ(ascensions(), level);
  }
  raiseTo(30);
  QxStore_AvailableOffersRequest next;
  client.Ask(next);  // answered after the level was set
  EXPECT_EQ(ascensions(), 20);
  realm.WithPlayers([](Players& players) { players.guilds.Leave(players.OfDevice("device")); });
  EXPECT_EQ(ascensions(), 0);
  EXPECT_FALSE(sellsChest());
}

TEST_F(GuildsTest, AcceptApplicantsWhileThereIsRoom) {
  RawClient client = Player();
  realm.WithPlayers([](Players& players) { players.OfDevice("device").Earn("soft_currency", 100000); });
  ASSERT_EQ(Found(client, "Tin Kettles"), "founded");
  QxGuild_GetGuildRequestsRequest who;
  const auto asking = client.Ask<QxGuild_GetGuildRequestsResponse>(who)->requests;
  ASSERT_EQ(asking.size(), 2u);
  realm.WithPlayers([](Players& players) { players.guilds.Find("Tin Kettles")->maxMembers = 2; });
  QxGuild_ManageGuildRequestsRequest accept;
  accept.accept = true;
  accept.playerIDs = {asking[1].playerID, asking[1].playerID, asking[0].playerID};
  EXPECT_EQ(client.Ask<QxGuild_ManageGuildRequestsResponse>(accept)->playerIDsAffected,
            std::vector{asking[1].playerID});
  EXPECT_EQ(client.Ask<QxGuild_ManageGuildRequestsResponse>(accept)->failReasonStr, "guildFull");

  QxGuild_UpdateGuildRequest handOver;
  handOver.owner = asking[0].playerID;
  EXPECT_FALSE(client.Ask(handOver)->success) << "only members can become leader";
  handOver.owner = asking[1].playerID;
  EXPECT_TRUE(client.Ask(handOver)->success);
  EXPECT_FALSE(client.Ask(handOver)->success) << "the guild has another leader now";
}

}  // namespace
}  // namespace corvane::realm
