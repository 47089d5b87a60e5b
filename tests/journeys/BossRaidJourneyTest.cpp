#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "features/corvaneraids/CorvaneRaidInfo.h"
#include "features/corvaneraids/CorvaneRaidManager.h"
#include "features/worldmap/board/RiftUnlockController.h"
#include "foundation/Culture.h"
#include "gamedata/GameData.h"
#include "journeys/Game.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"
#include "protocol/guild.h"
#include "protocol/leaderboard.h"
#include "realm/Realm.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

/// An officer whose guild hunts ravens.
struct BossRaidJourney : testing::Test {
  static bool Shows(const char* dialog) { return ScreenDirector::Director().IsDialogActive(dialog); }
  static CorvaneRaidManager& Raids() { return LocalPlayer().Get<CorvaneRaidManager>(); }
  static std::int64_t Feathers() { return LocalPlayer().currency.getCurrency("corvane_raid_skill"); }

  bool Sees(const char* screen) { return game.SeesScreen(screen); }
  bool SeesDialog(const char* dialog) { return game.SeesDialog(dialog); }
  /// Confirms the message in front and returns its title.
  std::string IsTold() {
    if (!SeesDialog("BasicDialog")) return "nothing";
    const std::string title = game.Reads("DialogTitleText");
    game.Tap("ConfirmButton");
    game.driver.RunFor(1);
    return title;
  }
  void Cheat(const char* code) {
    QxCorvaneRaid_CheatRequest request;
    request.cheatCode = code;
    CommsManager::Instance().SendServerMessage(request);
    game.driver.RunFor(1);
  }
  engine::SceneObject* Floor(int floor) {
    return game.Front().Find("CorvaneRaidScrollViewContentCell-" + std::to_string(floor));
  }
  bool TapOn(engine::SceneObject* around, const char* part) {
    engine::SceneObject* found = around ? around->Find(part) : nullptr;
    return found && engine::Touch::ClickOn(*found);
  }
  /// Goes from the map to the list of bosses.
  void OpenHunt() {
    ASSERT_TRUE(game.SeesMap()) << log.Text();
    game.driver.RunFor(1);
    WorldMapBoard::Kept().Get()->Find("corvaneRaidRegionController")->Get<RiftUnlockController>()->OnClick();
    ASSERT_TRUE(Sees("CorvaneRaid")) << log.Text();
  }
  /// Goes from the map to the launch screen and fills the team.
  void GoHunting() {
    OpenHunt();
    ASSERT_TRUE(TapOn(Floor(0), "btnRaid")) << log.Text();
    EXPECT_EQ(IsTold(), "A small guild");
    EXPECT_EQ(IsTold(), "Wake the raven?");
    ASSERT_TRUE(Sees("CorvaneRaidBounties")) << log.Text();
    ASSERT_TRUE(game.Tap("summonButton")) << log.Text();
    ASSERT_TRUE(game.Until([] { return Raids().Bounties().size() == 1; })) << log.Text();
    game.driver.RunFor(4);
    ASSERT_TRUE(game.Tap("goButton")) << log.Text();
    ASSERT_TRUE(Sees("CorvaneRaidMissionLaunch")) << log.Text();
    ASSERT_TRUE(game.Tap("autoFill")) << log.Text();
    game.driver.RunFor(2);
  }

  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = *engine::Files::Read("realm/players/experienced.json")}};
  Game game{realm.LaunchRoot()};
};

