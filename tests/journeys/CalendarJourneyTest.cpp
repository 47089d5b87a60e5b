#include "account/ClientAccountData.h"
#include "features/rewards/DailyLoginRewardsManager.h"
#include "journeys/Game.h"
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

}  // namespace
}  // namespace corvane
