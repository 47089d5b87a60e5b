/*
 * Runs the options of the testers' menu against a realm started for the test, and checks the
 * message an option shows as well as the state it leaves in the account, the map, the clock or the
 * log. The tests built on TesterJourney begin on the open Debug screen; they use Do where the
 * answer is a dialog and Choose where the effect shows elsewhere. An option is found only while
 * its category is listed, so a tap on "items" or "other" comes before the options of that
 * category. The guild test starts a realm with another player and runs its options straight from
 * DebugManager.
 */
#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/PlayerGuild.h"
#include "battle/units/Character.h"
#include "debug/DebugManager.h"
#include "features/festivals/EventActions.h"
#include "features/pathoftheancients/PathOfTheAncientsData.h"
#include "features/quests/QuestInstance.h"
#include "features/quests/QuestManager.h"
#include "features/worldmap/regions/StoryRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "gamedata/GameData.h"
#include "gamedata/GuildLookups.h"
#include "journeys/Battles.h"
#include "journeys/TesterMenu.h"
#include "net/ClientTime.h"

namespace corvane {
namespace {

TEST_F(TesterJourney, GivesItemsAndUnlocksStories) {
  EXPECT_EQ(Do("Unlock All Stories"), "All Story Regions Unlocked");
  // The reference is kept across both options, so the checks after "lock" read the same map in its
  // new state.
  const WorldMap& map = LocalPlayer().Get<WorldMap>();
  for (const Row row : GameData::Current().storyRegionData)
    EXPECT_TRUE(map.HasStoryNodeUnlocked(row.Key(), 0)) << row.Key();
  EXPECT_EQ(Do("Unlock All Stories", "lock"), "All Story Regions Locked");
  // Locking does not empty the list: one region stays active.
  EXPECT_EQ(map.ActiveStoryRegions().size(), 1u);

  // Do leaves its message open. Choose would close it, but a direct tap on a category has no such
  // step, so the dialog has to go first.
  ScreenDirector::Director().PopAllDialogs();
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("items"));
  game.driver.RunFor(0.5);
  const std::size_t before = LocalPlayer().getAllHeroes().size();
  // The words are the hero's key, stars, level and an optional rank, here r2. No count is typed,
  // and the answer reports x1; the case below with x3 but no rank reports rank1.
  EXPECT_EQ(Do("Award a Hero", "knight_fire_a 6 60 r2"),
            "Awarded knight_fire_a: 6* lvl60 rank2 max:True artifact:False x1");
  const auto heroes = LocalPlayer().getAllHeroes();
  ASSERT_EQ(heroes.size(), before + 1);
  // std::ranges::max needs a range that is not empty. The size check above guarantees this, since
  // before + 1 is at least 1.
  const auto strongest = std::ranges::max(heroes, {}, [](const auto& hero) { return hero->Stars; });
  EXPECT_EQ(strongest->Stars, 6);
  EXPECT_EQ(strongest->Level(), 60);

