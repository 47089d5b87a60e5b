#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/PlayerGuild.h"
#include "account/events.h"
#include "engine/Templates.h"
#include "engine/ui/InputField.h"
#include "features/arena/FriendlyDuels.h"
#include "features/guilds/GuildActions.h"
#include "features/guilds/GuildInfoVis.h"
#include "features/guilds/GuildSearchDialogController.h"
#include "features/leaderboards/GuildWarDataLeaderboardScreenController.h"
#include "journeys/Game.h"
#include "protocol/hero.h"
#include "protocol/pvp.h"
#include "realm/Realm.h"
#include "session/Session.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

struct GuildJourney : testing::Test {
  void Type(const char* field, const std::string& text) {
    game.Front().Find(field)->Get<engine::InputField>()->SetText(text);
  }
  /// The button of a row, by the guild's name.
  engine::SceneObject* JoinButtonOf(const std::string& guild) {
    engine::SceneObject* found = nullptr;
    game.Front().ForEachInChildren<JoinGuildContentCell>([&](JoinGuildContentCell& cell) {
      const auto* name = cell.Object().Find("guildName")->Get<engine::Text>();
      if (cell.Object().ActiveInTree() && name->GetText() == guild) found = cell.Object().Find("joinButton");
    });
    return found;
  }
  /// The HUD's buttons come some time after the screen.
  bool Opens(const char* button, const std::function<bool()>& isOpen) {
    return game.Until([&] {
      if (!isOpen()) game.Tap(button);
      return isOpen();
    });
  }
  static bool Shows(const char* dialog) { return ScreenDirector::Director().IsDialogActive(dialog); }
  /// Closes what the player is told, and says what it was.
  std::string IsTold() {
    if (!game.Until([] { return Shows("BasicDialog"); })) return "nothing";
    game.driver.RunFor(0.5);
    const std::string title = game.Reads("DialogTitleText");
    game.Tap("ConfirmButton");
    game.Until([] { return !Shows("BasicDialog"); });
    game.driver.RunFor(0.5);
    return title;
  }

  void LogInAgain() {
    Session::Current().ForceLogout("test");
    game.Until([] { return ScreenDirector::Director().IsScreenActive("LoginScreen"); });
  }

  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = R"({
    "heroes": [{"key": "knight_fire"}], "accountXp": 20000, "storyRegions": [{"key": "story_1", "highestNode": 8}], "currencies": {"soft_currency": 50000}})"}};
  Game game{realm.LaunchRoot()};
};

TEST_F(GuildJourney, ANewPlayerFindsAnOpenGuildAndMeetsItsMembers) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ASSERT_TRUE(Opens("HudJoinGuild", [] { return Shows("GuildSearch"); })) << log.Text();
  ASSERT_TRUE(game.Until([&] { return JoinButtonOf("Paper Boats"); })) << log.Text();

  game.driver.RunFor(0.5);
  Type("searchInput", "Nobody");
  ASSERT_TRUE(game.Tap("searchButton"));
  ASSERT_TRUE(game.Until([&] { return game.Reads("statusText") == "No guild by that name."; })) << log.Text();
  EXPECT_FALSE(JoinButtonOf("Paper Boats"));
  Type("searchInput", "");
  ASSERT_TRUE(game.Tap("searchButton"));
  ASSERT_TRUE(game.Until([&] { return JoinButtonOf("Paper Boats"); })) << log.Text();
  game.driver.RunFor(0.5);
  ASSERT_TRUE(engine::Touch::ClickOn(*JoinButtonOf("Lamplighters")));
  EXPECT_EQ(IsTold(), "You are in!") << log.Text();
  EXPECT_FALSE(Shows("GuildSearch"));

  ASSERT_TRUE(Opens("HudViewGuild", [] { return ScreenDirector::Director().IsScreenActive("GuildMain"); }))
      << log.Text();
  game.driver.RunFor(0.5);
  EXPECT_EQ(game.Reads("guildNameText"), "Lamplighters");
  EXPECT_NE(game.Reads("guildLevelText"), "");
  ASSERT_TRUE(game.Tap("members"));
  ASSERT_TRUE(game.Until([&] {
    const auto* names = game.Front().Find("GuildMembersContentCell-4");
    return names && names->ActiveInTree();
  })) << log.Text();
  EXPECT_EQ(game.Reads("memberCountText"), "5/34");
}

