#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "engine/ui/Button.h"
#include "features/coop/QxCoopTask.h"
#include "features/festivals/EventActions.h"
#include "features/worldmap/regions/CoopRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Clock.h"
#include "foundation/Random.h"
#include "foundation/TimeTools.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

/// A member of a guild to whom the story has opened the dungeon for two.
class CoopJourney : public testing::Test {
 protected:
  void SetUp() override {
    Random::Seed(1);
    const auto now = Clock::UtcNow();
    Clock::Skip(TimeTools::GetNextDateForDayOfWeek(now, DayOfWeek::Wednesday, 12) - now);
    game.emplace(realm.LaunchRoot());
    ASSERT_TRUE(game->SeesMap()) << log.Text();
    game->driver.RunFor(1);
    region = LocalPlayer().Get<WorldMap>().GetCoopRegions().at(0);
  }

  bool SeesScreen(const char* key) {
    const bool shows = game->Until([key] { return ScreenDirector::Director().IsScreenActive(key); });
    game->driver.RunFor(1);
    return shows;
  }
  bool SeesDialog(const char* key) {
    const bool shows = game->Until([key] { return ScreenDirector::Director().IsDialogActive(key); });
    game->driver.RunFor(1);
    return shows;
  }
  static std::int64_t Balance(const char* currency) { return LocalPlayer().currency.getCurrency(currency); }

  /// From the island to a raid of two runs, until it can be watched.
  void BeginRaid() {
    PerformAction("worldmap|coop");
    ASSERT_TRUE(SeesScreen("TempleCoop2vBoss_new")) << log.Text();
    ASSERT_TRUE(game->Tap("launchAsyncButton")) << log.Text();
    ASSERT_TRUE(SeesScreen("MissionLaunchCoopAsync")) << log.Text();
    for (const char* hero : {"-0", "-1", "-2", "-3", "-4"})
      ASSERT_TRUE(game->Tap((std::string("CharacterChooserScrollViewContentCell") + hero).c_str())) << log.Text();
    EXPECT_FALSE(game->Front().Find("confirmButton")->Get<engine::Button>()->Interactable()) << "nobody comes along";
    ASSERT_TRUE(game->Tap("allyHeroes")) << log.Text();
    game->driver.RunFor(1);
    ASSERT_TRUE(game->Tap("playerNameTMP")) << log.Text();
    ASSERT_TRUE(game->Tap("confirmButton")) << log.Text();
    ASSERT_TRUE(SeesDialog("RaidAmount")) << log.Text();
    ASSERT_TRUE(game->Tap("ConfirmButton")) << log.Text();
  }

  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = R"({
    "airships": 1, "guild": {"name": "Lamplighters"}, "perks": {"RaidAmountLimit": 3},
    "currencies": {"coop_dungeon_energy": 2, "hard_currency": 100},
    "storyRegions": [{"key": "story_3", "highestNode": 8, "completedDifficulties": ["story_diff01"]}],
    "dungeons": [{"key": "coop_dungeon_1", "floors": 2}],
    "heroes": [{"key": "knight_fire", "stars": 5, "level": 50}, {"key": "pistoleer_fire", "stars": 5, "level": 50},
               {"key": "mossback_nature", "stars": 5, "level": 50}, {"key": "reedbow_nature", "stars": 5, "level": 50},
               {"key": "lampwright_water", "stars": 5, "level": 50}]})"}};
  std::optional<Game> game;
  std::shared_ptr<CoopRegion> region;
};

TEST_F(CoopJourney, AnAllysTeamFliesAlongOnRaids) {
  BeginRaid();
  ASSERT_TRUE(SeesDialog("CoopRaid")) << log.Text();
  const auto task = region->coopTask();
  ASSERT_TRUE(task);
  EXPECT_EQ(task->GetRaidSegments().size(), 2u);
  EXPECT_EQ(Balance("coop_dungeon_energy"), 0);
  EXPECT_TRUE(LocalPlayer().firstAvailableAirshipID(BusyContext::RiftExploreMission).IsEmpty());
  EXPECT_FALSE(game->Tap("claimRewardsBtn"));

  ASSERT_TRUE(game->Tap("speedUpButton")) << log.Text();
  game->driver.RunFor(1);
  ASSERT_TRUE(game->Tap("ConfirmButton")) << log.Text();
  ASSERT_TRUE(game->Until([&] { return task->IsComplete(); })) << log.Text();
  EXPECT_EQ(Balance("hard_currency"), 100 - 2 * 5);
  const std::int64_t gold = Balance("soft_currency");
  game->driver.RunFor(2);
  ASSERT_TRUE(game->Tap("claimRewardsBtn")) << log.Text();
  ASSERT_TRUE(SeesScreen("TempleCoop2vBoss_new")) << log.Text();
  EXPECT_GT(Balance("soft_currency"), gold);
  EXPECT_FALSE(region->coopTask());
  EXPECT_EQ(region->GetHighestPlayableNodeIndex(), 2) << "raids open no floors";
  EXPECT_FALSE(LocalPlayer().firstAvailableAirshipID(BusyContext::RiftExploreMission).IsEmpty());
}

TEST_F(CoopJourney, TwoFightTheirWayDownTogether) {
  PerformAction("worldmap|coop");
  ASSERT_TRUE(SeesScreen("TempleCoop2vBoss_new")) << log.Text();
  ASSERT_TRUE(game->Tap("moreDifficultButton")) << log.Text();  // the last floor that was won comes first
  ASSERT_TRUE(game->Tap("enterButton")) << log.Text();
  ASSERT_TRUE(SeesScreen("MissionLaunchCoop2VBoss")) << log.Text();
  const auto canBeReady = [&] { return game->Front().Find("confirmButton")->Get<engine::Button>()->Interactable(); };
  for (const char* hero : {"-0", "-1", "-2", "-3", "-4"})
    ASSERT_TRUE(game->Tap((std::string("CharacterChooserScrollViewContentCell") + hero).c_str())) << log.Text();
  EXPECT_FALSE(canBeReady()) << "alone";
  ASSERT_TRUE(game->Until(canBeReady)) << log.Text();
  game->driver.RunFor(2);
  ASSERT_TRUE(game->Tap("confirmButton")) << log.Text();
  ASSERT_TRUE(SeesDialog("CoopSyncResultsDialog")) << log.Text();
  EXPECT_EQ(Balance("coop_dungeon_energy"), 1);
  ASSERT_EQ(region->coopTask()->record().result, QxMission_MissionResult::Victory);
  EXPECT_EQ(region->GetHighestPlayableNodeIndex(), 3);
  const std::int64_t gold = Balance("soft_currency");
  ASSERT_TRUE(game->Tap("doneButton")) << log.Text();
  ASSERT_TRUE(SeesScreen("TempleCoop2vBoss_new")) << log.Text();
  EXPECT_GT(Balance("soft_currency"), gold);
  EXPECT_FALSE(region->coopTask());
}

}  // namespace
}  // namespace corvane
