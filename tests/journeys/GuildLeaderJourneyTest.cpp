#include "account/GlobalDataCache.h"
#include "account/PlayerGuild.h"
#include "account/events.h"
#include "journeys/GuildJourney.h"
#include "protocol/leaderboard.h"

namespace corvane {
namespace {

TEST_F(GuildJourney, ALoneLeaderDisbandsTheGuildAndAMemberLeavesIt) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  const auto opensInfo = [&] {
    ScreenDirector::Director().PushScreenWithKey("GuildMain");
    game.driver.RunFor(1);
    return game.Tap("info") && game.Until([] { return ScreenDirector::Director().IsScreenActive("GuildInfo"); });
  };
  const auto goes = [&](const char* way) {
    game.driver.RunFor(0.5);
    if (!game.Tap(way) || !game.Until([] { return Shows("BasicDialog"); })) return std::string("not asked");
    game.driver.RunFor(0.5);
    game.Tap("ConfirmButton");
    if (!game.Until([] { return ScreenDirector::Director().IsScreenActive("Outpost"); })) return std::string("stays");
    return game.Until([&] { return Shows("BasicDialog"); }) ? game.Reads("DialogMessage") : "nothing said";
  };
  QxGuild_CreateGuildRequest found;
  found.name = "Tin Kettles";
  GuildActions::Create(found);
  ASSERT_EQ(IsTold(), "Welcome, founder!") << log.Text();
  ASSERT_TRUE(opensInfo()) << log.Text();
  EXPECT_EQ(game.Reads("guildMembersValueText"), "1/30");
  EXPECT_FALSE(game.Tap("leaveGuildButton"));
  EXPECT_EQ(goes("disbandGuildButton"), "The guild is no more.") << log.Text();
  EXPECT_EQ(ScreenDirector::Director().ScreensOnStack().size(), 1u);
  EXPECT_FALSE(LocalPlayer().Get<AccountGuild>().HasGuild());
  IsTold();

  ScreenDirector::Director().ReplaceRootScreenWithKey("WorldMap");
  game.driver.RunFor(1);
  ScreenDirector::Director().PushDialogWithKey("GuildSearch");
  ASSERT_TRUE(game.Until([&] { return JoinButtonOf("Lamplighters"); })) << log.Text();
  game.driver.RunFor(0.5);
  ASSERT_TRUE(engine::Touch::ClickOn(*JoinButtonOf("Lamplighters")));
  ASSERT_EQ(IsTold(), "You are in!") << log.Text();
  ASSERT_TRUE(opensInfo()) << log.Text();
  EXPECT_FALSE(game.Tap("disbandGuildButton"));
  EXPECT_EQ(goes("leaveGuildButton"), "You have left the guild.") << log.Text();
  game.driver.RunFor(2);
  IsTold();
  EXPECT_FALSE(ScreenDirector::Director().CurrentDialog()) << "shown only once";

  // The player still has no guild after a new login.
  LogInAgain();
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  EXPECT_FALSE(LocalPlayer().Get<AccountGuild>().HasGuild());
}

TEST_F(GuildJourney, ALeadersChangesAreKeptAfterANewLogin) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  QxGuild_CreateGuildRequest found;
  found.name = "Tin Kettles";
  GuildActions::Create(found);
  ASSERT_EQ(IsTold(), "Welcome, founder!") << log.Text();
  ScreenDirector::Director().PushScreenWithKey("GuildInfo");
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("editGuildButton"));
  ASSERT_TRUE(game.Until([] { return Shows("GuildManage"); })) << log.Text();
  game.driver.RunFor(0.5);

  Type("guildNameInput", "");
  ASSERT_TRUE(game.Tap("ConfirmButton"));
  EXPECT_EQ(IsTold(), "No name?");
  Type("guildNameInput", "Copper Kettles");
  Type("guildMottoInput", "Always warm");
  EventManager::Fire(PlayerGuildInformationChanged());  // as when a member contributes
  ASSERT_TRUE(game.Tap("ConfirmButton"));
  EXPECT_EQ(IsTold(), "Change the guild?");
  EXPECT_EQ(IsTold(), "Changed") << log.Text();
  EXPECT_FALSE(Shows("GuildManage"));
  EXPECT_EQ(game.Reads("guildMottoText"), "Always warm");
  const std::string id = LocalPlayer().Get<AccountGuild>().guildData()->guildID.ToString();
  EXPECT_EQ(GlobalDataCache::getGuildData(id)->name, "Copper Kettles") << "rankings show this name";
  game.driver.RunFor(1);
  EXPECT_EQ(realm.WithChat([](realm::ChatServer& chat) { return chat.Heard(); }).find("iga"), std::string::npos)
      << "there is no announcement";

  realm.Disturb({.kind = realm::Fault::Kind::HangUp, .request = &QxLeaderboard_GetRankRequest::Class});
  ScreenDirector::Director().PushScreenWithKey("GuildLeaderboards");
  ASSERT_TRUE(game.Until([] { return !Session::Current().LoggedIn(); })) << log.Text();
  realm.Disturb({.request = &QxLeaderboard_GetRankRequest::Class, .times = realm::Fault::Always});
  LogInAgain();
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  game.driver.RunFor(1);
  EXPECT_FALSE(log.Contain("QxLeaderboard_GetRankRequest: refused")) << "the screen was closed by the logout";
  const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  ASSERT_TRUE(guild);
  EXPECT_EQ(guild->name + ": " + guild->motto, "Copper Kettles: Always warm");
  EXPECT_EQ(LocalPlayer().currency.getCurrency("soft_currency"), 20000);
}

