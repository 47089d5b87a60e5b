#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "features/ascension/AscensionCompleteController.h"
#include "features/ascension/StatAscensionPanel.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

class AscensionJourney : public testing::Test {
 protected:
  void Begin(const char* guild) {
    realm.emplace(realm::Realm::Options{.content = Game::Content(), .newPlayer = std::string(R"({
      "accountXp": 42000, )") + guild + R"("currencies": {"essence_fire_small": 500, "essence_fire_medium": 100,
        "essence_fire_large": 20, "essence_guild_small": 300},
      "heroes": [{"key": "knight_fire", "ascended": true}]})"});
    game.emplace(realm->LaunchRoot());
    ASSERT_TRUE(game->SeesMap()) << log.Text();
    game->driver.RunFor(1);
    ShowAscendedHero(Hero());
    game->driver.RunFor(1);
  }
  static const std::shared_ptr<Character>& Hero() { return LocalPlayer().getAllHeroes().front(); }
  /// The cell of Power.
  engine::SceneObject& Power() {
    return game->Front().Find("scrollView")->Get<ScrollViewContentController>()->GetCells().front()->Object();
  }
  void Tap(const char* part) {
    ASSERT_TRUE(engine::Touch::ClickOn(*Power().Find(part))) << part << '\n' << log.Text();
    game->driver.RunFor(1);
  }

  const LogLines log;
  std::optional<realm::Realm> realm;
  std::optional<Game> game;
};

TEST_F(AscensionJourney, AStatRisesStepByStepAsFarAsTheGuildAllows) {
  Begin(R"("guild": {"name": "Lamplighters"}, "perks": {"MaxAscensionLevel": 2, "MaxEnergy": 60, "EnergyPerMin": 1},)");
  const float power = Hero()->getStatValue(StatType::Power);
  EXPECT_FALSE(Power().Find("ascendButton")->ActiveInTree());
  Tap("statNameText");
  Tap("ascendButton");
  EXPECT_EQ(Hero()->getAscensionLevelForStat(StatType::Power), 1);
  EXPECT_GT(Hero()->getStatValue(StatType::Power), power);
  EXPECT_EQ(Power().Find("statBonusText")->Get<engine::Text>()->GetText(), "+2.5%");
  Tap("ascendButton");  // still open
  EXPECT_EQ(Hero()->getAscensionLevelForStat(StatType::Power), 2);
  EXPECT_FALSE(Power().Find("ascendButton")->ActiveInTree()) << "the guild must grow first";
  EXPECT_FALSE(Power().Find("Badge")->ActiveInTree());
}

}  // namespace
}  // namespace corvane