TEST_F(BossRaidJourney, AnAttackCountsAndNeighboursDefeatTheBoss) {
  GoHunting();
  const std::int64_t full = Raids().CurrentBoss().hp;
  const std::vector<QxGukey> resting = LocalPlayer().getOccupiedItemIDsByContext(BusyContext::CorvaneRaid);
  EXPECT_TRUE(resting.empty());
  ASSERT_TRUE(game.Tap("confirmButton")) << log.Text();
  ASSERT_TRUE(SeesDialog("CorvaneRaidBountyResults")) << log.Text();
  EXPECT_EQ(game.Reads("amt_battleDamage"), Culture::Current().Format("{0:N0}", {full - Raids().CurrentBoss().hp}));
  EXPECT_EQ(LocalPlayer().getOccupiedItemIDsByContext(BusyContext::CorvaneRaid).size(), 5u);
  EXPECT_TRUE(LocalPlayer().getOccupiedItemIDsByContext(BusyContext::GuildWar).empty())
      << "they rest for the hunt only";
  ASSERT_TRUE(game.Tap("done"));
  ASSERT_TRUE(Sees("CorvaneRaidBounties")) << log.Text();

  Cheat("near_kill_boss");
  EXPECT_FALSE(Shows("CorvaneRaidBossDefeated"));
  const std::int64_t feathers = Feathers();
  game.driver.RunFor(300);
  ASSERT_TRUE(SeesDialog("CorvaneRaidBossDefeated")) << log.Text();
  EXPECT_EQ(game.Reads("amt_leaderboardPosition"), "1");
  EXPECT_EQ(Feathers() - feathers, 100) << "the reward for the first place";
  ASSERT_TRUE(game.Tap("done"));
  game.driver.RunFor(1);
  EXPECT_FALSE(ScreenDirector::Director().CurrentDialog()) << "shown only once";
  EXPECT_EQ(game.Reads("bossHealthText"), "0%");

  // The next boss opens after a pause.
  ASSERT_TRUE(game.Tap("backButton"));
  ASSERT_TRUE(Sees("CorvaneRaid")) << log.Text();
  const auto isOpen = [&] { return Floor(1)->Find("btnRaid")->Get<engine::Button>()->Interactable(); };
  EXPECT_FALSE(isOpen());
  game.driver.RunFor(120);
  EXPECT_TRUE(isOpen()) << log.Text();
  ASSERT_TRUE(TapOn(Floor(0), "btnResult")) << log.Text();
  ASSERT_TRUE(Sees("CorvaneRaidBossResults")) << log.Text();
  ASSERT_TRUE(game.Tap("globalLeaderboard"));
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("rewards"));
  game.driver.RunFor(1);
}

TEST_F(BossRaidJourney, DefeatingTheBossIsReportedAfterTheResultOfTheAttack) {
  GoHunting();
  Cheat("near_kill_boss");
  ASSERT_TRUE(game.Tap("confirmButton")) << log.Text();
  ASSERT_TRUE(SeesDialog("CorvaneRaidBountyResults")) << log.Text();
  game.driver.RunFor(5);
  EXPECT_EQ(ScreenDirector::Director().DialogsOnStack().size(), 1u);
  EXPECT_EQ(game.Reads("bossHPLabel"), "0%");
  EXPECT_EQ(Raids().Tasks().front().request.damageDone, 1) << "damage cannot exceed the remaining health";
  EXPECT_FALSE(log.Contain("Cannot start a routine on an inactive object")) << log.Text();
  ASSERT_TRUE(game.Tap("done"));
  ASSERT_TRUE(SeesDialog("CorvaneRaidBossDefeated")) << log.Text();
}

TEST_F(BossRaidJourney, AnAttackWithAnUnreadableAnswerCountsOnce) {
  GoHunting();
  const std::int64_t full = Raids().CurrentBoss().hp;
  realm.Disturb({.kind = realm::Fault::Kind::Garble, .request = &QxCorvaneRaid_RaidRequest::Class});
  ASSERT_TRUE(game.Tap("confirmButton")) << log.Text();
  EXPECT_EQ(IsTold(), "That did not work") << log.Text();
  ASSERT_TRUE(Sees("CorvaneRaidBounties")) << "its bounty is used up. " << log.Text();
  EXPECT_TRUE(Raids().Bounties().empty());
  EXPECT_EQ(Raids().Tasks().size(), 1u);
  EXPECT_LT(Raids().CurrentBoss().hp, full);
}

TEST_F(BossRaidJourney, AnAttackLostWithTheConnectionCanBeRepeated) {
  GoHunting();
  realm.Disturb({.kind = realm::Fault::Kind::HangUp, .request = &QxCorvaneRaid_RaidRequest::Class});
  ASSERT_TRUE(game.Tap("confirmButton")) << log.Text();
  EXPECT_EQ(IsTold(), "That did not work") << log.Text();
  game.driver.RunFor(10);
  ASSERT_TRUE(Sees("CorvaneRaidMissionLaunch")) << log.Text();
  ASSERT_TRUE(game.Tap("confirmButton")) << log.Text();
  EXPECT_TRUE(SeesDialog("CorvaneRaidBountyResults")) << log.Text();
}