  // Accepted and refused input stand side by side, and the whole message is compared, so a change
  // in wording needs a change here too.
  const struct {
    const char *option, *typed, *says;
  } cases[] = {
      {"Award a Hero", "knight_fire 3 40", "Don't think you want to make a 3* lvl40 character.."},
      {"Award a Hero", "knight_fire 6 60 x3",
       "If it worked, you should have been\nAwarded knight_fire: 6* lvl60 rank1 max:False artifact:False x3"},
      {"Add Currency", "7 pvpblades", "You were awarded 7 currency."},
      {"Add Currency", "7 nonsense", "There is no currency \"nonsense\"."},
      {"Grant Jewel", "powerFlat", "You got some test jewels to play with."},
      {"Grant Equipment Item", "power_helm 9", "You got some test equipment to play with."},
      {"award items", "inkwitch_artifact", "You were awarded items inkwitch_artifact"},
      {"award items", "nonsense", "You were not awarded items nonsense"},
  };
  for (const auto& [option, typed, says] : cases) EXPECT_EQ(Do(option, typed), says) << option << ' ' << typed;
  // Only the row with "7 pvpblades" may add to this balance; the row with the unknown currency
  // must leave it alone.
  EXPECT_EQ(LocalPlayer().currency.getCurrency("pvpblades"), 7);
  // The amount options are picked by their titles, so a new one beginning with "Add " or "Award
  // All" is tested without an entry here. "Add Currency" is left out because it needs a currency's
  // name after the number.
  for (const DebugOption& option : DebugManager::DebugOptions("items")) {
    const bool isAmount = option.Title.starts_with("Add ") || option.Title.starts_with("Award All");
    if (!isAmount || option.Title == "Add Currency") continue;
    EXPECT_TRUE(Do(option.Title, "2").starts_with("You were awarded 2 ")) << option.Title;
  }
}

TEST_F(TesterJourney, ReachesTheLastIslandAndTheNextDayAtOnce) {
  Do("Unlock All Stories");
  ScreenDirector::Director().PopAllDialogs();
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("items"));
  Do("Award a Hero", "knight_fire_a 6 60 r2 x5");
  const std::size_t before = LocalPlayer().getAllHeroes().size();
  ASSERT_TRUE(game.Until([&] { return LocalPlayer().getAllHeroes().size() >= before; }));
  ScreenDirector::Director().PopAllDialogs();
  // Closing the Debug screen brings the map back to the front. Dialogs are closed once more a
  // second later, to catch those that open with the map.
  ScreenDirector::Director().PopScreen();
  ASSERT_TRUE(game.SeesMap());
  game.driver.RunFor(1);
  ScreenDirector::Director().PopAllDialogs();
  game.driver.RunFor(1);

  // The screen has to be the current host before the action leads into a battle, because
  // PlayToTheEnd follows the battle through it. It is taken out again before the results are
  // asserted, as a failing ASSERT leaves the test at once.
  const auto screen = std::make_shared<BriefScreen>();
  BattleHost::SetCurrent(screen);
  PerformAction("worldmap|region|story_6");
  game.driver.RunFor(3);
  ASSERT_TRUE(game.Tap("battleButton")) << log.Text();
  ASSERT_TRUE(SendTeam(game)) << log.Text();
  const auto results = PlayToTheEnd(game, *screen);
  BattleHost::SetCurrent(nullptr);
  ASSERT_TRUE(results) << log.Text();
  EXPECT_TRUE(results->isFirstComplete);
  // The quest is looked up on every call, so both waits read the present count and not that of an
  // instance kept from before the change of day.
  const auto battles = [] {
    return LocalPlayer().Get<QuestManager>().GetQuestInstanceForKey("daily_battles")->objectiveCount;
  };
  EXPECT_TRUE(game.Until([&] { return battles() == 1; }));

  ScreenDirector::Director().PushScreenWithKey("Debug");
  game.driver.RunFor(1);
  ASSERT_TRUE(game.Tap("other"));
  EXPECT_EQ(Do("Set time offset", "1"), "Set time offset success");
  // The battle raised the count to 1. With the clock a day ahead, the daily quest starts over at
  // 0.
  EXPECT_TRUE(game.Until([&] { return battles() == 0; }));
}

TEST_F(TesterJourney, SetsTheProgressOnThePathOfTheAncients) {
  // Without loaded data the option only answers with a hint. Setting the progress comes next, and
  // after that the same option leads to a dialog with a confirm button.
  EXPECT_EQ(Do("reset pota"), "open pota screen first to load data");
  EXPECT_EQ(Do("Set POTA progress", "pota_lantern phase6 survival"), "That should have worked");
  const auto& path = LocalPlayer().Get<PathOfTheAncientsData>();
  EXPECT_EQ(path.GetCurrentPhaseID(), "phase6");
  Choose("reset pota");
  ASSERT_TRUE(game.SeesDialog());
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("ConfirmButton"));
  // The phase returns to the first one some time after the tap, so it is polled through the
  // reference taken earlier.
  EXPECT_TRUE(game.Until([&] { return path.GetCurrentPhaseID() == "phase1"; })) << log.Text();
}

