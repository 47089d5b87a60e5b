#include "journeys/GuildJourney.h"

#include "account/GlobalDataCache.h"
#include "account/PlayerGuild.h"
#include "account/events.h"
#include "app/LoginManager.h"
#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "features/arena/FriendlyDuels.h"
#include "features/guilds/GuildInfoVis.h"
#include "features/launch/MissionLaunchBaseScreenController.h"
#include "features/leaderboards/GuildWarDataLeaderboardScreenController.h"
#include "features/store/StoreManager.h"
#include "net/ClientTime.h"
#include "protocol/hero.h"
#include "protocol/pvp.h"
#include "realm/answers/PvpTeams.h"
#include "realm/game/NewItems.h"

namespace corvane {
namespace {

TEST_F(GuildJourney, ANewPlayerFindsAnOpenGuildAndMeetsItsMembers) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ASSERT_TRUE(Opens("HudJoinGuild", [] { return Shows("GuildSearch"); })) << log.Text();
  ASSERT_TRUE(game.Until([&] { return JoinButtonOf("Paper Boats"); })) << log.Text();

  game.driver.RunFor(0.5);
  Type("searchInput", "Nobody");
  ASSERT_TRUE(game.Tap("searchButton"));
  ASSERT_TRUE(game.Until([&] { return game.Reads("statusText") == "No guild by that name."; })) << log.Text();
  EXPECT_FALSE(JoinButtonOf("Paper Boats"));
  realm.WithPlayers([](realm::Players& players) { players.guilds.Found("Nobody's Fault"); });
  ASSERT_TRUE(game.Tap("searchButton"));
  EXPECT_TRUE(game.Until([&] { return JoinButtonOf("Nobody's Fault"); })) << log.Text();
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

  for (const char* screen : {"GuildMembersScreen", "GuildInfo", "GuildContributeScreen"}) {
    ScreenDirector::Director().PushScreenWithKey(screen);
    game.driver.RunFor(0.5);
    ScreenDirector::Director().PushScreenWithKey("Friends");
    game.driver.RunFor(0.5);
    ScreenDirector::Director().PopScreen();
    game.driver.RunFor(0.5);
    EXPECT_EQ(game.Reads("guildNameText"), "Lamplighters") << screen;
  }
}

TEST_F(GuildJourney, PlayersAreToldWhyTheyCouldNotJoin) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ScreenDirector::Director().PushDialogWithKey("GuildSearch");
  ASSERT_TRUE(game.Until([&] { return JoinButtonOf("Lamplighters"); })) << log.Text();
  game.driver.RunFor(0.5);
  realm.Disturb(realm::Fault::Parse("drop:QxGuild_AutoJoinGuildRequest"));
  ASSERT_TRUE(engine::Touch::ClickOn(*JoinButtonOf("Lamplighters")));
  EXPECT_EQ(IsTold(), "No answer") << log.Text();
  realm.Disturb(realm::Fault::Parse("refuse=guildFull:QxGuild_AutoJoinGuildRequest"));
  ASSERT_TRUE(engine::Touch::ClickOn(*JoinButtonOf("Lamplighters")));
  ASSERT_TRUE(game.SeesDialog("BasicDialog")) << log.Text();
  EXPECT_EQ(game.Reads("DialogMessage"), "This guild has no room left.");
}

TEST_F(GuildJourney, MembershipIsKnownEvenIfTheAnswerWasUnreadable) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ScreenDirector::Director().PushDialogWithKey("GuildSearch");
  ASSERT_TRUE(game.Until([&] { return JoinButtonOf("Lamplighters"); })) << log.Text();
  game.driver.RunFor(0.5);
  realm.Disturb(realm::Fault::Parse("garble:QxGuild_AutoJoinGuildRequest"));
  ASSERT_TRUE(engine::Touch::ClickOn(*JoinButtonOf("Lamplighters")));
  EXPECT_TRUE(game.Until([] { return LocalPlayer().Get<AccountGuild>().HasGuild(); })) << log.Text();

  // The client also notices a membership that ended while it was not connected.
  realm.WithPlayers([](realm::Players& players) {
    for (const auto& [device, player] : players) player->guild = {};
  });
  realm.HangUp();
  EXPECT_TRUE(game.Until([] { return !LocalPlayer().Get<AccountGuild>().HasGuild(); })) << log.Text();
}

