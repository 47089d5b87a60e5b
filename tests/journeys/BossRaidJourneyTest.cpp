#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "features/corvaneraids/CorvaneRaidInfo.h"
#include "features/corvaneraids/CorvaneRaidManager.h"
#include "features/corvaneraids/CorvaneRaidScrollViewContentCell.h"
#include "gamedata/GameData.h"
#include "journeys/Game.h"
#include "protocol/corvaneraids.h"
#include "realm/Realm.h"
#include "support/LogLines.h"
#include "ui/lists/ScrollViewContentController.h"

namespace corvane {
namespace {

/// An officer whose guild hunts ravens.
struct BossRaidJourney : testing::Test {
  static bool Shows(const char* dialog) { return ScreenDirector::Director().IsDialogActive(dialog); }
  static bool IsAt(const char* screen) { return ScreenDirector::Director().IsScreenActive(screen); }
  static CorvaneRaidManager& Raids() { return LocalPlayer().Get<CorvaneRaidManager>(); }

  const LogLines log;
  realm::Realm realm{{.content = Game::Content(),
                      .newPlayer = engine::Files::ReadText("realm/players/experienced.json")}};
  Game game{realm.LaunchRoot()};
};

TEST_F(BossRaidJourney, Measure) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  for (const Row row : GameData::Current().corvaneRaidData) {
    QxCorvaneRaid_RaidBoss boss;
    boss.raidId = row.Key();
    const auto unit = GetCharacterForBoss(boss);
    std::cout << boss.raidId << " " << unit->getStatValue(StatType::HP) << " power " << unit->getStatValue(StatType::Power) << " armor " << unit->getStatValue(StatType::Armor) << "\n";
  }
  ScreenDirector::Director().PushScreenWithKey("CorvaneRaid");
  game.driver.RunFor(2);
  EXPECT_EQ(Raids().MaxBounties(), 3);
  std::cout << log.Text() << "\n";
}

}  // namespace
}  // namespace corvane