TEST_F(TesterJourney, MovesTheTimeByADay) {
  ASSERT_TRUE(game.Tap("items"));
  // A negative amount is taken away. The balance of 30 means that the account began with 60, the
  // amount the last check waits for after the day has passed.
  EXPECT_EQ(Do("Add Energy", "-30"), "You were awarded -30 energy.");
  EXPECT_EQ(LocalPlayer().currency.getCurrency("energy"), 30);
  ScreenDirector::Director().PopAllDialogs();
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("other"));
  // Sixty is one too many for the minutes, so the text is refused with the expected format. A
  // plain "1" counts as days: 1 * 24 * 3600 = 86400 seconds.
  EXPECT_EQ(Do("Set time offset", "1:60"), "A number of days, or [-][days.]hours:minutes[:seconds]");
  const DateTime before = ClientTime::CurrentTime();
  EXPECT_EQ(Do("Set time offset", "1"), "Set time offset success");
  // The limit of 23.9 hours leaves six minutes of tolerance below a full day.
  EXPECT_TRUE(game.Until([&] { return (ClientTime::CurrentTime() - before).TotalHours() > 23.9; }));
  EXPECT_EQ(ClientTime::DEBUG_GetOffsetSeconds(), 86400);
  EXPECT_TRUE(game.Until([] { return LocalPlayer().currency.getCurrency("energy") == 60; }));
}

TEST_F(TesterJourney, OptionsSayWhatTheyDid) {
  ASSERT_TRUE(game.Tap("other"));
  // The rows run in order within one session, so what an option changes is still in force for the
  // rows after it. "Coop" is refused although the message offers 'coop', which shows that the case
  // of the letters matters.
  const struct {
    const char *option, *typed, *says;
  } cases[] = {
      {"Instant Region Completes: Off", "", "Regions are completed by winning their battles."},
      {"Print Timed Dialogs", "", "Please enter 'true' to list only available dialogs or 'false' to print all dialogs"},
      {"Spawn Region", "region_rift_fire", "Region Spawned"},
      {"Spawn Region", "nowhere", "Unknown rift \"nowhere\"."},
      {"Spawn Rifts", "", "Region Spawned"},
      {"Cheat Queue Player", "", "Not sure why, but you didnt get queued\nThere is no queue \"\"."},
      {"enable contextual offer", "marks_small 60", "If the offer is spelt correctly and all is well it was enabled."},
      {"show offer", "nonsense", "can't find offer for 'nonsense'"},
      {"show contacts", "", "This device opens no address book."},
      {"Delete GPG Saved Game", "", "This device has no service for players."},
      {"Cheat GW Placement Rewards", "1", "Must provide Place and Score"},
      {"Cheat GW Placement Rewards", "1 2", "Refresh your inbox"},
      {"GW Rebuild Territories", "", "Something went wrong\nNo war is being fought."},
      {"Show DebugOverlayX Text", "Coop",
       "invalid debugoverlayx type (try 'test' or 'coop'), or 'off'/'on' to dis/enable it altogether"},
      {"Show DebugOverlayX Text", "on", "DOX_TEXT_ENABLED: True"},
      {"Test condition validator", "min_account_level 2", "min_account_level 2\nresult is\nFalse"},
      {"spawn event dialog(s)", "nonsense",
       "use an id from dynamic_events.csv: \"gem_bonus_special march_madness_d14\""},
      {"show screen/dialog", "nonsense", "There is no screen or dialog 'nonsense'."},
      {"Test Notification", "notif_energy_full", "notifcation set to Your lamps are full of oil."},
      {"Play Mission", "nonsense", "There is no mission 'nonsense'."},
      {"Set Guild Level", "x", "Enter the level you would like your guild to be."},
      {"Cause Memory Crash", "", "More and more memory is taken now, until the device complains or 1 GB is full."},
  };
  for (const auto& [option, typed, says] : cases) EXPECT_EQ(Do(option, typed), says) << option << ' ' << typed;
  // This option answers in the log and not in a dialog, so the test waits for the line.
  Choose("Sim Mem Warn");
  EXPECT_TRUE(game.Until([&] { return log.Contain("The device reported low memory at "); }));

  // The title carries the present state. The second choice therefore finds "Instant Explores: On"
  // only if the first one has switched the flag.
  Choose("Instant Explores: Off");
  EXPECT_TRUE(BuildConfig::GetBoolConfigValue("INSTANT_EXPLORES"));
  Choose("Instant Explores: On");
  Choose("Print Hero Metrics");
  EXPECT_TRUE(log.Contain(LocalPlayer().AccountName() + '\t' + std::to_string(LocalPlayer().getAllHeroes().size())));
  // The typed text holds a backslash and the letter n, not a line break. The option turns the pair
  // into a line break, which appears as %0A in the address.
  Choose("send email", "one\\ntwo");
  EXPECT_EQ(opened, "mailto:?subject=Play%20Corvane%20it%27s%20awesome%21&body=one%0Atwo");
  Choose("show leaderboard", "lantern_night");
  EXPECT_TRUE(game.Until([] { return ScreenDirector::Director().IsScreenActive("GenericEventLeaderboard"); }));
}