TEST_F(GuildJourney, AnAnswerThatIsLostHidesNoGuild) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ScreenDirector::Director().PushDialogWithKey("GuildSearch");
  ASSERT_TRUE(game.Until([&] { return JoinButtonOf("Lamplighters"); })) << log.Text();
  game.driver.RunFor(0.5);
  realm.Disturb(realm::Fault::Parse("garble:QxGuild_AutoJoinGuildRequest"));
  ASSERT_TRUE(engine::Touch::ClickOn(*JoinButtonOf("Lamplighters")));
  EXPECT_TRUE(game.Until([] { return LocalPlayer().Get<AccountGuild>().HasGuild(); })) << log.Text();

  // Nor does it stay when its end was not heard.
  realm.WithPlayers([](realm::Players& players) {
    for (const auto& [device, player] : players) player->guild = {};
  });
  realm.HangUp();
  EXPECT_TRUE(game.Until([] { return !LocalPlayer().Get<AccountGuild>().HasGuild(); })) << log.Text();
}

TEST_F(GuildJourney, AClosedGuildOpensLater) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ScreenDirector::Director().PushDialogWithKey("GuildSearch");
  ASSERT_TRUE(game.Until([&] { return JoinButtonOf("The Ninth Bell"); })) << log.Text();
  game.driver.RunFor(0.5);
  ASSERT_TRUE(engine::Touch::ClickOn(*JoinButtonOf("The Ninth Bell")));
  EXPECT_EQ(IsTold(), "Request sent") << log.Text();
  EXPECT_FALSE(LocalPlayer().Get<AccountGuild>().HasGuild());
  game.driver.RunFor(11);
  EXPECT_EQ(IsTold(), "You are in!") << log.Text();
  EXPECT_EQ(LocalPlayer().Get<AccountGuild>().guildGrade(), "member");
}

TEST_F(GuildJourney, AFounderPaysOnceAndOnlyForANameOfTheirOwn) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ScreenDirector::Director().PushDialogWithKey("GuildSearch");
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("found")) << log.Text();
  ASSERT_TRUE(game.Until([] { return Shows("GuildCreate"); })) << log.Text();
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("createGuildButton"));
  EXPECT_EQ(IsTold(), "No name?");
  Type("guildNameInput", "paper boats");
  ASSERT_TRUE(game.Tap("createGuildButton"));
  EXPECT_EQ(IsTold(), "The name is taken");
  EXPECT_EQ(LocalPlayer().currency.getCurrency("soft_currency"), 50000);
  ASSERT_TRUE(game.Tap("changeEmblemButton"));
  ASSERT_TRUE(game.Until([] { return Shows("ChooseEmblemDialog"); })) << log.Text();
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("ChooseEmblemContentCell-2"));
  ASSERT_TRUE(game.Tap("choose"));
  game.driver.RunFor(0.5);
  Type("guildNameInput", "Tin Kettles");
  ASSERT_TRUE(game.Tap("createGuildButton"));
  EXPECT_EQ(IsTold(), "Welcome, founder!") << log.Text();
  ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsScreenActive("GuildMain"); })) << log.Text();
  game.driver.RunFor(0.5);
  EXPECT_FALSE(ScreenDirector::Director().CurrentDialog());
  EXPECT_EQ(game.Reads("guildNameText"), "Tin Kettles");
  EXPECT_EQ(LocalPlayer().currency.getCurrency("soft_currency"), 30000);
  EXPECT_EQ(LocalPlayer().Get<AccountGuild>().guildData()->emblemID, "emblem_raven");
  EXPECT_EQ(LocalPlayer().Get<AccountGuild>().guildGrade(), "owner");
}

