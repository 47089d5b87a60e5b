#pragma once

#include "account/ClientAccountData.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/ui/Button.h"
#include "features/festivals/EventActions.h"
#include "features/worldmap/regions/CoopRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Random.h"
#include "journeys/Game.h"
#include "realm/RealmTest.h"
#include "support/LogLines.h"
#include "support/Weekday.h"

namespace corvane {

/// A guild member who is far enough in the story for the dungeon for two.
class CoopJourney : public testing::Test {
 protected:
  void SetUp() override {
    Random::Seed(1);
    SkipTo(DayOfWeek::Wednesday);
    Play();
  }
  /// Starts the game, or restarts it on the same device.
  void Play() {
    region = nullptr;
    game.reset();
    game.emplace(realm.LaunchRoot(), device.Path());
    ASSERT_TRUE(game->SeesMap()) << log.Text();
    game->driver.RunFor(1);
    region = LocalPlayer().Get<WorldMap>().GetCoopRegions().at(0);
  }

  bool SeesScreen(const char* key) { return game->SeesScreen(key); }
  bool SeesDialog(const char* key) { return game->SeesDialog(key); }
  static std::int64_t Balance(const char* currency) { return LocalPlayer().currency.getCurrency(currency); }

  void ChooseTeam() {
    for (const char* hero : {"-0", "-1", "-2", "-3", "-4"})
      ASSERT_TRUE(game->Tap((std::string("CharacterChooserScrollViewContentCell") + hero).c_str())) << log.Text();
  }
  bool CanConfirm() { return game->Front().Find("confirmButton")->Get<engine::Button>()->Interactable(); }

  /// Starts a raid of two runs.
  void BeginRaid() {
    PerformAction("worldmap|coop");
    ASSERT_TRUE(SeesScreen("TempleCoop2vBoss_new")) << log.Text();
    ASSERT_TRUE(game->Tap("launchAsyncButton")) << log.Text();
    ASSERT_TRUE(SeesScreen("MissionLaunchCoopAsync")) << log.Text();
    ChooseTeam();
    EXPECT_FALSE(CanConfirm()) << "no ally is selected yet";
    ASSERT_TRUE(game->Tap("saveTeamButton")) << log.Text();
    EXPECT_FALSE(game->Front().Find("saveTeamButton")->Get<engine::Button>()->Interactable())
        << "the team is saved already";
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
  const engine::TemporaryFolder device;
  std::optional<Game> game;
  std::shared_ptr<CoopRegion> region;
};

}  // namespace corvane