TEST_F(GuildJourney, ALeaderAcceptsAMemberAndHandsOverTheGuild) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  QxGuild_CreateGuildRequest found;
  found.name = "Tin Kettles";
  GuildActions::Create(found);
  ASSERT_EQ(IsTold(), "Welcome, founder!") << log.Text();
  game.driver.RunFor(0.5);
  ScreenDirector::Director().PushScreenWithKey("GuildMembersScreen");
  game.driver.RunFor(1);
  const auto inRow = [&](const char* row, const char* part) {
    game.driver.RunFor(0.5);
    engine::SceneObject* found = game.Front().Find(row);
    return found && found->ActiveInTree() && engine::Touch::ClickOn(*found->Find(part));
  };
  ASSERT_TRUE(game.Tap("requests"));
  game.driver.RunFor(0.5);
  realm.Disturb(realm::Fault::Parse("refuse=guildFull:QxGuild_ManageGuildRequestsRequest"));
  ASSERT_TRUE(inRow("GuildRequestContentCell-0", "acceptButton")) << log.Text();
  EXPECT_EQ(IsTold(), "Let them in?");
  ASSERT_TRUE(game.SeesDialog("BasicDialog")) << log.Text();
  EXPECT_EQ(game.Reads("DialogMessage"), "This guild has no room left.");
  IsTold();
  ASSERT_TRUE(inRow("GuildRequestContentCell-0", "acceptButton")) << log.Text();
  EXPECT_EQ(IsTold(), "Let them in?");
  realm.WithPlayers([](realm::Players& players) { players.guilds.requests.clear(); });  // by another officer
  ASSERT_TRUE(inRow("GuildRequestContentCell-0", "rejectButton")) << log.Text();
  EXPECT_EQ(IsTold(), "Turn them away?");
  EXPECT_FALSE(inRow("GuildRequestContentCell-0", "acceptButton"));
  EXPECT_EQ(game.Reads("memberCountText"), "2/30");

  ASSERT_TRUE(game.Tap("manage"));
  game.driver.RunFor(0.5);
  ASSERT_TRUE(inRow("GuildMembersManageContentCell-1", "deleteButton")) << log.Text();
  ASSERT_TRUE(inRow("GuildMembersManageContentCell-1", "owner")) << log.Text();
  EXPECT_EQ(IsTold(), "A new leader?");
  ASSERT_TRUE(game.Tap("cancelButton"));
  ASSERT_TRUE(game.Tap("manage"));
  ASSERT_TRUE(inRow("GuildMembersManageContentCell-1", "officer"));
  ASSERT_TRUE(game.Tap("saveButton"));
  game.driver.RunFor(1);
  const AccountGuild& own = LocalPlayer().Get<AccountGuild>();
  EXPECT_EQ(own.guildGrade(), "owner") << "cancelled changes are not sent";
  EXPECT_EQ(own.guildData()->members.at(1).grade, "officer");

  ASSERT_TRUE(game.Tap("manage"));
  ASSERT_TRUE(inRow("GuildMembersManageContentCell-1", "owner"));
  EXPECT_EQ(IsTold(), "A new leader?");
  realm.Disturb({.kind = realm::Fault::Kind::Garble, .request = &QxGuild_UpdateGuildRequest::Class});
  ASSERT_TRUE(game.Tap("saveButton"));
  EXPECT_EQ(IsTold(), "Are you sure?");
  EXPECT_EQ(IsTold(), "Something went wrong");
  game.driver.RunFor(1);
  EXPECT_EQ(own.guildGrade(), "officer") << "it worked although the answer was lost" << log.Text();
}