TEST_F(GuildJourney, ALeaderWhoIsAloneStrikesTheFlagAndAMemberLeaves) {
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
  EXPECT_FALSE(ScreenDirector::Director().CurrentDialog()) << "told once";

  // After a new login there is still none.
  LogInAgain();
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  EXPECT_FALSE(LocalPlayer().Get<AccountGuild>().HasGuild());
}

TEST_F(GuildJourney, WhatALeaderChangesIsThereAfterANewLogin) {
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
  EventManager::Fire(PlayerGuildInformationChanged());  // as when somebody gives
  ASSERT_TRUE(game.Tap("ConfirmButton"));
  EXPECT_EQ(IsTold(), "Change the guild?");
  EXPECT_EQ(IsTold(), "Changed") << log.Text();
  EXPECT_FALSE(Shows("GuildManage"));
  EXPECT_EQ(game.Reads("guildMottoText"), "Always warm");

  LogInAgain();
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  ASSERT_TRUE(guild);
  EXPECT_EQ(guild->name + ": " + guild->motto, "Copper Kettles: Always warm");
  EXPECT_EQ(LocalPlayer().currency.getCurrency("soft_currency"), 20000);
}

TEST_F(GuildJourney, GiftsRaiseTheGuildOnceForFreeAndForAPrice) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  QxGuild_CreateGuildRequest found;
  found.name = "Tin Kettles";
  GuildActions::Create(found);
  ASSERT_EQ(IsTold(), "Welcome, founder!") << log.Text();
  const auto xp = [] { return LocalPlayer().Get<AccountGuild>().guildData()->xp; };
  const auto gives = [&](const char* gift) {
    game.Until([] { return !ScreenDirector::Director().CurrentDialog(); });
    game.driver.RunFor(1);
    engine::SceneObject* button = game.Front().Find(gift)->Find("contributeButton");
    const std::int32_t before = xp();
    engine::Touch::ClickOn(*button);
    game.driver.RunFor(1);
    return xp() - before;
  };
  ScreenDirector::Director().PushScreenWithKey("GuildContributeScreen");
  EXPECT_EQ(gives("contributeFree"), 50) << log.Text();
  EXPECT_EQ(gives("contributeFree"), 0) << "not before tomorrow";
  EXPECT_EQ(gives("contributeGold"), 100);
  EXPECT_EQ(gives("contributeGold"), 100) << log.Text();
  EXPECT_EQ(LocalPlayer().currency.getCurrency("soft_currency"), 20000);
  EXPECT_EQ(LocalPlayer().currency.getCurrency("guild_currency"), 50);
  EXPECT_EQ(game.Reads("guildXpText"), "150 experience to the next level");
}

TEST_F(GuildJourney, ALeaderTakesInSomebodyWhoThenLeads) {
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
  ASSERT_TRUE(inRow("GuildRequestContentCell-0", "acceptButton")) << log.Text();
  EXPECT_EQ(IsTold(), "Let them in?");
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
  EXPECT_EQ(own.guildGrade(), "owner") << "what was cancelled is forgotten";
  EXPECT_EQ(own.guildData()->members.at(1).grade, "officer");

  ASSERT_TRUE(game.Tap("manage"));
  ASSERT_TRUE(inRow("GuildMembersManageContentCell-1", "owner"));
  EXPECT_EQ(IsTold(), "A new leader?");
  ASSERT_TRUE(game.Tap("saveButton"));
  EXPECT_EQ(IsTold(), "Are you sure?");
  game.driver.RunFor(1);
  EXPECT_EQ(own.guildGrade(), "officer") << log.Text();
}

TEST_F(GuildJourney, ALostConnectionSendsNothingHalfChosen) {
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

TEST_F(GuildJourney, DefendersAreChosenForFriendlyDuels) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  FriendlyDuels::ChooseDefenders();
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("CharacterChooserScrollViewContentCell-0")) << log.Text();
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("confirmButton")) << log.Text();
  game.driver.RunFor(1);
  EXPECT_TRUE(ScreenDirector::Director().IsScreenActive("WorldMap")) << log.Text();
  std::size_t defenders = 0;
  const std::string own = LocalPlayer().KesplayerGukey().ToString();
  GlobalDataCache::getPlayerDuelingTeamData(
      {own}, [&](bool, const auto& teams) { defenders = teams.at(0)->team.heroes.size(); }, TapShieldType::None);
  game.driver.RunFor(1);
  EXPECT_EQ(defenders, 1u);
}