TEST_F(GuildJourney, AClosedGuildAcceptsARequestLater) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ScreenDirector::Director().PushDialogWithKey("GuildSearch");
  ASSERT_TRUE(game.Until([&] { return JoinButtonOf("The Ninth Bell"); })) << log.Text();
  game.driver.RunFor(0.5);
  ASSERT_TRUE(engine::Touch::ClickOn(*JoinButtonOf("The Ninth Bell")));
  EXPECT_EQ(IsTold(), "Request sent") << log.Text();
  EXPECT_FALSE(JoinButtonOf("The Ninth Bell")->Get<engine::Button>()->CanBeUsed()) << "a request can be sent only once";
  EXPECT_FALSE(LocalPlayer().Get<AccountGuild>().HasGuild());
  // The guild may have refused meanwhile, so the player can ask again later.
  ScreenDirector::Director().PopAllDialogs();
  ScreenDirector::Director().PushDialogWithKey("GuildSearch");
  ASSERT_TRUE(game.Until([&] { return JoinButtonOf("The Ninth Bell"); })) << log.Text();
  EXPECT_TRUE(JoinButtonOf("The Ninth Bell")->Get<engine::Button>()->CanBeUsed());
  game.driver.RunFor(11);
  EXPECT_EQ(IsTold(), "You are in!") << log.Text();
  EXPECT_EQ(LocalPlayer().Get<AccountGuild>().guildGrade(), "member");
}

TEST_F(GuildJourney, AGuildCanBeFoundedAsSoonAsItsPriceIsKnown) {
  realm.Disturb(realm::Fault::Parse("drop:QxStore_AvailableOffersRequest"));
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ScreenDirector::Director().PushDialogWithKey("GuildCreate");
  ASSERT_TRUE(game.Until([] { return Shows("GuildCreate"); })) << log.Text();
  const auto canFound = [&] { return game.Front().Find("createGuildButton")->Get<engine::Button>()->CanBeUsed(); };
  ASSERT_FALSE(canFound());
  EXPECT_TRUE(game.Until(canFound)) << log.Text();
}

TEST_F(GuildJourney, FoundingAGuildIsPaidOnceAndOnlyForAFreeName) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  const auto earn = [&](std::int64_t marks) {
    realm.WithPlayers(
        [=](realm::Players& players) { players.Find(LocalPlayer().KesplayerGukey())->Earn("soft_currency", marks); });
    game.driver.RunFor(1);
  };
  earn(-50000);
  ScreenDirector::Director().PushDialogWithKey("GuildSearch");
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("found")) << log.Text();
  ASSERT_TRUE(game.Until([] { return Shows("GuildCreate"); })) << log.Text();
  EXPECT_FALSE(game.Front().Find("createGuildButton")->ActiveSelf());
  earn(50000);
  game.driver.RunFor(0.5);
  Type("guildNameInput", " ");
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

TEST_F(GuildJourney, MembersContributeOnceForFreeAndRepeatedlyForMarks) {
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
  EXPECT_EQ(gives("contributeFree"), 0) << "the free one returns tomorrow";
  EXPECT_EQ(gives("contributeGold"), 100);
  EXPECT_EQ(gives("contributeGold"), 100) << log.Text();
  EXPECT_EQ(LocalPlayer().currency.getCurrency("soft_currency"), 20000);
  EXPECT_EQ(LocalPlayer().currency.getCurrency("guild_currency"), 50);
  EXPECT_EQ(game.Reads("guildXpText"), "150 experience to the next level");

  // A gift that can be repeated after a pause returns while the screen is open.
  auto& store = LocalPlayer().Get<StoreManager>();
  QxStore_OffersUpdatedMessage pause;
  const std::string free = "guild_xp_contribution_free";
  pause.offersUpdated.push_back(*store.GetStoreOfferForOfferID(free));
  pause.offersUpdated[0].maxNumPurchases = 2;
  pause.limitedOffersUpdated.push_back(*store.GetLimitedOffer(free));
  pause.limitedOffersUpdated[0].refreshTask.endTime = ClientTime::CurrentTime() + TimeSpan::FromSeconds(3);
  store.HandleStoreOffersUpdatedMessage(pause);
  EventManager::Fire(StoreManager::Updated());
  const auto* button = game.Front().Find("contributeFree")->Find("contributeButton")->Get<engine::Button>();
  EXPECT_FALSE(button->CanBeUsed());
  game.driver.RunFor(4);
  EXPECT_TRUE(button->CanBeUsed()) << log.Text();
}

