#include "account/ClientAccountData.h"
#include "features/rewards/DailyLoginRewardsManager.h"
#include "foundation/Clock.h"
#include "journeys/Battles.h"
#include "realm/Realm.h"
#include "realm/game/Calendars.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

struct CalendarJourney : testing::Test {
  static std::string Dialog() {
    const auto* dialog = ScreenDirector::Director().CurrentDialog();
    return dialog ? dialog->ScreenKey() : "";
  }
  bool IsStamped(const char* day) { return game.Front().Find(day)->Find("collectedStamp")->ActiveSelf(); }
  /// The game stays open, and nobody taps.
  void LeaveAloneFor(int days) {
    for (; days > 0; --days) {
      Clock::Skip(TimeSpan::FromDays(1));
      game.driver.RunFor(5);
    }
  }
  std::int64_t GoldOnServer() {
    return realm.WithPlayers(
        [](realm::Players& players) { return players.Find(LocalPlayer().KesplayerGukey())->Balance("soft_currency"); });
  }

  const LogLines log;
  realm::Realm realm{
      {.content = Game::Content(), .newPlayer = engine::Files::Read("realm/players/returning.json").value()}};
  Game game{realm.LaunchRoot()};
};

TEST_F(CalendarJourney, ReturningPlayersGetOneGiftADay) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ASSERT_TRUE(game.SeesDialog()) << log.Text();
  EXPECT_EQ(Dialog(), "NewPlayerRewards");
  game.driver.RunFor(2);
  EXPECT_TRUE(IsStamped("day1"));
  EXPECT_FALSE(IsStamped("day2"));
  EXPECT_EQ(GoldOnServer(), 70000);

  ASSERT_TRUE(game.Tap("ConfirmButton"));
  LocalPlayer().Get<DailyLoginRewardsManager>().RequestCalendarReward();  // asked again, as after a lost connection
  game.driver.RunFor(10);
  EXPECT_EQ(Dialog(), "");
  EXPECT_EQ(GoldOnServer(), 70000);
}

TEST_F(CalendarJourney, EachMidnightBringsAGiftEvenIfNobodyLooks) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ASSERT_TRUE(game.SeesDialog()) << log.Text();
  realm.Disturb(realm::Fault::Parse("garble:QxDailyLoginRewards_RewardsDataRequest"));  // the second day's answer
  LeaveAloneFor(2);
  EXPECT_EQ(LocalPlayer().currency.getCurrency("hard_currency"), 600) << "the gift of the third day";

  ASSERT_TRUE(game.Tap("ConfirmButton"));
  ASSERT_TRUE(game.SeesDialog()) << "the new gifts are shown";
  EXPECT_TRUE(IsStamped("day2"));
  EXPECT_TRUE(IsStamped("day3"));
  EXPECT_FALSE(IsStamped("day4"));
  game.driver.RunFor(2);
  ASSERT_TRUE(game.Tap("ConfirmButton"));
  game.driver.RunFor(3);
  EXPECT_EQ(Dialog(), "") << "both gifts were shown at once";
}

TEST_F(CalendarJourney, GiftsOfANewDayWaitForTheEndOfTheBattle) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  ASSERT_TRUE(game.SeesDialog("NewPlayerRewards")) << log.Text();
  ASSERT_TRUE(game.Tap("ConfirmButton"));
  ASSERT_TRUE(game.Until([&] { return game.TapOnMap("story_1"); })) << log.Text();
  game.driver.RunFor(1);
  ASSERT_TRUE(OpenBattle(game)) << log.Text();
  ASSERT_TRUE(game.SeesScreen("MissionLaunch")) << log.Text();
  ASSERT_TRUE(game.Tap("CharacterChooserScrollViewContentCell-0"));
  ASSERT_TRUE(game.Tap("confirmButton"));
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("ConfirmButton")) << "the team has only one hero";
  ASSERT_TRUE(game.SeesScreen("Combat")) << log.Text();
  LeaveAloneFor(1);
  EXPECT_TRUE(ScreenDirector::Director().IsScreenActive("Combat"));
  EXPECT_EQ(Dialog(), "");

  ScreenDirector::Director().ReplaceRootScreenWithKey("WorldMap");
  ASSERT_TRUE(game.SeesDialog("NewPlayerRewards")) << log.Text();
  EXPECT_TRUE(IsStamped("day2"));
}

}  // namespace
}  // namespace corvane