TEST_F(TesterJourney, ResettingTheAccountStartsANewOne) {
  // The number is added to the level and does not replace it: 1 + 3 = 4.
  Choose("Level Up Account", "3");
  EXPECT_TRUE(game.Until([] { return LocalPlayer().AccountLevel() == 4; }));
  EXPECT_EQ(Do("Reset Account"), "Are you sure you want to clear all progress and reset your account?") << log.Text();
  game.driver.RunFor(0.5);
  ASSERT_TRUE(game.Tap("ConfirmButton"));
  // The map is looked for only after the Debug screen has gone, so that it belongs to the new
  // login.
  ASSERT_TRUE(game.Until([] { return !ScreenDirector::Director().IsScreenActive("Debug"); })) << log.Text();
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  EXPECT_EQ(LocalPlayer().AccountLevel(), 1);
}

TEST(TesterOfGuilds, ChangesGuildLevelsAndWars) {
  const LogLines log;
  realm::Realm realm{{.content = Game::Content(), .newPlayer = *engine::Files::Read("realm/players/experienced.json")}};
  Game game{realm.LaunchRoot()};
  ASSERT_TRUE(game.SeesMap()) << log.Text();
  game.driver.RunFor(3);
  // Takes the place of the fixture's Choose by running the option without the menu's list. The
  // title must exist in the category, because the result of the search is used at once.
  const auto run = [&](const char* category, std::string_view title, const char* typed) {
    ScreenDirector::Director().PopAllDialogs();
    game.driver.RunFor(0.5);
    const auto& options = DebugManager::DebugOptions(category);
    std::ranges::find(options, title, &DebugOption::Title)->RunDebugOption(typed);
  };
  const auto says = [&] { return game.SeesDialog() ? game.Reads("DialogMessage") : "nothing"; };
  run("other", "Set Guild Level", "7");
  const auto& guild = LocalPlayer().Get<AccountGuild>();
  // The guild's level is worked out from its xp, so the option is checked through the same lookup.
  EXPECT_TRUE(game.Until([&] { return GuildLevelForXP(guild.guildData()->xp) == 7; })) << log.Text();
  run("other", "GW Rebuild Territories", "");
  EXPECT_EQ(says(), "Go check out the fresh map");
  run("items", "Cheat Conquest Points", "100");
  EXPECT_EQ(says(), "You are amazing, and all of your friends think so.");
}

}  // namespace
}  // namespace corvane