TEST_F(GuildJourney, DefendersAreChosenForFriendlyDuels) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  FriendlyDuels::ChooseDefenders();
  game.driver.RunFor(1);
  const auto* launch = dynamic_cast<MissionLaunchBaseScreenController*>(ScreenDirector::Director().CurrentScreen());
  ASSERT_TRUE(launch) << log.Text();
  EXPECT_EQ(launch->currentTeam().size(), 1u) << "the hero who defends already is selected";
  ASSERT_TRUE(game.Tap("confirmButton")) << log.Text();
  game.driver.RunFor(1);
  EXPECT_TRUE(ScreenDirector::Director().IsScreenActive("WorldMap")) << log.Text();
  std::size_t defenders = 0;
  const std::string own = LocalPlayer().KesplayerGukey().ToString();
  GlobalDataCache::getPlayerDuelingTeamData(
      {own}, [&](bool, const auto& teams) { defenders = teams.at(0)->team.heroes.size(); }, TapShieldType::None);
  game.driver.RunFor(1);
  EXPECT_EQ(defenders, 1u);

  realm.WithPlayers([](realm::Players& players) {  // another device adds a defender
    realm::Player& player = *players.Find(LocalPlayer().KesplayerGukey());
    player.Add(realm::NewHero(player.Data(), "knight_light"));
    ChooseTeam(player, QxPVP_TeamType::FRIENDLY_DUEL, {player.heroes[0].uniqueID, player.heroes[1].uniqueID});
  });
  FriendlyDuels::ChooseDefenders();
  game.driver.RunFor(1);
  launch = dynamic_cast<MissionLaunchBaseScreenController*>(ScreenDirector::Director().CurrentScreen());
  ASSERT_TRUE(launch) << log.Text();
  EXPECT_EQ(launch->currentTeam().size(), 2u);

  realm.Disturb({.kind = realm::Fault::Kind::HangUp, .request = &QxPVP_GetPVPTeamsRequest::Class});
  FriendlyDuels::ChooseDefenders();
  ASSERT_TRUE(game.Until([] { return !Session::Current().LoggedIn(); })) << log.Text();
  ScreenDirector::Director().PushScreenWithKey("Barracks");
  ASSERT_TRUE(game.Until([] { return Session::Current().LoggedIn(); })) << log.Text();
  game.driver.RunFor(1);
  EXPECT_EQ(ScreenDirector::Director().CurrentScreen()->ScreenKey(), "Barracks") << "the player has gone on meanwhile";

  realm.Disturb({.kind = realm::Fault::Kind::HangUp, .request = &QxPVP_GetPVPTeamsRequest::Class});
  FriendlyDuels::ChooseDefenders();
  ASSERT_TRUE(game.Until([] { return !Session::Current().LoggedIn(); })) << log.Text();
  Services::Get<LoginManager>().ForceLogout("test");
  EXPECT_TRUE(game.SeesMap()) << "the next login has nothing to do with the duel" << log.Text();
}

TEST_F(GuildJourney, AContributionThatRaisesTheGuildShowsItsRewards) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  GuildActions::Join(realm.WithPlayers([](realm::Players& players) {
    players.Find(LocalPlayer().KesplayerGukey())->Earn("trophy", 20);
    return players.guilds.Find("Paper Boats")->guildID.ToString();
  }));
  ASSERT_EQ(IsTold(), "You are in!") << log.Text();
  ScreenDirector::Director().PushScreenWithKey("GuildContributeScreen");
  game.driver.RunFor(1);
  ASSERT_TRUE(engine::Touch::ClickOn(*game.Front().Find("contributeHonor")->Find("contributeButton")));
  game.driver.RunFor(1);
  EXPECT_NE(game.Reads("offerDescriptionText").find("your rank in the arena"), std::string::npos) << log.Text();
  ASSERT_TRUE(game.Tap("offerPurchaseButton"));
  game.Until([] { return !ScreenDirector::Director().CurrentDialog(); });
  game.driver.RunFor(1);
  EXPECT_EQ(game.Reads("guildLevelText"), "Level 2") << log.Text();
  ScreenDirector::Director().PopScreen();
  EXPECT_TRUE(game.Until([] { return Shows("GuildLevelUp"); })) << log.Text();
}

TEST_F(GuildJourney, WarDeedsAreRankedForEverybodyAndForTheGuild) {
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
  EXPECT_EQ(points(), "Attacks: 5") << "the other player is not a member";
}

TEST_F(GuildJourney, ABadgeShowsTheLastRequestedGuild) {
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
  vis->LoadAndSetInfoForGukey(guilds[0].guildID.ToString(), "");  // known already
  game.driver.RunFor(2);
  EXPECT_EQ(name(), guilds[0].name);
}

}  // namespace
}  // namespace corvane
