#include "account/PlayerGuild.h"
#include "features/festivals/EventActions.h"
#include "journeys/GuildJourney.h"
#include "net/CommsManager.h"
#include "protocol/friends.h"
#include "realm/RealmTest.h"
#include "realm/answers/GuildMembers.h"

namespace corvane {
namespace {

/// Tests that open screens show the actions of another player at once.
struct TwoPlayersJourney : GuildJourney {
  bool Reads(const std::string& wanted) {
    bool found = false;
    game.Front().ForEachInChildren<engine::Text>([&](engine::Text& text) {
      found |= text.Object().ActiveInTree() && text.GetText().find(wanted) != std::string::npos;
    });
    return found;
  }
  bool ComesToRead(const std::string& wanted) {
    return game.Until([&] { return Reads(wanted); });
  }
  bool NoLongerReads(const std::string& unwanted) {
    return game.Until([&] { return !Reads(unwanted); });
  }
  void Rename(const std::string& name) {
    QxAccount_UpdateAccountNameRequest rename;
    rename.newAccountName = name;
    ASSERT_EQ(other.Ask<QxAccount_UpdateAccountNameResponse>(rename)->accountName, name);
  }

  realm::RawClient other = realm::PlayerAt(realm, "other");
  const QxGukey otherID = realm.WithPlayers([](realm::Players& players) { return players.OfDevice("other").id; });
};

TEST_F(TwoPlayersJourney, AFriendsChangesShowAtOnce) {
  Rename("Marigold");
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  PerformAction("friends");
  ASSERT_TRUE(game.SeesScreen("Friends")) << log.Text();
  ASSERT_TRUE(game.Tap("requestsTab"));
  QxFriends_CreateInvitationRequest invite;
  const QxGukey own = invite.friendAccountGukey = LocalPlayer().KesplayerGukey();
  realm.HangUp();  // the request arrives before the player is connected again
  other = realm::PlayerAt(realm, "other");
  ASSERT_TRUE(other.Ask(invite)->success);
  EXPECT_TRUE(ComesToRead("Marigold")) << log.Text();

  QxFriends_AcceptInvitationRequest accept;
  accept.friendAccountGukey = otherID;
  CommsManager::Instance().Request(std::move(accept), {}, [](ResponseResult, auto*) {});
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("friendsTab")) << log.Text();
  ASSERT_TRUE(ComesToRead("Marigold")) << log.Text();
  realm.WithPlayers([](realm::Players& players) { players.OfDevice("other").Earn("hard_currency", 10000); });
  Rename("Tansy");
  EXPECT_TRUE(ComesToRead("Tansy")) << log.Text();
  QxFriends_DeleteFriendshipRequest part;
  part.friendAccountGukey = own;
  ASSERT_TRUE(other.Ask(part)->success);
  EXPECT_TRUE(NoLongerReads("Tansy")) << log.Text();
}

TEST_F(TwoPlayersJourney, AGuildMembersChangesShowAtOnce) {
  Rename("Marigold");
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  const std::string guildID = realm.WithPlayers([](realm::Players& players) {
    QxGuild& guild = *players.guilds.Find("Lamplighters");
    players.guilds.Join(*players.Find(LocalPlayer().KesplayerGukey()), guild, QxGuild_Grade::owner);
    guild.open = true;
    return guild.guildID.ToString();
  });
  LocalPlayer().Get<AccountGuild>().reloadGuildInformation();
  game.driver.RunFor(1);
  ScreenDirector::Director().PushScreenWithKey("GuildMembersScreen");
  ASSERT_TRUE(game.SeesScreen("GuildMembersScreen")) << log.Text();
  ASSERT_FALSE(Reads("Marigold"));
  QxGuild_AutoJoinGuildRequest join;
  join.guildID = guildID;
  ASSERT_TRUE(other.Ask(join)->success);
  EXPECT_TRUE(ComesToRead("Marigold")) << log.Text();
  realm.WithPlayers([](realm::Players& players) {
    realm::Player& player = players.OfDevice("other");
    player.Earn("hard_currency", 10000);
    realm::MembershipOf(*players.guilds.Find("Lamplighters"), player.id.ToString())->grade = "officer";
  });
  Rename("Tansy");
  EXPECT_TRUE(ComesToRead("Tansy")) << log.Text();

  ASSERT_TRUE(game.Tap("requests"));
  const std::string asker = realm.WithPlayers([](realm::Players& players) {
    const realm::Player& player = players.OfDevice("asker");
    realm::AskToJoin(players, player, *players.guilds.Find("Lamplighters"));
    return player.id.ToString();
  });
  const auto isListed = [&] {
    const engine::SceneObject* row = game.Front().Find("GuildRequestContentCell-0");
    return row && row->ActiveInTree();
  };
  ASSERT_TRUE(game.Until(isListed)) << log.Text();
  QxGuild_ManageGuildRequestsRequest reject;
  reject.playerIDs = {asker};
  ASSERT_TRUE(other.Ask(reject)->success);
  EXPECT_TRUE(game.Until([&] { return !isListed(); })) << "another officer has answered the request";
  realm::RawClient askerClient = realm::PlayerAt(realm, "asker");
  realm.WithPlayers([](realm::Players& players) {
    realm::AskToJoin(players, players.OfDevice("asker"), *players.guilds.Find("Lamplighters"));
  });
  ASSERT_TRUE(game.Until(isListed)) << log.Text();
  join.guildID =
      realm.WithPlayers([](realm::Players& players) { return players.guilds.Find("Paper Boats")->guildID; }).ToString();
  ASSERT_TRUE(askerClient.Ask(join)->success);
  EXPECT_TRUE(game.Until([&] { return !isListed(); })) << "the player has joined another guild";
  ASSERT_TRUE(game.Tap("members"));

  QxGuild_SetAnnouncementRequest announce;
  announce.announcement = "Bring soup";
  ASSERT_TRUE(other.Ask(announce)->success);
  EXPECT_TRUE(game.Until([] { return LocalPlayer().Get<AccountGuild>().guildData()->announcement == "Bring soup"; }));
  ScreenDirector::Director().PushDialogWithKey("GuildManage");
  ASSERT_TRUE(game.SeesDialog("GuildManage")) << log.Text();
  Type("guildAnnouncementInput", "Bring bread");
  QxGuild_SetMottoRequest change;
  change.motto = "Always hungry";
  ASSERT_TRUE(other.Ask(change)->success);
  ASSERT_TRUE(game.Tap("ConfirmButton"));
  EXPECT_EQ(IsTold(), "Changed") << log.Text();
  const QxGuild saved = realm.WithPlayers([](realm::Players& players) { return *players.guilds.Find("Lamplighters"); });
  EXPECT_EQ(saved.motto + ": " + saved.announcement, "Always hungry: Bring bread") << "two officers save at once";
  QxGuild_RemoveGuildMembersRequest leave;
  leave.playerIDs = {otherID.ToString()};
  ASSERT_TRUE(other.Ask(leave)->success);
  EXPECT_TRUE(NoLongerReads("Tansy")) << log.Text();
}

TEST_F(TwoPlayersJourney, TheRolesOfMembersFollowTheChangesOfOthers) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  realm.WithPlayers([&](realm::Players& players) {
    QxGuild& guild = players.guilds.Found("Tin Kettles");
    players.guilds.Join(players.OfDevice("other"), guild, QxGuild_Grade::owner);
    players.guilds.Join(*players.Find(LocalPlayer().KesplayerGukey()), guild, QxGuild_Grade::member);
  });
  LocalPlayer().Get<AccountGuild>().reloadGuildInformation();
  game.driver.RunFor(1);
  ScreenDirector::Director().PushScreenWithKey("GuildInfo");
  game.driver.RunFor(1);
  ASSERT_FALSE(game.Tap("editGuildButton"));
  QxGuild_ManageGuildMembersGradeRequest promote;
  promote.changes.emplace_back().playerID = LocalPlayer().KesplayerGukey().ToString();
  promote.changes.front().grade = "officer";
  ASSERT_TRUE(other.Ask(promote)->success);
  const auto mayEdit = [&] { return game.Front().Find("editGuildButton")->ActiveInTree(); };
  EXPECT_TRUE(game.Until(mayEdit)) << "officers can change the guild" << log.Text();
  game.driver.RunFor(1);
  EXPECT_TRUE(game.Tap("editGuildButton")) << log.Text();
  ScreenDirector::Director().PopAllDialogs();
  ScreenDirector::Director().PushScreenWithKey("GuildMembersScreen");
  ASSERT_TRUE(game.SeesScreen("GuildMembersScreen") && game.Tap("manage")) << log.Text();
  game.driver.RunFor(1);
  QxGuild_UpdateGuildRequest handOver;
  handOver.owner = LocalPlayer().KesplayerGukey().ToString();
  ASSERT_TRUE(other.Ask(handOver)->success);
  IsTold();
  game.driver.RunFor(1);
  auto* row = game.Front().Find("GuildMembersManageContentCell-0");
  ASSERT_TRUE(engine::Touch::ClickOn(*row->Find("owner"))) << "the new leader can choose another one" << log.Text();
  EXPECT_EQ(IsTold(), "A new leader?");

  QxGuild_RemoveGuildMembersRequest leave;
  leave.playerIDs = {otherID.ToString()};
  ASSERT_TRUE(other.Ask(leave)->success);
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Until([&] { return !game.Front().Find("GuildMembersManageContentCell-1"); })) << log.Text();
  ASSERT_TRUE(game.Tap("saveButton"));
  game.driver.RunFor(1);
  EXPECT_FALSE(ScreenDirector::Director().CurrentDialog()) << "the chosen leader has left" << log.Text();
}

}  // namespace
}  // namespace corvane