TEST_F(BossRaidJourney, DefeatingAllBossesStartsTheHuntAgain) {
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  const std::size_t floors = GameData::Current().corvaneRaidData.Size();
  for (std::size_t i = 0; i < floors; ++i) {
    if (i == floors - 1) OpenHunt();
    Cheat("near_kill_boss");
    Cheat("small_damage");
  }
  EXPECT_EQ(Raids().CurrentBoss().hp, 0) << log.Text();
  ScreenDirector::Director().PopAllDialogs();
  game.driver.RunFor(1);
  EXPECT_FALSE(Floor(static_cast<int>(floors) - 1)->Find("btnRaid")->ActiveInTree()) << "the last boss has fallen";
  ASSERT_TRUE(game.Tap("backButton"));
  game.driver.RunFor(150);
  ScreenDirector::Director().PopAllDialogs();
  GoHunting();
  EXPECT_EQ(Raids().CurrentBoss().hp, Raids().CurrentBoss().maxHp);

  Cheat("small_damage");
  game.driver.RunFor(100);
  Cheat("near_kill_boss");
  Cheat("small_damage");
  ASSERT_TRUE(SeesDialog("CorvaneRaidBossDefeated")) << log.Text();
  const std::string time = game.Reads("amt_completeTime");
  EXPECT_NE(game.Reads("amt_globalBestCompleteTime"), time) << "a slower hunt must not replace the best time";
  ASSERT_TRUE(game.Tap("done"));
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("backButton"));
  ASSERT_TRUE(Sees("CorvaneRaidBounties")) << log.Text();
  EXPECT_EQ(game.Reads("timeElapsedText"), time) << "the duration of this hunt";
}

TEST_F(BossRaidJourney, ANewDayBringsAWarrantAndADismissalClosesTheHunt) {
  GoHunting();
  ASSERT_TRUE(game.Tap("backButton"));
  ASSERT_TRUE(Sees("CorvaneRaidBounties")) << log.Text();
  const auto warrants = [] { return LocalPlayer().currency.getCurrency("raid_bounty_free_core"); };
  const std::int64_t before = warrants();
  Clock::Skip(ClientTime::TimeTillNextRollover());
  EXPECT_TRUE(game.Until([&] { return warrants() == before + 1; })) << log.Text();
  ASSERT_TRUE(game.Tap("goButton")) << log.Text();
  ASSERT_TRUE(Sees("CorvaneRaidMissionLaunch")) << log.Text();

  realm.WithPlayers([](realm::Players& players) {
    realm::Player& player = *players.Find(LocalPlayer().KesplayerGukey());
    players.guilds.Leave(player);
    player.Push(QxGuild_GuildMembershipChangedMessage());
  });
  const auto isOnMap = [] { return ScreenDirector::Director().CurrentScreen()->ScreenKey() == "WorldMap"; };
  EXPECT_TRUE(game.Until(isOnMap)) << log.Text();
}

TEST_F(BossRaidJourney, NeighboursKeepHuntingAfterAMemberLeavesAndReturns) {
  OpenHunt();
  realm.Disturb({.kind = realm::Fault::Kind::Delay, .request = &QxLeaderboard_GetRankRequest::Class, .seconds = 3});
  Cheat("small_damage");
  EXPECT_TRUE(Floor(0)->Find("hpRoot")->ActiveInTree()) << "the health stays visible while the ranking loads";
  realm.WithPlayers([&](realm::Players& players) {
    realm::Player& player = *players.Find(LocalPlayer().KesplayerGukey());
    QxGuild& guild = players.guilds.Of(player);
    players.guilds.Leave(player);
    player.After(310,
                 [&players, &guild](realm::Player& its) { players.guilds.Join(its, guild, QxGuild_Grade::officer); });
  });
  game.driver.RunFor(320);
  Cheat("small_damage");
  const std::int64_t left = Raids().CurrentBoss().hp;
  game.driver.RunFor(310);
  EXPECT_LT(Raids().CurrentBoss().hp, left) << log.Text();
}

}  // namespace
}  // namespace corvane
