#include "account/AccountGuild.h"
#include "engine/ui/Button.h"
#include "features/festivals/EventDialog.h"
#include "features/guilds/GuildActions.h"
#include "features/worldmap/board/WorldMapBoard.h"
#include "features/worldmap/heroevents/events.h"
#include "features/worldmap/nodes/BasicRegionCell.h"
#include "features/worldmap/regions/DailyRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/temples/events.h"
#include "foundation/Random.h"
#include "journeys/Battles.h"
#include "protocol/dailydungeon.h"
#include "realm/Realm.h"
#include "realm/answers/Regions.h"
#include "realm/game/QuestLog.h"
#include "support/LogLines.h"
#include "support/Weekday.h"
#include "ui/currency/CurrencyFullIndicator.h"

namespace corvane {
namespace {

/// A player who is far enough for everything.
class TempleJourney : public testing::Test {
 protected:
  void SetUp() override {
    Random::Seed(1);
    SkipTo(DayOfWeek::Wednesday);  // when everything tested here is open
    game.emplace(realm.LaunchRoot());
    ASSERT_TRUE(game->SeesHeroes()) << log.Text();
    BattleHost::SetCurrent(screen);
  }
  void TearDown() override { BattleHost::SetCurrent(nullptr); }
  static std::int64_t Balance(const char* currency) { return LocalPlayer().currency.getCurrency(currency); }
  static WorldMap& Map() { return LocalPlayer().Get<WorldMap>(); }

