#include "account/ClientAccountData.h"
#include "account/items/Building.h"
#include "engine/Templates.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/sound/Sound.h"
#include "features/festivals/EventActions.h"
#include "features/outpost/BuildingController.h"
#include "features/outpost/OutpostScreenController.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "realm/game/Rewards.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

/// Far enough for the training yard, but not for the treasure vault.
constexpr const char* secondLevel = R"({"heroes": [{"key": "knight_fire"}], "accountXp": 500,
                                        "currencies": {"soft_currency": 12000}})";

std::int32_t LevelOf(const char* building) { return LocalPlayer().GetBuildingByBuildingKey(building)->GetLevel(); }

struct OutpostJourney : testing::Test {
  BuildingController& GoTo(Game& game, const char* building) {
    const auto isThere = [] { return ScreenDirector::Director().IsScreenActive("Outpost"); };
    if (!isThere()) {
      EXPECT_TRUE(game.SeesMap()) << log.Text();
      for (const char* key : {"Fusion", "ArtifactSummon"})
        if (!engine::Templates::Has(key)) engine::Templates::Register<ScreenController>(key);
      EXPECT_TRUE(game.Until([&] { return isThere() || (game.Tap("HudOutpost") && isThere()); })) << log.Text();
    }
    BuildingController* found = nullptr;
    EXPECT_TRUE(game.Until([&] {
      found = OutpostScreenController::findBuildingControllerForBuildingKey(building);
      return found && found->ActiveAndEnabled();
    })) << log.Text();
    return *found;
  }

  const LogLines log;
  const engine::TemporaryFolder device;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = secondLevel}};
};

TEST_F(OutpostJourney, ABuildingIsPaidForAndKept) {
  {
    Game game(realm.LaunchRoot(), device.Path());
    GoTo(game, "artifactSummon").DoClick();
    ASSERT_TRUE(game.SeesDialog());
    EXPECT_EQ(game.Reads("DialogMessage"), "Reach account level 15 and win every battle on Saltbell Reef.");
    ScreenDirector::Director().PopAllDialogs();

    const engine::SceneObject& lock = *GoTo(game, "heroCrafting").Object().Find("lockIcon");
    EXPECT_TRUE(lock.ActiveInTree());
    realm.WithPlayers([](realm::Players& players) {
      realm::Player& player = *players.Find(LocalPlayer().KesplayerGukey());
      player.Earn("soft_currency", 500000);
      Grant(player, {}, 40000);  // enough for level 20
    });
    EXPECT_TRUE(game.Until([&] { return !lock.ActiveInTree(); })) << log.Text();
    ScreenDirector::Director().PopAllDialogs();

    const std::int64_t before = LocalPlayer().currency.getCurrency("soft_currency");
    BuildingController& yard = GoTo(game, "fusion");
    PerformAction("outpost|fusion");  // the link that quests use
    ASSERT_TRUE(game.SeesDialog());
    game.driver.RunFor(0.5);  // until the dialog has opened fully
    ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
    ASSERT_TRUE(game.Until([] { return LevelOf("fusion") == 1; })) << log.Text();
    EXPECT_LT(LocalPlayer().currency.getCurrency("soft_currency"), before);
    ScreenDirector::Director().PopAllDialogs();
    game.driver.RunFor(1);
    ASSERT_TRUE(engine::Touch::ClickOn(*GoTo(game, "heroCrafting").Object().Find("buildTooltip"))) << log.Text();
    ASSERT_TRUE(game.SeesDialog("UpgradeBuilding"));
    realm.Disturb(realm::Fault::Parse("hangup=done:QxBuilding_UpgradeRequest"));
    ASSERT_TRUE(game.Tap("ConfirmButton")) << log.Text();
    EXPECT_TRUE(game.Until([] { return LevelOf("heroCrafting") == 1; })) << log.Text();
    EXPECT_FALSE(ScreenDirector::Director().IsDialogActive("UpgradeBuilding")) << "it would offer the next level";
    yard.DoClick();
    EXPECT_TRUE(game.Until([] { return ScreenDirector::Director().IsScreenActive("Fusion"); })) << log.Text();
  }
  Game game(realm.LaunchRoot(), device.Path());
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  EXPECT_EQ(LevelOf("fusion"), 1);
}

TEST_F(OutpostJourney, TheBackButtonLeadsToTheMapAfterALink) {
  Game game(realm.LaunchRoot(), device.Path());
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  const auto music = [] { return engine::Sound::Current().Playing(); };
  ASSERT_TRUE(game.Until([&] { return music().size() == 1 && music()[0].level == 1; })) << log.Text();
  const engine::SoundClipPtr track = music()[0].clip;
  PerformAction("outpost|equipment");
  ASSERT_TRUE(game.SeesScreen("Equipment")) << log.Text();
  ASSERT_TRUE(game.Tap("backButton"));
  ASSERT_TRUE(game.SeesScreen("Outpost")) << log.Text();
  ASSERT_TRUE(game.Tap("backButton"));
  EXPECT_TRUE(game.SeesMap()) << log.Text();
  game.driver.RunFor(1);
  EXPECT_TRUE(music().size() == 1 && music()[0].clip == track) << "music must not restart on each screen";
}

}  // namespace
}  // namespace corvane
