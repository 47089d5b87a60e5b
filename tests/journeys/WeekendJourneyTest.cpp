#include "account/ClientAccountData.h"
#include "features/festivals/EventActions.h"
#include "features/worldmap/board/WorldMapBoard.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "support/LogLines.h"
#include "support/Weekday.h"
#include "ui/screens/KeptBoard.h"

namespace corvane {
namespace {

struct WeekendJourney : testing::Test {
  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = R"({"currencies": {"basic_scroll": 90}})"}};
  std::optional<Game> game;
};

TEST_F(WeekendJourney, TheLeaderOfTheLanternNightSeesTheirReward) {
  SkipTo(DayOfWeek::Saturday);
  game.emplace(realm.LaunchRoot());
  ASSERT_TRUE(game->SeesMap()) << log.Text();
  realm.WithPlayers(
      [](realm::Players& players) { players.Find(LocalPlayer().KesplayerGukey())->Pay("basic_scroll", 80); });
  PerformAction("genericLeaderboard|lantern_night");
  game->driver.RunFor(2);
  engine::SceneObject* best = game->Front().Find("GenericEventLeaderboardContentCell-0");
  ASSERT_TRUE(best) << log.Text();
  EXPECT_TRUE(best->Find("highlightFrame")->ActiveInTree());
  EXPECT_EQ(best->Find("pointsText")->Get<engine::Text>()->GetText(), "Points: 80");
  EXPECT_TRUE(best->Find("reward1")->ActiveInTree());
  EXPECT_NE(game->Reads("eventText"), "");
  EXPECT_FALSE(game->Tap("2")) << "a player without a guild has no guild tab";
}

TEST(MapIcons, ShowWhereAnEventIsOn) {
  const LogLines log;
  const realm::Realm realm{{.content = Game::Content(), .newPlayer = R"({"quests": {"rewarded": ["story_4_done"]}})"}};
  SkipTo(DayOfWeek::Saturday);
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  const auto shows = [](const char* place, const char* icon) {
    return WorldMapBoard::Kept().Get()->Find(place)->Find(icon)->ActiveSelf();
  };
  ASSERT_TRUE(game.Until([] { return WorldMapBoard::Kept().Get() != nullptr; })) << log.Text();
  EXPECT_TRUE(shows("potaController", "festivalWidget")) << "its third rank is open at weekends";
  EXPECT_FALSE(shows("guildWarController", "festivalWidget"));
  EXPECT_FALSE(shows("torvelController", "widget"));
}

}  // namespace
}  // namespace corvane