TEST_F(GuildJourney, ALostConnectionDropsUnsavedChangesToMembers) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  realm.WithPlayers([](realm::Players& players) {
    players.guilds.Join(*players.Find(LocalPlayer().KesplayerGukey()), *players.guilds.Find("Lamplighters"),
                        QxGuild_Grade::owner);
  });
  LocalPlayer().Get<AccountGuild>().reloadGuildInformation();
  game.driver.RunFor(1);
  ScreenDirector::Director().PushScreenWithKey("GuildMembersScreen");
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("manage")) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(engine::Touch::ClickOn(*game.Front().Find("GuildMembersManageContentCell-1")->Find("deleteButton")));
  realm.HangUp();
  game.driver.RunFor(3);
  game.Until([] { return !ScreenDirector::Director().CurrentDialog(); });
  ScreenDirector::Director().PushScreenWithKey("GuildMembersScreen");
  game.driver.RunFor(1);
  EXPECT_EQ(game.Reads("memberCountText"), "5/34") << log.Text();
  ASSERT_TRUE(game.Tap("manage"));
  game.driver.RunFor(1);
  EXPECT_TRUE(game.Front().Find("GuildMembersManageContentCell-1")->Find("deleteButton")->ActiveInTree());
}

TEST_F(GuildJourney, LeadersCanAppointOfficersWhileTheyHandOverTheGuild) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  realm.WithPlayers([](realm::Players& players) {
    QxGuild& guild = *players.guilds.Find("Lamplighters");
    for (QxGuildMembership& member : guild.members) member.grade = "member";
    players.guilds.Join(*players.Find(LocalPlayer().KesplayerGukey()), guild, QxGuild_Grade::owner);
  });
  AccountGuild& own = LocalPlayer().Get<AccountGuild>();
  own.reloadGuildInformation();
  game.driver.RunFor(1);
  ScreenDirector::Director().PushScreenWithKey("GuildMembersScreen");
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("manage")) << log.Text();
  game.driver.RunFor(1);
  const auto pick = [&](const char* row, const char* grade) {
    return engine::Touch::ClickOn(*game.Front().Find(row)->Find(grade));
  };
  ASSERT_TRUE(pick("GuildMembersManageContentCell-1", "officer"));
  ASSERT_TRUE(pick("GuildMembersManageContentCell-0", "owner"));
  EXPECT_EQ(IsTold(), "A new leader?");
  ASSERT_TRUE(game.Tap("saveButton"));
  EXPECT_EQ(IsTold(), "Are you sure?");
  game.driver.RunFor(1);
  EXPECT_FALSE(ScreenDirector::Director().CurrentDialog()) << log.Text();
  EXPECT_EQ(own.guildGrade(), "officer");
  EXPECT_EQ(std::ranges::count(own.guildData()->members, "officer", &QxGuildMembership::grade), 2);
}

TEST_F(GuildJourney, OfficersAreToldWhatOnlyTheLeaderCanChange) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  realm.WithPlayers([](realm::Players& players) {
    players.guilds.Join(*players.Find(LocalPlayer().KesplayerGukey()), *players.guilds.Find("Lamplighters"),
                        QxGuild_Grade::officer);
  });
  LocalPlayer().Get<AccountGuild>().reloadGuildInformation();
  game.driver.RunFor(1);
  ScreenDirector::Director().PushScreenWithKey("GuildMembersScreen");
  game.driver.RunFor(1);
  for (const char* change : {"member", "deleteButton"}) {
    ASSERT_TRUE(game.Tap("manage")) << log.Text();
    game.driver.RunFor(1);
    ASSERT_TRUE(engine::Touch::ClickOn(*game.Front().Find("GuildMembersManageContentCell-1")->Find(change)));
    ASSERT_TRUE(game.Tap("saveButton"));
    ASSERT_TRUE(game.SeesDialog("BasicDialog")) << change << log.Text();
    EXPECT_EQ(game.Reads("DialogMessage"), "Only the leader can appoint or remove officers.");
    IsTold();
  }
}

}  // namespace
}  // namespace corvane