  const LogLines log;
  realm::Realm realm{{.content = Game::Content(),
                      .newPlayer = FarPlayer(R"("airships": 3, "currencies": {"temple_key": 5, "hero_event_energy": 5,
                                                              "shard_kitewing_nature": 40},)")}};
  std::optional<Game> game;
  const std::shared_ptr<BriefScreen> screen = std::make_shared<BriefScreen>();
};

TEST_F(TempleJourney, AKeyOpensAFloorWhichCanBeRaidedOnceItIsWon) {
  const std::string region = "region_temple_light", floor = "region_temple_light_1";
  const auto canRaid = [&] { return game->Front().Find("raidAllButton")->ActiveInTree(); };
  OpenTemples(TempleType::ElementalTemple, region, floor);
  ASSERT_TRUE(SendTeam(*game)) << log.Text();
  const auto won = PlayToTheEnd(*game, *screen);
  ASSERT_TRUE(won) << log.Text();
  EXPECT_TRUE(won->isFirstComplete);
  EXPECT_EQ(Balance("temple_key"), 4);
  EXPECT_EQ(Map().GetTempleProgressCurrentNode(region), 1);
  EXPECT_GT(Balance("enchanted_ice_currency"), 0) << "the festival runs";
  EXPECT_TRUE(ScreenDirector::Director().IsScreenActive("Temples"));

  // If the key is refused, the player is told and no battle begins.
  realm.Disturb({.request = &QxWorldMap_SpendTempleKeyRequest::Class, .reason = "label_error"});
  game->driver.RunFor(1);
  EventManager::Fire(ShowAndPlayTempleMessage(region, floor));
  game->driver.RunFor(1);
  EXPECT_TRUE(canRaid());
  ASSERT_TRUE(game->Tap("confirmButton")) << "the same team is offered again";
  ASSERT_TRUE(game->SeesDialog()) << log.Text();
  EXPECT_EQ(game->Reads("DialogTitleText"), "The key does not turn");
  EXPECT_FALSE(Services::Get<MissionManager>().currentVisibleInstance());
  EXPECT_TRUE(ScreenDirector::Director().IsScreenActive("Temples"));

  ScreenDirector::Director().PopAllDialogs();
  const auto showsFestival = [&] { return game->Front().Find("festivalIndicator")->ActiveInTree(); };
  EXPECT_TRUE(showsFestival());
  SkipTo(DayOfWeek::Sunday);
  game->driver.RunFor(3);
  EXPECT_FALSE(showsFestival()) << "the festival ended on the open screen";
}

TEST_F(TempleJourney, AVictoryBringsTheGuildNearerToItsReward) {
  GuildActions::Join(realm.WithPlayers(
      [](realm::Players& players) { return players.guilds.Find("Lamplighters")->guildID.ToString(); }));
  ASSERT_TRUE(game->Until([] { return LocalPlayer().Get<AccountGuild>().HasGuild(); })) << log.Text();
  const auto missing = [&] {
    game->driver.RunFor(1);
    const std::string text = game->Reads("rewardText");  // "Points to go: 40"
    return std::atoi(text.substr(text.find(':') + 1).c_str());
  };
  OpenTemples(TempleType::ElementalTemple);
  const int before = missing();
  EXPECT_GT(before, 0);
  EventManager::Fire(ShowAndPlayTempleMessage("region_temple_light", "region_temple_light_1"));
  ASSERT_TRUE(SendTeam(*game)) << log.Text();
  ASSERT_TRUE(PlayToTheEnd(*game, *screen)) << log.Text();
  EXPECT_GT(Balance("conquest_points"), 0);
  EXPECT_EQ(missing(), before - Balance("conquest_points")) << log.Text();

  EventManager::Fire(ShowAndPlayTempleMessage("region_temple_light", "region_temple_light_1"));
  game->driver.RunFor(2);
  ASSERT_TRUE(game->Tap("raidAllButton")) << log.Text();  // the same team is offered again
  ASSERT_TRUE(game->SeesDialog("RaidAmount") && game->Tap("ConfirmButton")) << log.Text();
  ASSERT_TRUE(game->SeesDialog("Raid")) << log.Text();
  const auto showsMissing = [&] { return game->Front().Find("guildPanel")->ActiveInTree(); };
  EXPECT_TRUE(showsMissing()) << "raids bring it nearer, too";
  ScreenDirector::Director().PopAllDialogs();
  const int beforeRaid = missing();
  game->driver.RunFor(90);  // one battle is over
  ScreenDirector::Director().PushDialogWithKey("OutOfAirships");
  ASSERT_TRUE(game->SeesDialog("OutOfAirships") && game->Tap("stopBut")) << log.Text();
  ASSERT_TRUE(game->SeesDialog("Raid")) << log.Text();
  EXPECT_TRUE(showsMissing());
  game->driver.RunFor(1);
  ASSERT_TRUE(game->Tap("claimRewardsBtn")) << log.Text();
  EXPECT_LT(missing(), beforeRaid) << log.Text();
}

TEST_F(TempleJourney, PlacesAreMarkedWhenTheirKeysAreFull) {
  game->driver.RunFor(1);
  ASSERT_TRUE(game->Tap("backButton") && game->SeesMap()) << log.Text();
  game->driver.RunFor(2);
  const auto calls = [](const char* place) {
    const auto* mark =
        WorldMapBoard::Kept().Get()->Find(place)->Find("currencyFullIndicator")->Get<CurrencyFullIndicator>();
    return mark->ActiveAndEnabled() && mark->IsActive();
  };
  EXPECT_TRUE(calls("elementalTemplesController")) << log.Text();
  EXPECT_FALSE(calls("lostDungeonController"));
  realm.WithPlayers(
      [](realm::Players& players) { players.Find(LocalPlayer().KesplayerGukey())->Pay("temple_key", 1); });
  game->driver.RunFor(1);
  EXPECT_FALSE(calls("elementalTemplesController"));
}

TEST_F(TempleJourney, TheServerCanHideTheVault) {
  realm.EditLaunch([](JsonObject& reply) {
    JsonObject variables = reply.GetObject("clientvars");
    variables.Put("heroVaultEnabled", false);
    reply.Put("clientvars", variables);
  });
  EXPECT_TRUE(WorldMapBoard::Kept().Get()->Find("heroVaultRegionsCtrl")->ActiveSelf());
  Session::Current().ForceLogout("test");
  ASSERT_TRUE(game->SeesMap()) << log.Text();
  game->driver.RunFor(1);
  EXPECT_FALSE(WorldMapBoard::Kept().Get()->Find("heroVaultRegionsCtrl")->ActiveSelf());
}

TEST_F(TempleJourney, OpenRegionsComeFirstAndLockedOnesSayWhatOpensThem) {
  OpenTemples(TempleType::ElementalTemple);
  game->driver.RunFor(1);
  std::string shown;
  game->Front().ForEachInChildren<BasicRegionCell>(
      [&](BasicRegionCell& cell) { shown += cell.GetRegionKey().substr(14) + ' '; });
  EXPECT_EQ(shown, "water light dark fire nature ");
  EXPECT_TRUE(game->Front().Find("festivalIndicator")->ActiveInTree()) << "the festival's currency drops here";
  ASSERT_TRUE(game->Tap("floor3/button")) << log.Text();
  game->driver.RunFor(1);
  EXPECT_EQ(game->Reads("DialogMessage"), "Win this first: Floor 2");
  ASSERT_TRUE(game->Tap("ConfirmButton"));
  game->driver.RunFor(1);
  OpenTemples(TempleType::EquipmentDungeon);
  game->driver.RunFor(1);
  EXPECT_EQ(game->Reads("statusText"), "Win Saltbell Reef 3 to open this.")
      << "winning the third battle opens the fourth";
}

TEST_F(TempleJourney, AnEventDialogLeadsToItsEvent) {
  ScreenDirector::Director().PopScreen();
  game->driver.RunFor(2);
  EXPECT_FALSE(EventDialog::SpawnFromData("hero_event_0", true));
  ASSERT_TRUE(EventDialog::SpawnFromData("hero_event_1", false));
  game->driver.RunFor(1);
  EXPECT_FALSE(game->Tap("button1")) << "the event has not begun";
  ASSERT_TRUE(game->Tap("okButton"));
  ASSERT_TRUE(EventDialog::SpawnFromData("hero_event_1", true));
  game->driver.RunFor(1);
  EXPECT_EQ(game->Reads("countdownText"), "2d11h left");
  ASSERT_TRUE(game->Tap("button1")) << log.Text();
  game->driver.RunFor(1);
  EXPECT_TRUE(ScreenDirector::Director().IsScreenActive("HeroTemples")) << log.Text();

  // The player has enough shards for the event's hero.
  ASSERT_TRUE(game->Tap("summonButton")) << log.Text();
  EXPECT_TRUE(game->SeesDialog("HeroShardsDialog")) << log.Text();
}

TEST_F(TempleJourney, WinningAHeroEventCostsEnergyAndCountsProgress) {
  OpenHeroEvents(false, "hero_event_1", "hero_event_1_1");
  ASSERT_TRUE(SendTeam(*game)) << log.Text();
  const auto won = PlayToTheEnd(*game, *screen);
  ASSERT_TRUE(won) << log.Text();
  EXPECT_EQ(Balance("hero_event_energy"), 4);
  EXPECT_EQ(Map().GetHeroEventRegions().at(0)->highestNode, 1);
  EXPECT_EQ(ScreenDirector::Director().CurrentScreen()->ScreenKey(), "WorldMap")
      << "the old launch screen does not know that the floor can be raided now";

  OpenHeroEvents(false, "hero_event_1", "");
  ASSERT_TRUE(game->SeesScreen("HeroTemples") && game->Tap("rightButton")) << log.Text();
  realm.WithPlayers([](realm::Players& players) {
    players.Find(LocalPlayer().KesplayerGukey())->Earn("soft_currency", 1);  // refreshes the screen
  });
  game->driver.RunFor(1);
  EXPECT_TRUE(game->Front().Find("leftButton")->Get<engine::Button>()->Interactable())
      << "the second floor is still selected";
}

TEST_F(TempleJourney, AnEndedHeroEventClosesAndRefusesATeam) {
  OpenHeroEvents(false, "hero_event_1", "hero_event_1_1");
  ASSERT_TRUE(game->SeesScreen("MissionLaunch")) << log.Text();
  SkipTo(DayOfWeek::Saturday);
  ASSERT_TRUE(SendTeam(*game) && game->SeesDialog()) << log.Text();
  EXPECT_EQ(game->Reads("DialogMessage"), "This event has ended.");
  game->driver.RunFor(1);
  ASSERT_TRUE(game->Tap("ConfirmButton")) << log.Text();
  EXPECT_TRUE(game->Until([] { return !ScreenDirector::Director().IsScreenActive("HeroTemples"); })) << log.Text();
  EXPECT_TRUE(Session::Current().LoggedIn());
}

TEST_F(TempleJourney, TheMapFollowsTheDay) {
  realm.WithPlayers([](realm::Players& players) {
    realm::Player& player = *players.Find(LocalPlayer().KesplayerGukey());
    // Unlock the energy of the vault and the event of the path.
    OpenStoryRegion(player, "story_3").highestNode = 1;
    player.Of<realm::QuestLog>().quests["story_4_done"].state = realm::QuestState::Rewarded;
  });
  const auto showsEnergy = [] {
    return ScreenDirector::Director().CurrentScreen()->Object().Find("HeroVault")->ActiveInTree();
  };
  const auto island = [](const char* place, const char* part) {
    return WorldMapBoard::Kept().Get()->Find(place)->Find(part);
  };
  const auto title = [&](const char* place) { return island(place, "title")->Get<engine::Text>()->GetText(); };
  game->driver.RunFor(1);
  ASSERT_TRUE(game->Tap("backButton") && game->SeesMap()) << log.Text();
  game->driver.RunFor(1);
  EXPECT_EQ(title("heroVaultRegionsCtrl"), "Hero Vault") << "the same name as before the other screen";
  EXPECT_EQ(title("heroEventRegionsCtrl"), "The Runaway Kite");
  SkipTo(DayOfWeek::Monday);
  game->driver.RunFor(2);
  EXPECT_FALSE(showsEnergy()) << "the vault is closed";
  SkipTo(DayOfWeek::Tuesday);
  game->driver.RunFor(2);
  EXPECT_TRUE(showsEnergy()) << log.Text();
  EXPECT_FALSE(island("potaController", "festivalWidget")->ActiveSelf());
  SkipTo(DayOfWeek::Saturday);
  game->driver.RunFor(2);
  EXPECT_TRUE(island("potaController", "festivalWidget")->ActiveSelf()) << "an event has begun";
}

TEST_F(TempleJourney, NewShrinesAreAnnouncedEvenIfThePlayerGoesOnFighting) {
  int told = 0;
  const Subscription unlocked = EventManager::Listen<TempleUnlockedMessage>([&](const auto&) { ++told; });
  realm.WithPlayers([](realm::Players& players) {
    realm::Player& player = *players.Find(LocalPlayer().KesplayerGukey());
    QxWorldMap_UpdateStoryProgressMessage progress;
    progress.storyKey = "story_2";
    progress.storyRegion = player.map.storyRegions.at(1);
    for (const int won : {3, 4}) {
      progress.storyRegion.highestNode = won;
      player.Push(progress);
    }
  });
  game->driver.RunFor(1);
  ASSERT_TRUE(game->Tap("backButton") && game->SeesMap()) << log.Text();
  game->driver.RunFor(10);
  EXPECT_EQ(told, 1) << log.Text();
}

}  // namespace
}  // namespace corvane
