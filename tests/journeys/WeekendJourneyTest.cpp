#include "account/ClientAccountData.h"
#include "features/festivals/EventActions.h"
#include "features/worldmap/board/WorldMapBoard.h"
#include "gamedata/ServerTables.h"
#include "gamedata/Timespans.h"
#include "journeys/Hands.h"
#include "protocol/copy.h"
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

TEST(RemainingTimes, RunWhileTheirScreenIsOpen) {
  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = *engine::Files::Read("realm/players/experienced.json")}};
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  Hands play{game, realm};
  struct {
    const char *place, *steps, *text;
    bool isWeekly;  ///< the next period begins at once
  } constexpr times[] = {
      {"HeroCraftingRecipes", "Limited", "limitedTimeRemaining", false},
      {"worldmap|arena", "", "seasonText", true},
      {"worldmap|temples", "", "leaderboardTimeoutText", true},
      {"genericLeaderboard|lantern_night", "", "eventText", false},
      {"HeroReuseSchedule", "", "TimeLeft", true},
  };
  for (const auto& [place, steps, text, isWeekly] : times) {
    SCOPED_TRACE(place);
    SkipTo(DayOfWeek::Saturday);
    ASSERT_TRUE(play.GetsBackToTheMap()) << play.Words();
    ASSERT_EQ(play.Do(place, steps), "") << play.Words();
    play.Settle();
    const std::string before = game.Reads(text);
    EXPECT_NE(before, "");
    Clock::Skip(TimeSpan::FromHours(2));
    game.driver.RunFor(1);
    EXPECT_NE(game.Reads(text), before);
    Clock::Skip(TimeSpan::FromDays(2));
    game.driver.RunFor(3);
    EXPECT_EQ(game.Front().Find(text)->ActiveInTree(), isWeekly);
  }

  SkipTo(DayOfWeek::Sunday);
  ASSERT_TRUE(play.GetsBackToTheMap()) << play.Words();
  ASSERT_EQ(play.Do("#heroVaultRegionsCtrl", ""), "") << play.Words();
  EXPECT_EQ(game.Reads("DialogMessage"), "It opens in 1d11h.");
  Clock::Skip(TimeSpan::FromHours(2));
  game.driver.RunFor(1);
  EXPECT_EQ(game.Reads("DialogMessage"), "It opens in 1d9h.");
  Clock::Skip(TimeSpan::FromDays(2));
  game.driver.RunFor(3);
  EXPECT_FALSE(ScreenDirector::Director().IsDialogActive("BasicDialog")) << "the vault is open";
}

TEST(Timetables, AreRenewedWhileTheGameStaysOpen) {
  const LogLines log;
  const realm::Realm realm{{.content = Game::Content()}};
  Game game(realm.LaunchRoot());
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  Clock::Skip(TimeSpan::FromDays(22));  // longer than any of them
  game.driver.RunFor(3);
  const DateTime now = ClientTime::CurrentTime();
  EXPECT_TRUE(std::ranges::any_of(GuildWarSchedules(), [&](const QxGuildWarScheduleData& war) {
    return ParseTimespanString(now, war.startTime) != Never;
  })) << "the next guild war";
  EXPECT_TRUE(std::ranges::any_of(std::array{"hero_vault_week_1", "hero_vault_week_2", "hero_vault_week_3"},
                                  [&](const char* week) { return IsTimeWithinTimespan(now, week); }))
      << "the heroes of the vault";
}

}  // namespace
}  // namespace corvane