TEST_F(GuildJourney, TheGiftThatRaisesTheGuildBringsItsRewards) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  GuildActions::Join(realm.WithPlayers(
      [](realm::Players& players) { return players.guilds.Find("Paper Boats")->guildID.ToString(); }));
  ASSERT_EQ(IsTold(), "You are in!") << log.Text();
  ScreenDirector::Director().PushScreenWithKey("GuildContributeScreen");
  game.driver.RunFor(1);
  ASSERT_TRUE(engine::Touch::ClickOn(*game.Front().Find("contributeGold")->Find("contributeButton")));
  game.Until([] { return !ScreenDirector::Director().CurrentDialog(); });
  game.driver.RunFor(1);
  EXPECT_EQ(game.Reads("guildLevelText"), "Level 2") << log.Text();
  ScreenDirector::Director().PopScreen();
  EXPECT_TRUE(game.Until([] { return Shows("GuildLevelUp"); })) << log.Text();
}

TEST_F(GuildJourney, DeedsOfAWarAreRankedForAllAndForTheOwnGuild) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  realm.WithPlayers([](realm::Players& players) {
    players.scores.Add("war-guildwar-attacks-successful", players.Inhabitants()[0]->id.ToString(), 9);
    players.scores.Add("war-guildwar-attacks-successful", LocalPlayer().KesplayerGukey().ToString(), 5);
    players.guilds.Join(*players.Find(LocalPlayer().KesplayerGukey()), *players.guilds.Find("Paper Boats"),
                        QxGuild_Grade::member);
  });
  LocalPlayer().Get<AccountGuild>().reloadGuildInformation();
  ScreenDirector::Director().PushScreenWithKey(
      "GuildWarData", [](GuildWarDataLeaderboardScreenController& screen) { screen.SetActivity("war"); });
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("combat"));
  game.driver.RunFor(1);
  const auto first = [&] { return game.Front().Find("GenericEventLeaderboardContentCell-0"); };
  const auto points = [&] { return first()->Find("pointsText")->Get<engine::Text>()->GetText(); };
  EXPECT_EQ(points(), "Attacks: 9") << log.Text();
  ASSERT_TRUE(game.Tap("sortDirectionButton"));
  game.driver.RunFor(0.5);
  EXPECT_EQ(points(), "Attacks: 5");
  ASSERT_TRUE(game.Tap("sortDirectionButton") && game.Tap("corvane"));
  game.driver.RunFor(0.5);
  EXPECT_EQ(points(), "Attacks: 5") << "the other one is no member";
}

TEST_F(GuildJourney, ABadgeShowsTheGuildLastAskedFor) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ScreenDirector::Director().PushDialogWithKey("GuildSearch");
  ASSERT_TRUE(game.Until([&] { return JoinButtonOf("Lamplighters"); })) << log.Text();
  const auto& guilds = ScreenDirector::Director().CurrentDialog()->Object().Get<GuildSearchDialogController>()->Items();
  engine::SceneObject& badge = engine::Templates::Build(*engine::Templates::Find("GuildInfoVis"), &game.Front());
  badge.SetActive(true);
  auto* vis = badge.Get<GuildInfoVis>();
  const auto name = [&] { return badge.Find("guildName")->Get<engine::Text>()->GetText(); };
  vis->LoadAndSetInfoForGukey(guilds[0].guildID.ToString(), "");
  ASSERT_TRUE(game.Until([&] { return name() == guilds[0].name; }));
  vis->LoadAndSetInfoForGukey(guilds[1].guildID.ToString(), "");
  vis->LoadAndSetInfoForGukey(guilds[0].guildID.ToString(), "");  // which is known already
  game.driver.RunFor(2);
  EXPECT_EQ(name(), guilds[0].name);
}

}  // namespace
}  // namespace corvane
