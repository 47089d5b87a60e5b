#include "account/ClientAccountData.h"
#include "features/festivals/EventActions.h"
#include "features/quests/QuestDialogController.h"
#include "foundation/Clock.h"
#include "journeys/Game.h"
#include "realm/Realm.h"
#include "realm/game/QuestLog.h"
#include "realm/game/Rewards.h"
#include "support/LogLines.h"
#include "support/Weekday.h"

namespace corvane {
namespace {

/// The lantern festival lasts from Wednesday to the end of Saturday.
struct FestivalJourney : testing::Test {
  static bool Skips(int hours) {
    Clock::Skip(TimeSpan::FromHours(hours));
    return true;
  }
  static int HoursToEndOf(DayOfWeek day) {
    const DateTime now = Clock::UtcNow();
    const int days = (static_cast<int>(day) - static_cast<int>(now.Weekday()) + 7) % 7;
    return days * 24 + 24 - static_cast<int>((now - now.Date()).TotalHours());
  }
  static std::string Dialog() {
    const auto* dialog = ScreenDirector::Director().CurrentDialog();
    return dialog ? dialog->ScreenKey() : "";
  }
  bool HasButton() { return game.Front().Find("FestivalEventButtonController") != nullptr; }

  const bool isFestival = Skips(HoursToEndOf(DayOfWeek::Wednesday));  // it is Thursday
  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = R"({
      "daysAgo": 1, "accountXp": 2000, "heroes": [{"key": "knight_fire"}],
      "currencies": {"enchanted_ice_currency": 12},
      "storyRegions": [{"key": "story_1", "highestNode": 8, "completedDifficulties": ["story_diff01"]}, {"key": "story_2", "highestNode": 6}]})"}};
  Game game{realm.LaunchRoot()};
};

TEST_F(FestivalJourney, TheMapLeadsToTheFestivalUntilItEnds) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ASSERT_TRUE(game.SeesDialog()) << log.Text();  // the login calendar
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("ConfirmButton"));
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("FestivalEventButtonController"));
  ASSERT_TRUE(game.SeesDialog());
  game.driver.RunFor(0.5);
  EXPECT_EQ(Dialog(), "EventDialog_FestivalEvent");
  EXPECT_EQ(game.Reads("caption"), "Festival of Floating Lights");
  ASSERT_TRUE(game.Tap("first"));  // the first thing that it offers
  ASSERT_TRUE(game.Until([] { return ScreenDirector::Director().IsDialogActive("RewardInfo"); })) << log.Text();
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("close"));
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("button1"));
  EXPECT_TRUE(game.Until([] { return ScreenDirector::Director().IsScreenActive("Temples"); })) << log.Text();

  PerformAction("worldmap|quest|festival");
  ASSERT_TRUE(game.Until([] { return Dialog() == "Quests"; })) << log.Text();
  game.driver.RunFor(0.5);
  EXPECT_EQ(game.Reads("statusText"), "12 Frost Flowers");
  ScreenDirector::Director().PopDialog();

  ASSERT_TRUE(game.Until([&] { return HasButton(); }));
  Skips(HoursToEndOf(DayOfWeek::Saturday));
  game.driver.RunFor(2.5);
  EXPECT_FALSE(HasButton());
}

TEST_F(FestivalJourney, AnOpenQuestLogFollowsTheEndOfTheFestival) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  SkipTo(DayOfWeek::Saturday);
  const DateTime noon = Clock::UtcNow();
  Clock::Skip(noon.Date() + TimeSpan::FromHours(24) - noon - TimeSpan::FromSeconds(30));
  PerformAction("worldmap|quest|festival");
  const auto shows = [](int rows) {
    return [rows] {
      auto* quests = dynamic_cast<QuestDialogController*>(ScreenDirector::Director().CurrentDialog());
      return quests && quests->NumberOfCellsInTable() == rows;
    };
  };
  ASSERT_TRUE(game.Until(shows(1))) << log.Text();
  Clock::Skip(TimeSpan::FromSeconds(35));
  EXPECT_TRUE(game.Until(shows(7))) << "the tab has closed, so the daily quests are shown";

  SkipTo(DayOfWeek::Saturday);
  realm.WithPlayers([id = LocalPlayer().KesplayerGukey()](realm::Players& players) {
    Score(*players.Find(id), QxQuest_ObjectiveType::NodeDefeat, "story_1_1", 20);
  });
  SkipTo(DayOfWeek::Sunday);
  game.driver.RunFor(1);
  PerformAction("worldmap|quest|festival");
  EXPECT_TRUE(game.Until(shows(1))) << "the reward can still be claimed";
}

TEST_F(FestivalJourney, DialogsAfterALoginAppearOneByOne) {
  BuildConfig::Set("ENABLE_TIMED_DIALOGS", true);
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  realm.WithPlayers(
      [id = LocalPlayer().KesplayerGukey()](realm::Players& players) { Grant(*players.Find(id), {}, 300); });
  std::set<std::string> told;
  for (int i = 0; i < 3; ++i) {
    ASSERT_TRUE(game.SeesDialog()) << log.Text();
    game.driver.RunFor(1);
    told.insert(Dialog());
    ScreenDirector::Director().PopDialog();
    EXPECT_EQ(Dialog(), "") << "never two dialogs at once";
  }
  EXPECT_EQ(told, (std::set<std::string>{"AccountLevelUp", "EventDialog_FestivalEvent", "NewPlayerRewards"}));
  game.driver.RunFor(20);
  EXPECT_EQ(Dialog(), "");
}

}  // namespace
}  // namespace corvane
